import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// Scrolls when its content is taller than its room.
Flickable {
    id: view
    interactive: contentHeight > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: QueltaScrollBar { }
    FocusFollower { view: view }
}
