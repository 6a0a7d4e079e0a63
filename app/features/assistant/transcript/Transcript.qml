pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// The open conversation. It follows new messages until the user scrolls away; then the scroll
/// position is anchored to the visible text. Older messages are created on demand and kept. (A
/// ListView would destroy invisible rows, and rows that grow after their creation can make it
/// create and destroy the same one endlessly.)
ScrollArea {
    id: transcript
    objectName: "assistant-transcript"
    required property AssistantScreen screen
    readonly property AssistantViewModel conversation: screen.conversation
    readonly property alias count: messages.count
    readonly property bool empty: !count
    property bool undisturbed: true    // false while the user is typing
    readonly property string openSession: conversation.state.sessionId
    readonly property bool streaming: conversation.state.streaming
    signal edited(string text)
    signal chosen(transcriptRow reply, string action)

    interactive: rows.height + 16 > height
    clip: true
    property bool following: true
    // Scroll anchor: the message and line at the top of the viewport.
    property Item read: null
    ScrollAnchor { id: line; onLayoutBegins: transcript.settle() }
    // the anchor is being restored, so changes of `contentY` aren't by the user
    property bool settling: false

    onOpenSessionChanged: {
        following = true
        read = null
    }
    // doesn't scroll during a selection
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
    // after a reply with web sources, scrolls to its beginning, since images and links are added at
    // its end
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

    // Flickable uses outdated bounds until the layout is finished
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
    /// Updates positions after a change of the messages or the window.
    function settle() {
        settling = true
        const reads = read ? read.y + line.place() : 0
        // few messages are aligned with the bottom
        const top = Math.max(16, height - rows.height)
        // doesn't interrupt a running scroll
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
            // a queued question below a growing reply keeps its position
            const waits = messages.itemAt(count - 1)?.row.kind === TranscriptRowKind.Waiting
            if (read && !waits) rise.by(contentY - rows.y - reads)
            remember()
        }
        if (contentY + topMargin <= 0) conversation.showOlder()
    }

    // animates messages that move up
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
        readonly property bool goesOn: row.text && !row.whole  // continues in the next row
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
