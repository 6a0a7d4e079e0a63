import Quelta.Kit
import QtQuick

/// Opens one of the maker's policies in the browser.
AuthTextLink {
    property url address
    font: Theme.face(12, 600, 0)
    onClicked: Qt.openUrlExternally(address)
}
