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
    property rect drawn                // relative to the picture
    function finish(): void { model.draw(drawn); drawn = Qt.rect(0, 0, 0, 0) }

    width: Math.round(picture.size.width * shrink); height: Math.round(picture.size.height * shrink)
    Accessible.role: Accessible.Canvas
    Accessible.name: Tr.gameOcr.profileDrag
    Accessible.description: Tr.gameOcr.areaKeys
    activeFocusOnTab: true
    Keys.onPressed: event => {
        const isArrow = event.key >= Qt.Key_Left && event.key <= Qt.Key_Down
        const isEnter = event.key === Qt.Key_Return || event.key === Qt.Key_Enter
        const isEscape = event.key === Qt.Key_Escape
        event.accepted = isArrow || (drawn.width > 0 && (isEnter || isEscape))
        if (isArrow) drawn = model.steer(drawn, event.key, event.modifiers)
        else if (isEnter) finish()
        else if (isEscape) drawn = Qt.rect(0, 0, 0, 0)
    }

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
            y: parent.y < height ? 0 : -height
            width: Math.min(name.implicitWidth + 12, Math.max(60, parent.width))
            height: Theme.forText(16)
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
            readonly property var place: canvas.model.places[modelData.id] ?? modelData
            x: place.x * canvas.width
            y: place.y * canvas.height
            width: place.width * canvas.width
            height: place.height * canvas.height
            name: modelData.label
        }
    }
    Frame {
        visible: canvas.drawn.width > 0
        x: canvas.drawn.x * canvas.width
        y: canvas.drawn.y * canvas.height
        width: canvas.drawn.width * canvas.width
        height: canvas.drawn.height * canvas.height
    }
    FocusRing { visible: canvas.activeFocus }
    Announcement {
        function percent(place: real): int { return Math.round(100 * place) }
        text: canvas.drawn.width > 0
            ? Tr.gameOcr.areaPlace(
                percent(canvas.drawn.left), percent(canvas.drawn.top),
                percent(canvas.drawn.right), percent(canvas.drawn.bottom)
            )
            : ""
    }
    MouseArea {
        property point from
        function inside(event: var): point {
            return Qt.point(
                Math.max(0, Math.min(1, event.x / width)),
                Math.max(0, Math.min(1, event.y / height))
            )
        }
        function stretch(event: var): void {
            const to = inside(event)
            canvas.drawn = Qt.rect(
                Math.min(from.x, to.x), Math.min(from.y, to.y),
                Math.abs(to.x - from.x), Math.abs(to.y - from.y)
            )
        }
        anchors.fill: parent
        preventStealing: true
        cursorShape: Qt.CrossCursor
        onPressed: event => { from = inside(event); stretch(event) }
        onPositionChanged: event => stretch(event)
        onCanceled: canvas.drawn = Qt.rect(0, 0, 0, 0)
        onReleased: event => { stretch(event); canvas.finish() }
    }
}
