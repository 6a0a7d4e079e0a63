pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Settings.Profile

/// Photo with a crop square: drag a corner to resize, the inside to move, and scroll to zoom.
Item {
    id: stage
    required property PhotoCrop crop
    readonly property size photo: crop.state.size
    readonly property rect square: crop.state.cut.frame
    readonly property real zoom: Math.min(width / photo.width, height / photo.height)

    activeFocusOnTab: true
    Accessible.role: Accessible.Graphic
    Accessible.name: Tr.settings.profile.cropPhoto
    Keys.onPressed: event => {
        const step = 8 / zoom,
            steps = {
                [Qt.Key_Left]: [-step, 0], [Qt.Key_Right]: [step, 0], [Qt.Key_Up]: [0, -step],
                [Qt.Key_Down]: [0, step]
            }[event.key]
        event.accepted = true
        if (steps)
            crop.moveTo(
                Qt.point(
                    square.x + square.width / 2 + steps[0], square.y + square.height / 2 + steps[1]
                )
            )
        else if (event.key === Qt.Key_Plus || event.key === Qt.Key_Equal) crop.zoom(0.95)
        else if (event.key === Qt.Key_Minus) crop.zoom(1 / 0.95)
        else event.accepted = false
    }

    Item {
        id: paper
        anchors.centerIn: parent
        width: Math.max(1, stage.photo.width * stage.zoom)
        height: Math.max(1, stage.photo.height * stage.zoom)
        PhotoView {
            readonly property bool lying: stage.crop.state.cut.turns % 2
            anchors.centerIn: parent
            width: lying ? parent.height : parent.width
            height: lying ? parent.width : parent.height
            rotation: 90 * stage.crop.state.cut.turns
            of: stage.crop
        }
        component Shade: Rectangle { color: "#000000"; opacity: 0.6 }
        Shade { width: parent.width; height: frame.y }
        Shade { y: frame.y + frame.height; width: parent.width; height: parent.height - y }
        Shade { y: frame.y; width: frame.x; height: frame.height }
        Shade {
            x: frame.x + frame.width
            y: frame.y
            width: parent.width - x
            height: frame.height
        }
        Item {
            id: frame
            x: Math.round(stage.square.x * stage.zoom)
            y: Math.round(stage.square.y * stage.zoom)
            width: Math.round(stage.square.width * stage.zoom)
            height: width
            Repeater {
                model: 2
                Item {
                    required property int index
                    Rectangle {
                        x: Math.round(frame.width * (parent.index + 1) / 3)
                        width: 1
                        height: frame.height
                        color: "#FFFFFF"
                        opacity: 0.35
                    }
                    Rectangle {
                        y: Math.round(frame.height * (parent.index + 1) / 3)
                        height: 1
                        width: frame.width
                        color: "#FFFFFF"
                        opacity: 0.35
                    }
                }
            }
            Rectangle {
                anchors.fill: parent
                color: "transparent"
                border { width: 1; color: "#FFFFFF" }
            }
            Repeater {
                model: 4
                Item {
                    required property int index
                    readonly property bool far: index % 2
                    readonly property bool low: index > 1
                    x: far ? frame.width + 1 : -1
                    y: low ? frame.height + 1 : -1
                    Rectangle {
                        x: parent.far ? -20 : 0
                        y: parent.low ? -3 : 0
                        width: 20
                        height: 3
                        color: "#FFFFFF"
                    }
                    Rectangle {
                        x: parent.far ? -3 : 0
                        y: parent.low ? -20 : 0
                        width: 3
                        height: 20
                        color: "#FFFFFF"
                    }
                }
            }
            FocusRing { corner: 2; visible: stage.activeFocus }
        }
    }

    MouseArea {
        property int corner: PhotoCrop.NoCorner    // hovered or dragged
        readonly property real reach: 20 / stage.zoom
        function onPhoto(mouse: var): point {
            return Qt.point((mouse.x - paper.x) / stage.zoom, (mouse.y - paper.y) / stage.zoom)
        }
        objectName: "crop-stage"
        anchors.fill: parent
        hoverEnabled: true
        preventStealing: true
        cursorShape: {
            switch (corner) {
            case PhotoCrop.NoCorner: return Qt.SizeAllCursor
            case PhotoCrop.TopLeft: case PhotoCrop.BottomRight: return Qt.SizeFDiagCursor
            default: return Qt.SizeBDiagCursor
            }
        }
        onPressed: mouse => corner = stage.crop.grab(onPhoto(mouse), reach)
        onPositionChanged: mouse => {
            if (pressed) stage.crop.drag(onPhoto(mouse))
            else corner = stage.crop.cornerAt(onPhoto(mouse), reach)
        }
        onWheel: wheel => stage.crop.zoom(Math.pow(0.999, wheel.angleDelta.y))
    }
}
