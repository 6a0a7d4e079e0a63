pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// The open conversation, from its first message to what waits to be sent. It follows its newest
/// end until the learner scrolls away: then what they read stays where it is. Older messages are
/// made when the learner scrolls up to them, and stay. (A ListView drops what is out of sight. When
/// rows grow after they are made, it may make and drop the same one without end.)
ScrollArea {
    id: transcript
    objectName: "assistant-transcript"
    required property AssistantScreen screen
    readonly property AssistantViewModel conversation: screen.conversation
    readonly property alias count: messages.count
    readonly property bool empty: !count
    property bool undisturbed: true    // the learner writes nothing meanwhile
    readonly property string openSession: conversation.state.sessionId
    readonly property bool streaming: conversation.state.streaming
    signal edited(string text)
    signal chosen(transcriptRow reply, string action)

    interactive: rows.height + 16 > height
    clip: true
    property bool following: true
    // The message at the upper edge, and its line there. It stays while others come, go and grow,
    // and while all is wrapped anew.
    property Item read: null
    ScrollAnchor { id: line; onLayoutBegins: transcript.settle() }
    property bool settling: false      // the learner doesn't scroll

    onOpenSessionChanged: {
        following = true
        read = null
    }
    // nor does a growing reply move what is being selected
    readonly property bool selecting: !!Window.activeFocusItem?.selectedText
        && Window.activeFocusItem.readOnly
    onSelectingChanged: {
        if (!selecting || !streaming) return
        following = false
        remember()
    }
    function below(): real { return rows.y + rows.height - contentY - height }
    readonly property bool away: !following && below() > 20
    function toEnd() {
        cancelFlick()
        following = true
        settle()
    }
    // who has followed a reply from the web sees it from its beginning: its pictures and pages
    // follow at the end
    onStreamingChanged: settled.restart()
    Timer { id: settled; interval: 0; onTriggered: transcript.welcome() }
    function welcome() {
        const newest = streaming ? null : messages.itemAt(count - 1)
        arrived = newest?.row.status === ReplyStatus.Complete
            || newest?.row.status === ReplyStatus.Truncated
        if (!arrived || !newest.row.webSearch || !following || !undisturbed) return
        following = false
        read = newest
        line.take(read, 0)
        settle()
    }
    property bool arrived: false
    Item {
        width: 1
        height: 1
        visible: transcript.arrived
        Accessible.role: Accessible.AlertMessage
        Accessible.name: Tr.aiProgress.doneAnnouncement
    }

    // the view keeps within its old bounds by itself until all is laid out
    onHeightChanged: {
        settling = true
        line.awaitLayout()
    }
    onMovementEnded: settle()
    onContentYChanged: {
        if (settling) return
        following = below() <= 20
        remember()
        if (contentY + topMargin < height) conversation.showOlder()
    }
    function remember() {
        read = rows.childAt(0, Math.max(0, contentY - rows.y))
        line.take(read, contentY - rows.y - (read?.y ?? 0))
    }
    /// Brings the messages to where they belong, after any of them or the window has changed.
    function settle() {
        settling = true
        const reads = read ? read.y + line.place() : 0
        // few messages stand low
        const top = Math.max(16, height - rows.height)
        // what moves is not stopped
        rows.y = moving && read ? contentY - reads : top
        topMargin = top - rows.y
        contentHeight = rows.y + rows.height
        if (!moving)
            contentY = Math.max(
                -topMargin,
                Math.min(
                    following ? Infinity : read ? rows.y + reads : contentY,
                    contentHeight - height
                )
            )
        settling = false
        if (following) {
            // a question that waits below a reply stands still while it grows
            const waits = messages.itemAt(count - 1)?.row.kind === TranscriptRowKind.Waiting
            if (read && !waits) rise.by(contentY - rows.y - reads)
            remember()
        }
        if (contentY + topMargin <= 0) conversation.showOlder()
    }

    // what moves up because more has come below does so gently
    property real behind: 0
    NumberAnimation {
        id: rise
        target: transcript
        property: "behind"
        to: 0
        duration: Theme.time(180)
        easing.type: Easing.OutQuart
        function by(way: real) {
            if (way <= 0 || way >= transcript.height) return
            from = transcript.behind + way
            restart()
        }
    }

    Column {
        id: rows
        x: Math.round((transcript.width - width) / 2)
        width: Math.min(transcript.width, Theme.measure) - 40
        transform: Translate { y: transcript.behind }
        onPositioningComplete: transcript.settle()
        Repeater {
            id: messages
            model: transcript.conversation.rows
            Message { }
        }
    }

    component Message: Item {
        id: message
        required property transcriptRow row
        required property int index
        readonly property bool goesOn: row.text && !row.whole  // in the next row
        width: rows.width
        height: content.height + (goesOn ? 2 : 16)

        Column {
            id: content
            width: parent.width
            LazyLoader {
                width: parent.width
                fills: false
                needed: message.row.kind === TranscriptRowKind.WordMarker
                WordMarker { term: message.row.text }
            }
            LazyLoader {
                width: parent.width
                fills: false
                needed: message.row.kind === TranscriptRowKind.Changes
                ProposedChangesCard { conversation: transcript.conversation }
            }
            LazyLoader {
                width: parent.width
                fills: false
                needed: message.row.kind === TranscriptRowKind.Question
                    || message.row.kind === TranscriptRowKind.Waiting
                Question {
                    row: message.row
                    onCopied: text => transcript.screen.feedback.copy(text)
                    onEdited: text => transcript.edited(text)
                }
            }
            LazyLoader {
                width: parent.width
                fills: false
                needed: message.row.kind === TranscriptRowKind.Reply
                Answer {
                    row: message.row
                    screen: transcript.screen
                    newest: message.row.id === transcript.conversation.state.newestId
                    onChosen: action => transcript.chosen(message.row, action)
                }
            }
        }
    }
}
