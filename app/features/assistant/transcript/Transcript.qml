pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// The open conversation, from its first message to what waits to be sent. It follows its newest end until the learner scrolls away.
Item {
    id: transcript
    required property AssistantScreen screen
    readonly property AssistantViewModel conversation: screen.conversation
    readonly property alias empty: list.empty
    property string held               // the reply from the web whose beginning stays in sight
    property bool undisturbed: true    // the learner writes nothing meanwhile
    readonly property string openSession: conversation.state.sessionId
    readonly property bool streaming: conversation.state.streaming
    signal edited(string text)
    signal chosen(transcriptRow reply, string action)

    onOpenSessionChanged: toEnd()
    function toEnd() {
        held = ""
        list.following = true
    }
    // who has followed a reply from the web sees it from its beginning: its pictures and pages follow at the end
    onStreamingChanged: settled.restart()
    Timer { id: settled; interval: 0; onTriggered: transcript.welcome() }
    function welcome() {
        const newest = streaming ? null : list.itemAtIndex(list.count - 1)?.row
        arrived = newest?.status === ReplyStatus.Complete || newest?.status === ReplyStatus.Truncated
        if (!arrived || !newest.webSearch || !list.following || !undisturbed) return
        held = newest.id
        showHeld()
    }
    property bool arrived: false
    Item { width: 1; height: 1; visible: transcript.arrived; Accessible.role: Accessible.AlertMessage; Accessible.name: Tr.aiProgress.doneAnnouncement }
    function showHeld() {
        const reply = held
        list.positionViewAtIndex(list.count - 1, ListView.Beginning)
        list.following = false
        held = reply
    }

    ScrollList {
        id: list
        objectName: "assistant-transcript"
        anchors.fill: parent
        model: transcript.conversation.rows
        readonly property bool empty: !count
        spacing: 0                     // the distance is part of each message: Qt 6.4 makes and drops a row for ever whose end lies in a gap
        bottomMargin: 0
        topMargin: 16
        standsLow: true
        walks: false                   // what is read is long: they scroll
        following: true
        onScrolled: toEnd => {
            following = toEnd
            if (!revealing) transcript.held = ""
        }

        // what moves up because more has come below does so gently
        property real behind: 0
        property string followed           // the conversation of the last move
        onFollowed: way => {
            const more = followed === transcript.openSession && way > 0 && way < height
            followed = transcript.openSession
            if (!more) return
            rise.from = behind + way
            rise.restart()
        }
        NumberAnimation { id: rise; target: list; property: "behind"; to: 0; duration: Theme.time(180); easing.type: Easing.OutQuart }
        contentItem.transform: Translate { y: list.behind }

        delegate: Item {
            id: place
            required property transcriptRow row
            required property int index
            width: list.contentWidth
            height: content.height + 16
            onHeightChanged: if (transcript.held === row.id) transcript.showHeld()

            Column {
                id: content
                width: parent.width
                OnDemand { width: parent.width; fills: false; needed: place.row.kind === TranscriptRowKind.WordMarker; WordMarker { term: place.row.text } }
                OnDemand { width: parent.width; fills: false; needed: place.row.kind === TranscriptRowKind.Changes; ProposedChangesCard { conversation: transcript.conversation } }
                OnDemand {
                    width: parent.width
                    fills: false
                    needed: place.row.kind === TranscriptRowKind.Question || place.row.kind === TranscriptRowKind.Waiting
                    Question {
                        row: place.row
                        onCopied: text => transcript.screen.feedback.copy(text)
                        onEdited: text => transcript.edited(text)
                    }
                }
                OnDemand {
                    width: parent.width
                    fills: false
                    needed: place.row.kind === TranscriptRowKind.Reply
                    Answer {
                        row: place.row
                        screen: transcript.screen
                        newest: place.row.id === transcript.conversation.state.newestId
                        onChosen: action => transcript.chosen(place.row, action)
                    }
                }
            }
        }
    }
}
