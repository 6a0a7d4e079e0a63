import QtQuick
import Quelta.GameOcr

/// Root item of the overlay. The window is only moved and resized from here.
FocusScope {
    id: view
    anchors.fill: parent

    Rectangle { anchors.fill: parent; radius: 12; color: Theme.cardSurface }
    PageStackView { anchors.fill: parent; stack: Nav.root }
    RenamedButton { }
    Rectangle {
        anchors.fill: parent
        radius: 12
        color: "transparent"
        border { width: 1; color: Theme.outline }
    }
    Item {
        anchors { right: parent.right; bottom: parent.bottom }
        width: 16; height: 16
        HoverHandler { cursorShape: Qt.SizeFDiagCursor }
        DragHandler {
            target: null
            onCentroidChanged: {
                if (!active) return
                view.Window.window.width = Math.max(
                    view.Window.window.minimumWidth, centroid.scenePosition.x + 4
                )
                view.Window.window.height = Math.max(
                    view.Window.window.minimumHeight, centroid.scenePosition.y + 4
                )
            }
        }
    }
}
