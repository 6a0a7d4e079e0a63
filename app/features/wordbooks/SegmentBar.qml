import QtQuick
import Quelta.Wordbooks

/// The two parts of a page of wordbooks, close below its title.
Item {
    property alias options: segments.options
    property alias value: segments.value
    signal picked(var value)

    width: parent ? parent.width : implicitWidth
    implicitHeight: segments.implicitHeight
    SegmentedControl {
        id: segments
        x: Math.round((parent.width - width) / 2)
        y: -12
        width: Math.min(parent.width, Theme.measure) - 40
        onPicked: value => parent.picked(value)
    }
}
