import Quelta.Kit
import QtQuick

/// Text of a control that can't grow: shrinks slightly to stay on one line, otherwise wraps between
/// words, and shrinks, down to a half, only if one of them doesn't fit.
Label {
    id: label
    property font face: Theme.button   // at full size
    property real room                 // available width
    property real least: 0.8           // to which it shrinks for one line
    readonly property real textWidth: Math.ceil(whole.advanceWidth) + 1
    readonly property bool oneLine: textWidth * least <= room

    width: Math.min(textWidth, room)
    wrapMode: oneLine ? Text.NoWrap : Text.Wrap
    fontSizeMode: oneLine ? Text.HorizontalFit : Text.FixedSize
    minimumPixelSize: 8
    font {
        family: face.family
        weight: face.weight
        pixelSize: oneLine
            ? face.pixelSize
            : Math.floor(
                face.pixelSize * Math.max(0.5, Math.min(1, room / (longest.advanceWidth + 1)))
            )
    }
    TextMetrics { id: whole; text: label.text; font: label.face }
    TextMetrics {
        id: longest
        text: label.oneLine
            ? ""
            : label.text.split(" ").reduce((one, other) => one.length < other.length ? other : one)
        font: label.face
    }
}
