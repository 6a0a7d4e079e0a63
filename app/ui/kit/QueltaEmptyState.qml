import Quelta.Kit
import QtQuick

/// An empty page: its sign lies on a small hand of cards, and the text says what to do next.
Item {
    id: state
    property string iconName
    property string title
    property string message
    implicitHeight: column.height + 48

    component Card: Rectangle {
        x: Math.round((parent.width - width) / 2)
        width: 76
        height: 96
        radius: 12
        antialiasing: true
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        Shadow { radius: 12; blur: 16; strength: 0.06 }
    }
    Column {
        id: column
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, 360)
        Item {
            width: parent.width
            height: 112
            Card { y: 12; rotation: -12; transform: Translate { x: -40 } }
            Card { y: 12; rotation: 12; transform: Translate { x: 40 } }
            Card { y: 4; Icon { anchors.centerIn: parent; name: state.iconName; size: 40; color: Theme.mutedForeground } }
        }
        Gap { height: 12 }
        Paragraph { horizontalAlignment: Text.AlignHCenter; text: state.title; font: Theme.titleSmall }
        Gap { visible: state.message; height: 4 }
        Paragraph { visible: state.message; horizontalAlignment: Text.AlignHCenter; leading: 1.5; text: state.message; font: Theme.bodySmall; color: Theme.mutedForeground }
    }
}
