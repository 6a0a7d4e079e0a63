import Quelta.Kit
import QtQuick

/// Empty state of a page: icon, text and an optional action.
Item {
    id: state
    property string iconName
    property string title
    property string message
    property bool large: false         // for a whole page
    property color signColor: Theme.mutedForeground
    property font titleFont: large ? Theme.titleLarge : Theme.titleSmall
    property font messageFont: large ? Theme.bodyMedium : Theme.bodySmall
    default property alias action: next.data

    readonly property real grown: large ? 1.2 : 1
    implicitHeight: sign.height + rest.height + 48

    component Card: CardFrame {
        property real grown: 1
        x: Math.round((parent.width - width) / 2)
        width: Math.round(76 * grown)
        height: Math.round(96 * grown)
        antialiasing: true
        Shadow { radius: 12; blur: 16; strength: 0.06 }
    }
    Announcement { text: state.title + (state.message ? "\n" + state.message : "") }
    Column {
        id: column
        anchors.centerIn: parent
        width: Math.min(parent.width - 48, Theme.forText(state.large ? 440 : 360))
        Item {
            id: sign
            // only if the rest fits too
            visible: state.height >= height + rest.height + 16
            width: parent.width
            height: Math.round(112 * state.grown) + (state.large ? 20 : 12)
            Card {
                grown: state.grown
                y: 12
                rotation: -12
                transform: Translate { x: -40 * state.grown }
            }
            Card {
                grown: state.grown
                y: 12
                rotation: 12
                transform: Translate { x: 40 * state.grown }
            }
            Card {
                grown: state.grown
                y: 4
                Icon {
                    anchors.centerIn: parent
                    name: state.iconName
                    size: state.large ? 48 : 40
                    color: state.signColor
                }
            }
        }
        Column {
            id: rest
            width: parent.width
            Paragraph {
                horizontalAlignment: Text.AlignHCenter
                text: state.title
                font: state.titleFont
                Accessible.ignored: true
            }
            Gap { visible: state.message; height: state.large ? 8 : 4 }
            Paragraph {
                visible: state.message
                horizontalAlignment: Text.AlignHCenter
                leading: 1.5
                text: state.message
                font: state.messageFont
                color: Theme.mutedForeground
                Accessible.ignored: true
            }
            Gap { visible: next.height; height: 24 }
            Column { id: next; anchors.horizontalCenter: parent.horizontalCenter }
        }
    }
}
