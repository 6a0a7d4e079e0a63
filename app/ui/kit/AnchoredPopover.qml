import Quelta.Kit
import QtQuick

/// A small card beside what was pressed: below it where there is room, else above it.
ModalLayer {
    id: popover
    property point anchor              // in the window; the card keeps 8 away from it
    default property alias content: body.data

    readonly property point at: {
        width, height                  // look again when the page is laid out
        return mapFromItem(null, anchor.x, anchor.y)
    }
    readonly property real below: height - 8 - (at.y + 8)
    readonly property real above: at.y - 8 - 8

    shade: "transparent"
    arrival: Theme.quick
    departure: Theme.quick
    onRejected: Nav.pop()
    Accessible.role: Accessible.Dialog

    Rectangle {
        x: Math.max(8, Math.min(popover.at.x, popover.width - width - 8))
        y: popover.below >= body.height ? popover.at.y + 8 : popover.at.y - 8 - height
        width: Math.min(body.width, popover.width)
        height: Math.min(body.height, Math.max(0, popover.below, popover.above))
        radius: 8
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        opacity: popover.shown
        Shadow { }
        MouseArea { anchors.fill: parent; onWheel: { } }
        Flickable {
            anchors.fill: parent
            contentHeight: body.height
            interactive: contentHeight > height
            clip: interactive
            boundsBehavior: Flickable.StopAtBounds
            Item { id: body; width: childrenRect.width; height: childrenRect.height }
        }
    }
}
