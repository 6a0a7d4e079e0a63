import Quelta.Kit
import QtQuick

/// Takes its part of the height that a page has left over.
Item {
    property real weight: 1
    property real most: Infinity
    property real share        // told by the page: the height for a weight of 1
    width: parent ? parent.width : 0
    height: Math.min(most, weight * share)
}
