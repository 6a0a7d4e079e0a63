pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Welcome

/// Illustration: a word page with hidden answers, strokes and the assistant.
Scene {
    id: scene
    Leaf {
        grown: scene.grown; x: 58 * grown; y: 40 * grown; rotation: -12
        Image {
            anchors.centerIn: parent
            width: 92 * scene.grown
            height: width
            sourceSize { width: 184 * scene.grown; height: 184 * scene.grown }
            source: "image://drawing/kanjivg/03042?ink=" + Theme.ink.toString().slice(1)
        }
    }
    Leaf {
        grown: scene.grown; x: 302 * grown; y: 40 * grown; rotation: 12
        Column {
            x: 24 * scene.grown
            anchors.verticalCenter: parent.verticalCenter
            spacing: 8 * scene.grown
            Icon { name: "sparkles"; size: 24 * scene.grown; color: Theme.accent }
            Repeater {
                model: [72, 60, 68, 36]
                Rectangle {
                    required property int modelData
                    width: modelData * scene.grown
                    height: 4 * scene.grown
                    radius: 2
                    color: Theme.outline
                    antialiasing: true
                }
            }
        }
    }
    Leaf {
        id: front
        grown: scene.grown
        x: Math.round(168 * grown)
        y: Math.round(8 * grown)
        wide: 144
        tall: 176
        Column {
            anchors.centerIn: parent
            width: parent.width - 24
            spacing: Math.round(4 * scene.grown)
            Label {
                anchors.horizontalCenter: parent.horizontalCenter
                text: "言葉"
                font: Theme.face(front.wide * front.grown * 0.32 / Appearance.textScale, 500, 0)
            }
            Item {
                width: parent.width
                height: hidden.height
                Label {
                    id: hidden
                    anchors.horizontalCenter: parent.horizontalCenter
                    text: "ことば"
                    font: Theme.face(14 * scene.grown / Appearance.textScale, 500, 0)
                    opacity: 0
                }
                BlurredText {
                    anchors { fill: hidden; margins: -margin }
                    text: hidden.text
                    font: hidden.font
                    color: Theme.accent
                    opacity: 0.6
                }
            }
        }
        Icon {
            anchors { right: parent.right; top: parent.top; margins: 12 }
            name: "eye-closed"
            color: Theme.mutedForeground
        }
    }
}
