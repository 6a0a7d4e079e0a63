pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Decorative word cards above a form. They scale with the available space and disappear if it is
/// too small.
FlexibleSpacer {
    id: fan
    Repeater {
        model: [
            { term: "花", reading: "はな", turn: -13, x: -92, y: 10 },
            { term: "道", reading: "みち", turn: 12, x: 92, y: 9 },
            { term: "言葉", reading: "ことば", turn: 0, x: 0, y: -6 }
        ]
        CardFrame {
            id: card
            visible: fan.height > 200
            required property var modelData
            readonly property real grown: Math.max(1, Math.min(1.3, fan.height / 280))
            x: (fan.width - width) / 2 + modelData.x * grown
            y: (fan.height - height) / 2 + 14 + modelData.y * grown
            width: 112
            height: 136
            scale: grown
            rotation: modelData.turn
            antialiasing: true
            Accessible.ignored: true
            Shadow { radius: 12; blur: 16; strength: 0.08 }
            component Word: Label {
                anchors.horizontalCenter: parent.horizontalCenter
                renderType: Text.QtRendering
                Accessible.ignored: true
            }
            Word {
                y: 38
                text: card.modelData.term
                font: Theme.face(34 / Appearance.textScale, 500, 0)
            }
            Word {
                y: 88
                text: card.modelData.reading
                font: Theme.face(13 / Appearance.textScale, 500, 0)
                color: Theme.accent
            }
        }
    }
}
