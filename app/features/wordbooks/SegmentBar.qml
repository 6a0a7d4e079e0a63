import QtQuick
import Quelta.Wordbooks

/// The two parts of a page of wordbooks, close below its title.
Item {
    id: bar
    property alias options: segments.options
    property alias value: segments.value
    property string tourAnchorId       // of their names
    signal picked(var value)

    readonly property real measure: Math.min(width, Theme.measure) - 40
    width: parent ? parent.width : implicitWidth
    implicitHeight: segments.implicitHeight
    SegmentedControl {
        id: segments
        TourAnchor.identifier: bar.tourAnchorId
        x: Math.round((parent.width - bar.measure) / 2)
        y: -12
        width: Math.min(implicitWidth, bar.measure)
        onPicked: value => parent.picked(value)
    }
}
