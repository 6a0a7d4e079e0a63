import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Card with a short message or warning.
Rectangle {
    id: card
    property string text
    property int variant: Notices.Info
    property bool dismissible: false
    property string dismissKey
    signal dismissed()
    readonly property bool warning: variant === Notices.Warning

    implicitWidth: 38 + Math.ceil(measure.implicitWidth) + 16
    implicitHeight: label.height + 18
    radius: 8
    color: warning ? Theme.over(Theme.warning, 0.12, Theme.cardSurface) : Theme.subtleFill
    border { width: 1; color: warning ? Theme.fade(Theme.warning, 0.4) : Theme.outline }

    Announcement { text: card.text }
    Shadow { }
    Icon {
        x: 12
        y: Math.round(9 + (label.height / label.lineCount - height) / 2)
        name: card.warning ? "triangle-alert" : "info"
        color: card.warning ? Theme.warning : Theme.mutedForeground
    }
    // the implicit width of wrapped text depends on its width, so it is measured separately
    Label { id: measure; visible: false; text: card.text }
    Label {
        id: label
        x: 38
        y: 9
        width: parent.width - x - (close.visible ? 44 : 12)
        wrapMode: Text.Wrap
        text: card.text
    }
    QueltaButton {
        id: close
        visible: card.dismissible
        objectName: card.dismissKey
        anchors { right: parent.right; rightMargin: 5; verticalCenter: parent.verticalCenter }
        kind: QueltaButton.GhostCompact
        size: 32
        text: Tr.common.close
        icon.name: "x"
        icon.color: Theme.mutedForeground
        onClicked: card.dismissed()
    }
}
