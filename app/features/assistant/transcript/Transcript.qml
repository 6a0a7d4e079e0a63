pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// The open conversation. It follows new messages until the user scrolls away; then the scroll
/// position is anchored to the visible text. Messages far away release their content and keep their
/// height. (In a ListView, rows that grow after their creation can make it create and destroy the
/// same one endlessly.)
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
    signal edited(transcriptRow question)
    signal withdrawn(string text, var files)
    signal chosen(transcriptRow reply, int action)

    rowFocus: RowFocus { view: transcript; column: rows }
    interactive: rows.height + 16 > height
    clip: true
    readonly property alias away: scroll.away
    // to the first message, while older ones are still being added
    readonly property bool returning: scroll.mode === TranscriptScroll.Beginning
        && !conversation.whole
    // doesn't scroll during a selection
    readonly property bool selecting: !!Window.activeFocusItem?.selectedText
        && Window.activeFocusItem?.readOnly
    readonly property bool replyArrived: conversation.state.replyArrived
    readonly property bool undecided: conversation.state.changes.length

    onOpenSessionChanged: {
        scroll.restart()
        rise.complete()
    }
    onSelectingChanged: if (selecting && streaming) scroll.hold(contentY)
    // after a reply with web sources, scrolls to its beginning, since images and links are added at
    // its end
    onReplyArrivedChanged: {
        const newest = replyArrived && undisturbed ? messages.itemAt(count - 1) : null
        if (!newest?.row.webSearch) return
        scroll.showStartOf(newest)
        layOut()
    }
    // Ctrl+Enter would discard proposed changes that have just appeared
    onUndecidedChanged: if (undecided) {
        if (visible && !selecting) StalePressFilter.contentReplaced()
    } else if (newestSaid()?.row.kind === TranscriptRowKind.Changes) scroll.follow()
    onContentYChanged: scroll.scrolled(contentY)
    onMovementEnded: layOut()
    Keys.onPressed: event => {
        if (event.key !== Qt.Key_Home) return
        scroll.goToBeginning()
        layOut()
    }
    function layOut() { scroll.layOut(contentY, moving) }
    /// The newest message or the proposed changes, not a question that waits.
    function newestSaid() {
        let newest = count - 1
        while (newest > 0 && messages.itemAt(newest)?.row.kind === TranscriptRowKind.Waiting)
            --newest
        return messages.itemAt(newest)
    }
    function chooseTabStop() { if (!focusInside) rowFocus.visit(newestSaid()) }
    function showChanges() {
        for (let i = 0; i < count; ++i) {
            const card = messages.itemAt(i)
            if (card?.row.kind !== TranscriptRowKind.Changes) continue
            scroll.follow()
            scroll.showStartOf(card)
            if (!focusInside) continue // after a click, the text field keeps the focus
            rowFocus.visit(card)
            card.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
        }
        layOut()
    }
    function toEnd() {
        cancelFlick()
        scroll.follow()
        layOut()
    }
    TranscriptScroll {
        id: scroll
        height: transcript.height
        messages: rows
        onLayoutDue: transcript.layOut()
        onPlaced: (top, topMargin, contentHeight, contentY) => {
            rows.y = top
            transcript.topMargin = topMargin
            transcript.contentHeight = contentHeight
            if (!transcript.moving) transcript.contentY = contentY
        }
        onPushedUp: distance => {
            // a queued question keeps its position below a growing reply
            const last = messages.itemAt(transcript.count - 1)
            if (last !== rows.last || last?.row.kind !== TranscriptRowKind.Waiting)
                rise.by(distance)
        }
        // not during the layout: all of a long conversation would follow before the next frame
        onOlderMessagesNeeded: Qt.callLater(transcript.conversation.showOlder)
    }
    // For those who write or read without scrolling. A long reply that grows far below would keep
    // the UI thread busy.
    Timer {
        id: release
        interval: 1000
        onTriggered: scroll.releaseDistant(transcript.contentY)
    }
    Announcement {
        readonly property assistantState state: transcript.conversation.state
        readonly property string news: state.outcome ? state.outcome
            : !state.replyArrived || state.running ? ""
            : state.changes.length ? [
                Tr.aiProgress.doneAnnouncement, Tr.aiActions.title + ".",
                Tr.aiActions.discardedByQuestion
            ].join(" ")
            : Tr.aiProgress.doneAnnouncement
        property string heard          // before the learner left the page
        readonly property bool shown: transcript.visible
        onShownChanged: if (!shown) heard = news
        onNewsChanged: if (!news) heard = ""
        text: news === heard ? "" : news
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

    QueltaLoading {
        objectName: "assistant-transcript-returning"
        parent: transcript
        anchors.fill: parent
        visible: transcript.returning
    }
    Column {
        id: rows
        x: Math.round((transcript.width - width) / 2)
        width: Math.min(transcript.width, Theme.measure) - 40
        transform: Translate { y: transcript.behind }
        opacity: transcript.returning ? 0 : 1      // hundreds of messages would flicker past
        property Item first: null
        property Item last: null       // the last message that has its position
        onPositioningComplete: {
            transcript.layOut()
            last = messages.itemAt(messages.count - 1)
            const isFirst = first === messages.itemAt(0)
            first = messages.itemAt(0)
            if (!isFirst && transcript.focusInside && scroll.mode === TranscriptScroll.Beginning)
                first.forceActiveFocus(Qt.TabFocusReason)
            transcript.chooseTabStop()
            release.start()
        }
        Repeater {
            id: messages
            model: transcript.conversation.rows
            Message { }
        }
    }

    component Message: TranscriptMessage {
        id: message
        required property transcriptRow row
        required property int index
        readonly property bool goesOn: row.text && !row.whole  // continues in the next row
        property real filled: 0        // height of the content, also after its release
        // keeps selected text, and pictures from the web, which would load again
        function isDue(content: LazyLoader): bool {
            return needed || content.focus || row.webSearch
        }
        width: rows.width
        height: filled + (goesOn ? 2 : 16)
        activeFocusOnTab: row.kind !== TranscriptRowKind.Changes
            && row.kind !== TranscriptRowKind.ChangesAbove
        Accessible.role: Accessible.ListItem
        readonly property string spoken: (answer.made as Answer)?.spoken
            ?? (row.text || !row.attachments.length
                ? row.text
                : Tr.assistant.attachmentCount(row.attachments.length))
        Accessible.name: row.kind === TranscriptRowKind.Reply
            ? `${Tr.assistant.title}: ${spoken}` : spoken
        // the questions that wait for the decision would hide the proposed changes
        Component.onCompleted: if (row.kind === TranscriptRowKind.Changes
            && !transcript.conversation.state.continued
            && index < messages.count - 1) scroll.showStartOf(message)

        FocusRing {
            anchors.bottomMargin: message.height - message.filled - 3
            corner: 12
            visible: message.activeFocus
        }
        Column {
            id: content
            width: parent.width
            onHeightChanged: if (height) message.filled = height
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
                width: Math.min(parent.width, 640)
                fills: false
                needed: message.row.kind === TranscriptRowKind.ChangesAbove
                QueltaButton {
                    objectName: "assistant-changes-above"
                    focusPolicy: Qt.TabFocus   // a click doesn't take the focus from the text field
                    kind: QueltaButton.Outline
                    icon.name: "arrow-up"
                    text: Tr.aiActions.awaitedAbove
                    onClicked: transcript.showChanges()
                }
            }
            LazyLoader {
                width: parent.width
                fills: false
                needed: message.isDue(this)
                    && (message.row.kind === TranscriptRowKind.Question
                        || message.row.kind === TranscriptRowKind.Waiting)
                Question {
                    row: message.row
                    stalled: !transcript.streaming && !transcript.conversation.state.running
                    onSent: transcript.conversation.sendWaiting(message.row.message)
                    onWithdrawn: transcript.withdrawn(
                        message.row.whole, transcript.conversation.withdraw(message.row.message)
                    )
                    onCopied: text => transcript.screen.feedback.copy(text)
                    onEdited: transcript.edited(message.row)
                }
            }
            LazyLoader {
                id: answer
                width: parent.width
                fills: false
                needed: message.isDue(this) && message.row.kind === TranscriptRowKind.Reply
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
