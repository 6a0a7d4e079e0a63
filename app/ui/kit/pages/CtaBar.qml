import Quelta.Kit
import QtQuick

/// Bar with the main actions at the bottom of a page or sheet.
Item {
    id: bar
    property real measure: Theme.forText(440)    // maximum width of all actions together
    property alias primary: pair.primary
    property alias secondary: pair.secondary
    property string tourAnchorId     // for the actions

    width: parent ? parent.width : implicitWidth
    implicitHeight: 1 + 12 + pair.height + 16
    Divider { }
    ActionPair {
        id: pair
        TourAnchor.identifier: bar.tourAnchorId
        anchors.horizontalCenter: parent.horizontalCenter
        y: 13
        width: Math.min(parent.width - 40, bar.measure)
    }
}
