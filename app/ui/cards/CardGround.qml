import QtQuick
import Quelta.Cards

/// Background of a card, which handles clicks outside of its controls. Has the focus when the card
/// appears.
Pressable {
    id: ground
    once: true
    // the card was turned or replaced, and no button took the focus, which would tell that
    onTextChanged: change.text = activeFocus ? text : ""
    onActiveFocusChanged: if (!activeFocus) change.text = ""
    Announcement { id: change }
    background: Item { FocusRing { anchors.margins: 6; corner: 7; visible: ground.ringed } }
}
