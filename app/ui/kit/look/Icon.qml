import Quelta.Kit
import QtQuick

/// Line icon from assets/icons, with a constant stroke width at any size.
Image {
    property string name
    property real size: 18
    property color color: Theme.ink
    property real stroke: size <= 20 ? 1.5 : size < 40 ? 1.75 : 2

    width: size
    height: size
    sourceSize { width: size; height: size }
    source: name
        ? "image://drawing/icons/"
            + name
            + "?ink="
            + color.toString().slice(1)
            + "&stroke="
            + (stroke * 24 / size).toFixed(2)
        : ""
}
