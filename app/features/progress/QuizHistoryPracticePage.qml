pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Progress

/// Practice with the missed cards of a past day.
FocusScope {
    id: page
    required property QuizHistoryPractice model
    property quizHistoryCardResponse none
    readonly property quizHistoryCardResponse card: model.state.current ?? none
    readonly property wordResponse word: card.word
    property reviewSnapshot noSnapshot
    readonly property reviewSnapshot snapshot: card.snapshot ?? noSnapshot
    readonly property int question: model.state.question
    readonly property bool answered: model.state.answered

    Keys.onPressed: event => example.press(event)
    SessionHeader {
        id: header
        title: Tr.quizHistory.retryTitle
        position: total ? Math.min(page.model.state.index + 1, total) : -1
        total: page.model.state.total
        QueltaButton {
            objectName: "quiz-history-practice-leave"
            kind: QueltaButton.GhostCompact
            text: Tr.common.close
            icon.name: "x"
            icon.color: Theme.mutedForeground
            onClicked: Nav.back()
        }
    }
    Paragraph {
        id: note
        anchors { top: header.bottom; topMargin: 16; horizontalCenter: parent.horizontalCenter }
        width: Math.min(parent.width, Theme.measure) - 40
        text: Tr.quizHistory.retryNote(page.model.state.date)
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }

    StudyFrame {
        anchors { fill: parent; topMargin: note.y + note.height - 8 }
        visible: page.question !== PracticeQuestion.Done
        focus: visible
        hasWays: false
        lead: page.answered ? on
            : writingActions.visible && !writing.empty ? writingActions.main
            : [null, flashcard.ground, example.ground, writing.ground][page.question]
        below: {
            if (writingActions.visible) return writingActions.main
            return on
        }
        StudyCard {
            id: flashcard
            visible: page.question === PracticeQuestion.Flashcard
            anchors.fill: parent
            corner: 16
            tapKey: "quiz-history-practice-card"
            wordId: page.word.id
            term: page.word.term
            reading: page.word.reading
            meaning: page.word.meaning
            hasTwin: page.model.state.currentHasTwin
            revealed: page.answered
            onTapped: page.model.toggleReveal()
        }
        ExampleSnapshotReplay {
            id: example
            visible: page.question === PracticeQuestion.Example
            anchors.fill: parent
            practice: true
            snapshot: page.snapshot.example ?? none
            translation: page.word.meaning
            reading: page.word.reading
            practicePick: page.model.state.picked
            onChosen: term => page.model.choose(term)
        }
        WritingQuizCard {
            id: writing
            property writingSnapshot none
            readonly property writingSnapshot asked: page.snapshot.writing ?? none
            visible: page.question === PracticeQuestion.Writing
            anchors.fill: parent
            term: asked.answer
            reading: page.word.reading
            meaning: page.word.meaning
            verdict: page.model.state.verdict
            onSubmitted: (recognized, correct) => page.model.submitWriting(recognized, correct)
        }
        buttons: [
            WritingActions {
                id: writingActions
                visible: page.question === PracticeQuestion.Writing && !page.answered
                anchors.verticalCenter: parent.verticalCenter
                card: writing
            },
            QueltaButton {
                id: on
                readonly property bool reveals: page.question === PracticeQuestion.Flashcard
                    && !page.answered
                subject: `${page.model.state.index} ${reveals}`
                repeats: true
                visible: !writingActions.visible
                objectName: reveals ? "quiz-history-practice-reveal" : "quiz-history-practice-next"
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                width: (parent.width - 8) / 2
                text: reveals ? Tr.quiz.reveal : Tr.common.next
                enabled: reveals || page.answered
                Accessible.description: !page.answered ? ""
                    : page.model.state.verdict ? writing.result + ": " + flashcard.answer
                    : page.model.state.picked ? example.result + ": " + flashcard.answer
                    : flashcard.answer
                onClicked: reveals ? page.model.toggleReveal() : page.model.advance()
            }
        ]
    }
    QueltaEmptyState {
        visible: page.question === PracticeQuestion.Done
        objectName: "quiz-history-practice-complete"
        anchors { left: parent.left; right: parent.right; top: note.bottom; bottom: end.top }
        large: true
        iconName: "party-popper"
        title: Tr.quiz.practiceComplete
    }
    EndBar {
        id: end
        due: page.question === PracticeQuestion.Done
        anchors.bottom: parent.bottom
        primary: QueltaButton {
            objectName: "quiz-history-practice-close"
            text: Tr.common.done
            focus: end.due
            onClicked: Nav.back()
        }
    }
}
