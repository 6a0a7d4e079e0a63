import Quelta.Kit
import QtQuick

/// Popover below the clicked control, or above it if there is no space.
ModalLayer {
    id: popover
    property point anchor              // in window coordinates; the card keeps a distance of 8
    // height of the clicked control above the anchor, which the card must not cover
    property real spared
    // expected final height, so that the card doesn't switch sides as it grows
    property real expected
    property alias radius: card.radius
    default property alias content: body.data

    readonly property point at: {
        width, height                  // dependencies: re-evaluated when the page is laid out
        return mapFromItem(null, anchor.x, anchor.y)
    }
    readonly property real below: height - 8 - (at.y + 8)
    readonly property real above: at.y - spared - 8 - 8

    shade: "transparent"
    arrival: Theme.quick
    departure: Theme.quick
    onRejected: Nav.pop()
    Keys.onPressed: event => area.turn(event)
    Accessible.role: Accessible.Dialog

    Rectangle {
        id: card
        x: Math.max(8, Math.min(popover.at.x, popover.width - width - 8))
        y: popover.below >= Math.max(height, Math.min(popover.expected, popover.above))
            ? popover.at.y + 8
            : popover.at.y - popover.spared - 8 - height
        width: Math.min(body.width, popover.width)
        height: Math.min(body.height, Math.max(0, popover.below, popover.above))
        radius: 8
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        opacity: popover.shown
        Shadow { radius: card.radius }
        PointerBlocker { }
        ScrollArea {
            id: area
            anchors.fill: parent
            contentHeight: body.height
            Item { id: body; width: childrenRect.width; height: childrenRect.height }
        }
    }
}
