import QtQuick
import Quelta.Assistant

/// Citation number within a reply.
Pressable {
    id: chip
    property int number
    property webSource source
    focusPolicy: Qt.TabFocus           // a click doesn't take the focus from the text field

    objectName: "assistant-webcitation-open-" + (number - 1)
    text: "[" + number + "]"
    tip: source.title + "\n" + source.host
    background: Rectangle {
        radius: 4
        color: "transparent"
        border { width: 1; color: Theme.fade(Theme.accent, 0.5) }
        StateTint { control: chip; radius: 4 }
        FocusRing { corner: 4; visible: chip.ringed }
    }
    contentItem: Label {
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        text: chip.text
        font: Theme.labelSmall
        color: Theme.accent
    }
}
