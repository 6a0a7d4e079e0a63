import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// Centred list that only creates visible rows. With a `source` it loads page by page.
ListBase {
    id: view
    leftMargin: Math.max(0, Math.round((width - Theme.measure) / 2)) + 20
    rightMargin: leftMargin
    topMargin: 8
    bottomMargin: source?.appending ? 40 : 24
    contentX: -leftMargin
    contentWidth: width - leftMargin - rightMargin
    spacing: 8
    currentIndex: -1                // no current row: the focus moves through the controls
    keyNavigationEnabled: false
    clip: true
    boundsBehavior: Flickable.StopAtBounds
    readonly property bool beingReplaced: source?.beingReplaced ?? false
    onBeingReplacedChanged: if (!beingReplaced) startOver()
    /// Other parameters start at the top.
    function startOver() {
        view.forceLayout()
        follower.startOver()
        view.stayAtTop()
    }
    Connections { target: view.source; function onRearranged() { view.startOver() } }
    T.ScrollBar.vertical: QueltaScrollBar { }
    Keys.onPressed: event => turn(event)
    function turn(event: var) {
        waitsAt = NaN
        if (event.key === Qt.Key_End) leadToEnd(event)
        else follower.turn(event)
    }
    // until all rows are loaded, or the learner goes elsewhere
    property real waitsAt: NaN
    readonly property bool appending: source?.appending ?? false
    onAppendingChanged: if (!appending && waitsAt - contentY < 48)
        Qt.callLater(leadToEnd, { key: Qt.Key_End, modifiers: Qt.NoModifier })
    function leadToEnd(event: var) {
        view.forceLayout()
        source?.fetchRest()
        follower.turn(event)
        waitsAt = contentY
    }
    FocusFollower { id: follower; view: view; rows: view.rowFocus }
    ButtonSpinner {
        parent: view
        visible: view.appending && view.atYEnd
        anchors {
            horizontalCenter: parent.horizontalCenter
            bottom: parent.bottom
            bottomMargin: 8
        }
        size: 20
        color: Theme.mutedForeground
    }
}
