import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Failure of a request, with details on demand.
Item {
    id: state
    property string detail
    signal retry()

    property bool expanded: false
    onVisibleChanged: expanded = false

    Announcement { text: Tr.common.loadFailed }
    Column {
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 480)
        Paragraph {
            horizontalAlignment: Text.AlignHCenter
            text: Tr.common.loadFailed
            font: Theme.bodyLarge
            color: Theme.mutedForeground
            Accessible.ignored: true
        }
        Gap { height: 16 }
        QueltaButton {
            anchors.horizontalCenter: parent.horizontalCenter
            kind: QueltaButton.Outline
            text: Tr.common.tryAgain
            onClicked: state.retry()
        }
        Gap { height: 8 }
        Pressable {
            id: toggle
            objectName: "async-view-error-detail-toggle"
            anchors.horizontalCenter: parent.horizontalCenter
            padding: 8
            text: Tr.common.errorDetailToggle
            onClicked: state.expanded = !state.expanded
            Accessible.checkable: true
            Accessible.checked: state.expanded
            background: Item {
                StateTint { control: toggle; radius: 8 }
                FocusRing { visible: toggle.ringed }
            }
            contentItem: Row {
                spacing: 4
                Label { text: toggle.text; font: Theme.labelSmall; color: Theme.mutedForeground }
                Icon {
                    anchors.verticalCenter: parent.verticalCenter
                    name: state.expanded ? "chevron-up" : "chevron-down"
                    size: 14
                    color: Theme.mutedForeground
                }
            }
        }
        Gap { visible: state.expanded; height: 4 }
        Paragraph {
            objectName: "async-view-error-detail"
            visible: state.expanded
            horizontalAlignment: Text.AlignHCenter
            text: state.detail
            font: Theme.labelSmall
            color: Theme.mutedForeground
            Accessible.name: Tr.common.diagnosticInfo + ": " + state.detail
        }
    }
}
