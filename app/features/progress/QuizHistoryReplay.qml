pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Progress

/// A card of a past day with its answer.
ScrollColumn {
    id: replay
    required property QuizHistoryDay model
    property quizHistoryCardResponse none
    readonly property quizHistoryCardResponse card: model.state.current ?? none
    readonly property wordResponse word: card.word
    property reviewSnapshot noSnapshot
    readonly property reviewSnapshot snapshot: card.snapshot ?? noSnapshot
    readonly property string type: card.cardType ?? "unknown"
    readonly property var types: ({
        word: Tr.quizHistory.typeWord,
        example: Tr.quizHistory.typeExample,
        writing: Tr.quizHistory.typeWriting
    })
    readonly property var rating: [
        { text: Tr.quizHistory.ratedAgain, ink: Theme.error },
        { text: Tr.quizHistory.ratedHard, ink: Theme.warning },
        { text: Tr.quizHistory.ratedGood, ink: Theme.accent }
    ][card.quality - 1] ?? { text: Tr.quizHistory.ratedEasy, ink: Theme.success }
    readonly property int place: model.state.index
    onPlaceChanged: contentY = 0

    bottomPadding: 16
    Keys.onLeftPressed: if (place) model.move(-1)
    Keys.onRightPressed: model.move(1)

    Item {
        width: parent.width
        height: rated.height
        Announcement { text: count.text + ", " + rated.text }
        Label {
            id: count
            objectName: "quiz-history-count"
            anchors.verticalCenter: parent.verticalCenter
            text: (replay.place + 1) + " / " + replay.model.state.total
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Tag {
            objectName: "quiz-history-type-" + replay.type
            anchors { left: count.right; leftMargin: 12 }
            text: replay.types[replay.type] ?? Tr.quizHistory.typeUnknown
        }
        Tag {
            id: rated
            objectName: "quiz-history-rating"
            anchors.right: parent.right
            text: replay.rating.text
            ink: replay.rating.ink
        }
    }
    Gap { height: 12 }
    WordDetailHero {
        objectName: "quiz-history-card-" + replay.word.id
        word: replay.word
        leech: replay.word.leech
        revealed: replay.model.state.revealed
        hasPrevious: replay.place > 0
        hasNext: true
        onToggled: replay.model.toggleReveal()
        onPrevious: replay.model.move(-1)
        onNext: replay.model.move(1)
    }
    Gap { height: 20 }
    ExampleSnapshotReplay {
        visible: replay.snapshot.example
        width: parent.width
        plain: true
        snapshot: replay.snapshot.example ?? none
    }
    WritingSnapshotReplay {
        visible: replay.snapshot.writing && !replay.snapshot.example
        snapshot: replay.snapshot.writing ?? none
    }
    Gap { visible: replay.snapshot.example || replay.snapshot.writing; height: 20 }

    Label {
        objectName: "quiz-history-examples-failed"
        visible: replay.model.state.lacksExamples
        bottomPadding: 20
        text: Tr.quizHistory.replayExamplesFailed
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
    Column {
        objectName: "quiz-history-examples"
        visible: replay.model.state.examples.length
        width: parent.width
        spacing: 8
        bottomPadding: 20
        SectionOverline { text: Tr.quizHistory.replayExamples }
        Repeater {
            // keeps expanded rows open
            model: replay.model.state.examples.length
            WordExampleCard {
                required property int index
                property exampleSentence none
                readonly property exampleSentence example: replay.model.state.examples[index]
                    ?? none
                text: example.sentence
                reading: example.reading ?? ""
                meaning: example.meaning ?? ""
                onTextChanged: revealed = false
            }
        }
    }
    ReplayNote { }
}
