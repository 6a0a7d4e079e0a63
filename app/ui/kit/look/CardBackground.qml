import Quelta.Kit
import QtQuick

/// Background of a card that is a control as a whole.
Rectangle {
    id: card
    required property Pressable control
    property bool framed: false

    radius: 12
    color: framed ? Theme.cardSurface : Theme.subtleFill
    border {
        width: framed ? 1 : 0
        color: control.tint ? Theme.outlineVariant : Theme.outline
    }
    StateTint { control: card.control; radius: 12 }
    FocusRing { corner: 12; visible: card.control.ringed }
}
