import QtQuick
import Quelta.Shell

// The only page of the window if another instance holds the data folder but doesn't respond.
Rectangle {
    color: Theme.surface

    QueltaEmptyState {
        anchors.centerIn: parent
        width: parent.width
        iconName: "info"
        title: Tr.common.openElsewhere
        message: Tr.common.openElsewhereHint
    }
}
