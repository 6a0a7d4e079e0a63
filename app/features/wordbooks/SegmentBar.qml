import QtQuick
import Quelta.Wordbooks

/// Tab bar for the two lists of wordbooks.
Item {
    id: bar
    property alias options: segments.options
    property alias value: segments.value
    property string tourAnchorId       // for the tabs
    signal picked(var value)

    width: parent ? parent.width : implicitWidth
    implicitHeight: segments.implicitHeight
    SegmentedControl {
        id: segments
        TourAnchor.identifier: bar.tourAnchorId
        y: -12
        width: Math.min(implicitWidth, parent.width)
        onPicked: value => parent.picked(value)
    }
}
