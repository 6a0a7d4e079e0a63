pragma ComponentBehavior: Bound
import QtQuick
import Quelta.GameOcr

/// Picture of a game on which regions are drawn.
Item {
    id: canvas
    required property GameProfileEditor model
    property size room
    readonly property real shrink: Math.min(
        room.width / Math.max(1, picture.size.width), room.height / Math.max(1, picture.size.height)
    )
    readonly property rect drawn: hand.active
        ? Qt.rect(
            Math.min(hand.from.x, hand.to.x), Math.min(hand.from.y, hand.to.y),
            Math.abs(hand.to.x - hand.from.x), Math.abs(hand.to.y - hand.from.y)
        )
        : Qt.rect(0, 0, 0, 0)

    width: Math.round(picture.size.width * shrink); height: Math.round(picture.size.height * shrink)
    Accessible.role: Accessible.Canvas
    Accessible.name: Tr.gameOcr.profileDrag

    component Frame: Rectangle {
        property alias name: name.text
        color: "transparent"
        border { width: 2; color: Theme.primary }
        // with a contrasting outline, visible on any picture
        Rectangle {
            anchors { fill: parent; margins: -1 }
            color: "transparent"
            border { width: 1; color: "#99ffffff" }
        }
        Rectangle {     // outside of the region, so that it doesn't cover text
            visible: name.text
            x: Math.min(-1, canvas.width - parent.x - width)
            y: parent.y < 16 ? 0 : -height
            width: Math.min(name.implicitWidth + 12, Math.max(60, parent.width))
            height: 16
            color: Theme.primary
            Label {
                id: name
                x: 6
                width: parent.width - 12
                elide: Text.ElideRight
                anchors.verticalCenter: parent.verticalCenter
                font: Theme.labelSmall
                color: Theme.primaryInk
            }
        }
    }
    RoundPicture {
        id: picture
        readonly property size size: canvas.model.pictureSize
        anchors.fill: parent
        image: canvas.model.picture
    }
    Repeater {
        model: canvas.model.state.profile.regions
        Frame {
            id: region
            required property captureRegion modelData
            required property int index
            Connections {
                target: canvas.model
                function onRenamed(place: int, label: string): void {
                    if (place === region.index) region.name = label
                }
            }
            x: modelData.x * canvas.width
            y: modelData.y * canvas.height
            width: modelData.width * canvas.width
            height: modelData.height * canvas.height
            name: modelData.label
        }
    }
    Frame {
        visible: hand.active
        x: canvas.drawn.x
        y: canvas.drawn.y
        width: canvas.drawn.width
        height: canvas.drawn.height
    }
    MouseArea {
        id: hand
        property point from
        property point to
        property bool active: false
        function inside(event: var): point {
            return Qt.point(
                Math.max(0, Math.min(width, event.x)), Math.max(0, Math.min(height, event.y))
            )
        }
        anchors.fill: parent
        preventStealing: true
        cursorShape: Qt.CrossCursor
        onPressed: event => { from = to = inside(event); active = true }
        onPositionChanged: event => to = inside(event)
        onCanceled: active = false
        onReleased: event => {
            to = inside(event)
            canvas.model.draw(
                Qt.rect(
                    canvas.drawn.x / width, canvas.drawn.y / height, canvas.drawn.width / width,
                    canvas.drawn.height / height
                )
            )
            active = false
        }
    }
}
