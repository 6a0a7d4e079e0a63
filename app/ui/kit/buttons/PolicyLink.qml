import Quelta.Kit
import QtQuick

/// Opens a policy in the browser.
AuthTextLink {
    property url address
    font: Theme.face(12, 600, 0)
    onClicked: Qt.openUrlExternally(address)
}
