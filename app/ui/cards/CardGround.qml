import QtQuick
import Quelta.Cards

/// Background of a card, which handles clicks outside of its controls. Has the focus when the card
/// appears.
Pressable {
    id: ground
    background: Item { FocusRing { anchors.margins: 6; corner: 7; visible: ground.ringed } }
}
