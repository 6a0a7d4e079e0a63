pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Words

/// Clickable chips, such as the tags of a word.
Flow {
    id: flow
    property var chips: []                 // each with `text` and `key`
    property string none                   // text without chips
    signal picked(int place)

    width: parent ? parent.width : implicitWidth
    spacing: 8
    Label {
        visible: !flow.chips.length
        topPadding: 8
        bottomPadding: 9
        text: flow.none
        color: Theme.mutedForeground
    }
    Repeater {
        model: flow.chips
        Pressable {
            id: chip
            required property var modelData
            required property int index
            objectName: modelData.key
            width: Math.min(implicitWidth, flow.width)
            horizontalPadding: 12
            verticalPadding: 8
            text: modelData.text
            font: Theme.bodyMedium
            onClicked: flow.picked(index)
            background: Rectangle {
                radius: 8
                color: Theme.subtleFill
                StateTint { control: chip; radius: 8 }
                FocusRing { visible: chip.ringed }
            }
            contentItem: Label { elide: Text.ElideRight; text: chip.text; font: chip.font }
        }
    }
}
