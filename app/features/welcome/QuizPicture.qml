pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Welcome

/// Illustration: spaced repetition with growing intervals.
Scene {
    id: scene
    disc: Qt.point(152, 180)

    component Track: Item {
        id: track
        property string text
        property var days
        property bool filled
        x: Math.round(152 * scene.grown)
        width: 320 * scene.grown
        height: Math.round(48 * scene.grown)
        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width
            height: 2
            color: Theme.outline
        }
        Repeater {
            model: track.days
            Leaf {
                required property real modelData
                grown: scene.grown; x: Math.round(modelData * grown); wide: 40; tall: 48
                radius: 8
                Label {
                    anchors.centerIn: parent
                    text: "道"
                    font: Theme.face(18 * scene.grown / Appearance.textScale, 500, 0)
                }
            }
        }
        Rectangle {
            x: Math.round(20 * scene.grown)
            anchors.verticalCenter: parent.verticalCenter
            width: 64 * scene.grown
            height: Math.round(30 * scene.grown)
            radius: 8
            color: track.filled ? Theme.primary : Theme.cardSurface
            border { width: track.filled ? 0 : 1; color: Theme.outline }
            Label {
                anchors.centerIn: parent
                text: track.text
                font: Theme.face(13, 600, 0)
                color: track.filled ? Theme.primaryInk : Theme.ink
            }
        }
    }
    Track { y: Math.round(32 * scene.grown); text: Tr.quiz.hard; days: [100, 146, 196, 250] }
    Track { y: Math.round(112 * scene.grown); text: Tr.quiz.easy; days: [146, 280]; filled: true }
    Leaf {
        grown: scene.grown
        x: Math.round(8 * grown)
        y: Math.round(8 * grown)
        wide: 144
        tall: 176
        term: "道"
        reading: "みち"
    }
}
