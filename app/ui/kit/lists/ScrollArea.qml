import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// Scrolls when its content is taller than its room.
Flickable {
    id: view
    // radius of the frame that it fills: the scroll bar keeps clear of it
    property real corner: 0
    interactive: contentHeight > height
    clip: interactive
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: QueltaScrollBar {
        topPadding: Math.max(2, view.corner)
        bottomPadding: topPadding
    }
    function turn(event: var) { follower.turn(event) }
    Keys.onPressed: event => turn(event)
    property alias leads: follower.leads
    FocusFollower { id: follower; view: view }
}
