import QtQuick
import Quelta.Shell

// All that the window shows while another Quelta, which doesn't answer, works with the learner's
// data.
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
