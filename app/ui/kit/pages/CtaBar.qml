import Quelta.Kit
import QtQuick

/// The bar at the lower edge of a page or a sheet, with what the learner would do next.
Item {
    id: bar
    property real measure: 440       // how wide the actions are together
    property alias primary: pair.primary
    property alias secondary: pair.secondary
    property string tourAnchorId     // of the actions

    width: parent ? parent.width : implicitWidth
    implicitHeight: 1 + 12 + pair.height + 16
    Rectangle { width: parent.width; height: 1; color: Theme.outline }
    ActionPair {
        id: pair
        TourAnchor.identifier: bar.tourAnchorId
        anchors.horizontalCenter: parent.horizontalCenter
        y: 13
        width: Math.min(parent.width - 40, parent.measure)
    }
}
