import Quelta.Kit
import QtQuick

/// Bottom sheet. Next to the tabs if it was opened there.
ModalLayer {
    id: sheet
    property string title
    property string description
    // may be as high as the window instead of about half of it
    property bool tall: false
    property real most: tall ? height - 40 : height * 9 / 16
    // for a list that scrolls by itself, with its own padding at the bottom
    readonly property real contentRoom: most - head.height - foot.height
    property bool draggable: true      // can be closed by dragging it down
    default property alias content: body.content
    property alias spacing: body.spacing
    property alias bottomPadding: body.bottomPadding
    property alias footer: foot.data   // stays visible below the scrolling content
    property alias action: corner.data // a small one beside the title

    arrival: Theme.time(280)
    departure: Theme.normal
    Accessible.role: Accessible.Dialog
    property var list: null            // a `SheetList`, which scrolls instead of the content
    // while its buttons have the focus
    Keys.onPressed: event => (list?.visible ? list : body).turn(event)

    // breaks the binding: the position is decided at the start
    BesideTabs { id: room; Component.onCompleted: overTabs = Nav.overTabs }
    Item {
        id: box
        width: Math.min(Theme.forText(640), room.width)
        height: Math.min(head.height + body.implicitHeight + foot.height, sheet.most)
        x: room.x + Math.round((room.width - width) / 2)
        y: Math.round(sheet.height - height * sheet.shown) + pull.distance

        SheetSurface { }
        PointerBlocker { }
        DragHandler {
            id: pull
            property real distance: active ? Math.max(0, translation.y) : 0
            enabled: sheet.draggable
            target: null
            xAxis.enabled: false
            onActiveChanged: if (
                !active && translation.y > Math.min(120, box.height / 3)
            ) sheet.turnAway()
            Behavior on distance {
                enabled: !pull.active
                NumberAnimation { duration: Theme.normal; easing.type: Easing.OutCubic }
            }
        }

        Column {
            id: head
            x: 20
            width: parent.width - 40
            bottomPadding: sheet.title ? 16 : 0
            Item {
                width: parent.width
                height: 36
                Rectangle {
                    visible: sheet.draggable
                    anchors.horizontalCenter: parent.horizontalCenter
                    y: 12
                    width: 32
                    height: 4
                    radius: 2
                    color: Theme.outlineVariant
                }
            }
            Paragraph {
                id: heading
                visible: sheet.title
                rightPadding: corner.width
                text: sheet.title
                font: Theme.titleLarge
                Accessible.role: Accessible.Heading
            }
            Gap { visible: sheet.description; height: 4 }
            Paragraph {
                visible: sheet.description
                leading: 1.4
                text: sheet.description
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
        }
        Item {
            id: corner
            anchors { right: head.right; rightMargin: -9 }
            y: 36 + Math.round((heading.height - height) / 2)
            width: childrenRect.width
            height: childrenRect.height
        }
        ScrollColumn {
            id: body
            anchors { left: parent.left; right: parent.right; top: head.bottom; bottom: foot.top }
            bottomPadding: foot.height ? 16 : 24
        }
        Column { id: foot; anchors.bottom: parent.bottom; width: parent.width }
    }
}
