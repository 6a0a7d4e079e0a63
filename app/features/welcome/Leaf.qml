pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Welcome

/// Word card of the logo. `grown` scales its geometry instead of the item, to keep the lines sharp.
CardFrame {
    id: card
    property real grown: 1
    property real wide: 120
    property real tall: 148
    property string term
    property string reading
    default property alias content: body.data

    width: Math.round(wide * grown)
    height: Math.round(tall * grown)
    antialiasing: true
    Accessible.ignored: true
    Shadow { radius: 12; blur: 16; strength: 0.08 }

    component Word: Label {
        anchors.horizontalCenter: parent.horizontalCenter
        renderType: card.rotation ? Text.QtRendering : Text.NativeRendering
        Accessible.ignored: true
    }
    Column {
        visible: card.term
        anchors.centerIn: parent
        spacing: Math.round(4 * card.grown)
        Word {
            text: card.term
            font: Theme.face(card.wide * card.grown * 0.32 / Appearance.textScale, 500, 0)
        }
        Word {
            visible: text
            text: card.reading
            font: Theme.face(14 * card.grown / Appearance.textScale, 500, 0)
            color: Theme.accent
        }
    }
    Item { id: body; anchors.fill: parent }
}
