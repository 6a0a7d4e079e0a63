import QtQuick
import Quelta.Cards

/// Lies below all that is on a card. It has the focus when the card is new.
Pressable {
    id: ground
    background: Item { FocusRing { anchors.margins: 6; corner: 7; visible: ground.ringed } }
}
