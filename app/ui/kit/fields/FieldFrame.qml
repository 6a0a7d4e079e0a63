import Quelta.Kit
import QtQuick

/// Frame of an input field, with a halo while it has the focus.
Rectangle {
    id: frame
    property bool filled: false
    property color borderColor: filled ? "transparent" : Theme.outline
    property bool listening: false
    property bool hovered: false

    radius: 8
    color: filled ? Theme.subtleFill : "transparent"
    border {
        width: listening || borderColor.a ? 1 : 0
        color: borderColor.a && filled ? borderColor
            : listening ? Theme.primary
            : hovered ? Theme.outlineVariant
            : borderColor
    }
    Rectangle {
        anchors { fill: parent; margins: -3 }
        radius: frame.radius + 3
        color: "transparent"
        border { width: 3; color: Theme.fade(Theme.accent, Theme.dark ? 0.45 : 0.2) }
        opacity: frame.listening ? 1 : 0
        Behavior on opacity { NumberAnimation { duration: Theme.normal } }
    }
}
