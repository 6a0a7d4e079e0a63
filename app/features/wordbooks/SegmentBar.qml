import QtQuick
import Quelta.Wordbooks

/// Tab bar for the two lists of wordbooks.
Item {
    id: bar
    property alias options: segments.options
    property alias value: segments.value
    property string tourAnchorId       // for the tabs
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
