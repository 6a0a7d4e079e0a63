import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// Scrolls vertically if the content doesn't fit.
Flickable {
    id: view
    // corner radius of the surrounding frame, which the scroll bar avoids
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
    property alias rowFocus: follower.rows
    readonly property alias focusInside: follower.inside
    FocusFollower { id: follower; view: view }
}
