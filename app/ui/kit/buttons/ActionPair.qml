pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Primary and optional secondary action, side by side with equal widths, or stacked.
Item {
    id: pair
    property Item primary
    property Item secondary
    property bool stacked: false
    property real gap: 12

    readonly property bool beside: secondary && !stacked
    readonly property real share: beside ? (width - gap) / 2 : width
    readonly property real tallest: Math.max(
        primary ? primary.implicitHeight : 0, secondary ? secondary.implicitHeight : 0
    )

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
    implicitHeight: second.action ? second.y + second.height : first.height
    // creation order is also the focus order
    Place { id: first; action: pair.stacked ? pair.primary : pair.secondary }
    Place {
        id: second
        action: pair.stacked ? pair.secondary : pair.primary
        x: pair.beside ? pair.share + pair.gap : 0
        y: pair.stacked ? first.height + 8 : 0
    }
}
