import Quelta.Kit
import QtQuick

/// Accepts dropped files, and highlights itself during the drag.
DropArea {
    id: place
    signal brought(var files)

    keys: ["text/uri-list"]
    onDropped: drop => {
        // none if the program they come from ended meanwhile
        if (drop.urls.length) brought(drop.urls);
    }
    Rectangle {
        visible: place.containsDrag
        anchors { fill: parent; margins: 20 }
        radius: 16
        color: Theme.fade(Theme.accent, 0.08)
        border { width: 2; color: Theme.accent }
    }
}
