import Quelta.Kit
import QtQuick

/// Takes a share of the remaining height of a page.
Item {
    property real weight: 1
    property real most: Infinity
    property real share        // set by the page: height for a weight of 1
    width: parent ? parent.width : 0
    height: Math.min(most, weight * share)
}
