import QtQuick
import Quelta.Assistant

/// Photo viewer with zoom and panning.
ModalLayer {
    id: page
    property url source
    property real zoom: 1

    objectName: "assistant-image-view"
    Accessible.role: Accessible.Dialog
    Accessible.name: Tr.assistant.attachmentImageLabel
    onRejected: Nav.pop()
    function grow(by: real) { zoom = Math.max(1, Math.min(4, zoom * by)) }

    Rectangle { anchors.fill: parent; opacity: page.shown; color: Theme.surface }
    Flickable {
        id: view
        anchors.fill: parent
        opacity: page.shown
        contentWidth: width * page.zoom
        contentHeight: height * page.zoom
        boundsBehavior: Flickable.StopAtBounds
        Image {
            id: photo
            width: view.contentWidth
            height: view.contentHeight
            fillMode: Image.PreserveAspectFit
            asynchronous: true
            source: page.source
            Accessible.name: Tr.assistant.attachmentImageLabel
        }
        WheelHandler {
            target: null
            onWheel: event => {
                const x = (view.contentX + event.x) / page.zoom,
                    y = (view.contentY + event.y) / page.zoom
                page.grow(event.angleDelta.y > 0 ? 1.25 : 0.8)
                // zooms around the pointer
                view.contentX = Math.max(
                    0, Math.min(view.contentWidth - view.width, x * page.zoom - event.x)
                )
                view.contentY = Math.max(
                    0, Math.min(view.contentHeight - view.height, y * page.zoom - event.y)
                )
            }
        }
    }
    Icon {
        anchors.centerIn: parent
        visible: photo.status === Image.Error
        name: "image-off"
        size: 40
        color: Theme.mutedForeground
    }
    QueltaButton {
        objectName: "assistant-image-view-close"
        anchors { top: parent.top; right: parent.right; margins: 16 }
        kind: QueltaButton.FramedIcon
        size: 40
        focus: true
        text: Tr.common.close
        icon.name: "x"
        onClicked: Nav.pop()
    }
}
