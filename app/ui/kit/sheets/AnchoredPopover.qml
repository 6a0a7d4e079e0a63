import Quelta.Kit
import QtQuick

/// A small card beside what was pressed: below it where there is room, else above it.
ModalLayer {
    id: popover
    property point anchor              // in the window; the card keeps 8 away from it
    // height of what was pressed, which ends at the anchor: a card above keeps away from it too
    property real spared
    // height that the content will grow to, so that the card need not change sides
    property real expected
    property alias radius: card.radius
    default property alias content: body.data

    readonly property point at: {
        width, height                  // look again when the page is laid out
        return mapFromItem(null, anchor.x, anchor.y)
    }
    readonly property real below: height - 8 - (at.y + 8)
    readonly property real above: at.y - spared - 8 - 8

    shade: "transparent"
    arrival: Theme.quick
    departure: Theme.quick
    onRejected: Nav.pop()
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
            anchors.fill: parent
            contentHeight: body.height
            Item { id: body; width: childrenRect.width; height: childrenRect.height }
        }
    }
}
