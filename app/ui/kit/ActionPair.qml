pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// What to do here, and perhaps something else instead: side by side in equal widths, or one above the other.
Item {
    id: pair
    property Item primary
    property Item secondary
    property bool stacked: false

    readonly property bool beside: secondary && !stacked
    readonly property real share: beside ? (width - 12) / 2 : width
    readonly property real tallest: Math.max(primary ? primary.implicitHeight : 0, secondary ? secondary.implicitHeight : 0)

    component Place: Item {
        id: place
        required property Item action
        width: pair.share
        height: pair.beside ? pair.tallest : action ? action.implicitHeight : 0
        onActionChanged: if (action) action.parent = place
        Binding { target: place.action; property: "width"; value: place.width }
        Binding { target: place.action; property: "height"; value: place.height }
    }
    width: parent ? parent.width : implicitWidth
    implicitHeight: Math.max(upper.height, lower.y + lower.height)
    Place { id: lower; action: pair.secondary; y: pair.stacked ? upper.height + 8 : 0 }
    Place { id: upper; action: pair.primary; x: pair.beside ? pair.share + 12 : 0 }
}
