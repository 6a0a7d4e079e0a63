import QtQuick
import Quelta.Assistant

/// Floating button that scrolls to the end of the conversation.
QueltaButton {
    id: button
    property bool shown: false

    objectName: "assistant-to-newest"
    focusPolicy: Qt.TabFocus           // a click doesn't take the focus from the text field
    kind: QueltaButton.FramedIcon
    size: 36
    text: Tr.assistant.toNewest
    icon.name: "arrow-down"
    visible: opacity
    opacity: shown ? 1 : 0
    Behavior on opacity { NumberAnimation { duration: Theme.time(120) } }
    background: Rectangle {
        radius: 18
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        // matches the corners of the button
        Shadow { radius: 10; blur: 8; strength: 0.12; drop: 2 }
        StateTint { control: button; radius: 18 }
        FocusRing { visible: button.ringed; corner: 18 }
    }
}
