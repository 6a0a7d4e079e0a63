pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Quiz

/// The daily quiz, card by card, up to its report.
FocusScope {
    id: page
    required property QuizSession model
    readonly property int body: model.state.body
    readonly property bool asks: body <= QuizBody.Writing                   // there is a card
    property quizCard none
    readonly property quizCard card: (model.state.currentPrior ? null : model.state.current)
        ?? none
    readonly property bool open: actions.bar === QuizBar.None
        || actions.bar === QuizBar.Writing && face.writing.empty
        || actions.bar === QuizBar.Rating && !model.state.currentRating

    readonly property bool inFront: visible && Application.state === Qt.ApplicationActive
    onInFrontChanged: if (inFront) model.pageShown()
    Connections {
        target: page.model
        enabled: page.visible
        function onCardsReplaced() {
            StalePressFilter.contentReplaced(page)
            content.focus = true        // a button of the header may have had it
        }
    }
    Timer {
        objectName: "quiz-day-timer"
        running: page.inFront && (page.body !== QuizBody.Writing || face.writing.empty)
        interval: 10000
        repeat: true
        onTriggered: page.model.timePassed()
    }
    Keys.onPressed: event => {
        actions.rating.press(event)
        face.example.press(event)
    }

    QuizHeader {
        id: header
        position: page.model.state.total ? page.model.state.dayPosition : -1
        total: page.model.state.total ? page.model.state.dayTotal : 0
        streak: page.model.streak
        seconds: page.model.state.timeLimitSeconds
        question: page.model.state.question
        timed: seconds > 0 && (page.body === QuizBody.Word || page.body === QuizBody.Example)
        answered: !page.model.state.isTimed
        counting: page.inFront
        handoff: page.model.handoff
        report: page.model.state.revealed && !page.model.state.currentPrior
            ? page.reportOf(page.card)
            : null
        onExpired: question => {
            StalePressFilter.contentReplaced(page)
            page.model.timeOut(question)
        }
    }
    AsyncView {
        id: content
        anchors { fill: parent; topMargin: header.height }
        of: page.model
        empty: !page.asks       // the report of yesterday doesn't stay while today's cards load
        loadingLabel: Tr.quiz.preparingDeck

        StudyFrame {
            visible: page.asks
            anchors.fill: parent
            focus: page.asks            // also after a button of the ending had it
            hasPrevious: page.model.state.canGoBack
            hasNext: page.model.state.canGoForward
            lead: page.open ? face.ground : actions.main
            below: actions.main
            scrolled: face.scrolled
            more: actions.more
            onPrevious: page.model.goBack()
            onNext: page.model.goForward()
            QuizFace {
                id: face
                TourAnchor.identifier: "quiz.card"
                anchors.fill: parent
                model: page.model
            }
            buttons: QuizActions {
                id: actions
                TourAnchor.identifier: "quiz.actions"
                anchors.fill: parent
                model: page.model
                writing: face.writing
            }
        }
        Repeater {
            model: page.asks ? 0 : 1
            QuizEnding { anchors.fill: parent; model: page.model }
        }
    }

    function reportOf(card: quizCard): var {
        const dictionaryEntryId = card.dueCard.word.dictionaryEntryId
        if (card.quiz)
            return { dictionaryEntryId, details: ["example"], note: noteOf(card.quiz) }
        return body === QuizBody.Word
            ? { dictionaryEntryId, details: ["meaning", "example", "reading"], note: "" }
            : null
    }
    function noteOf(quiz: exampleQuizCard): string {
        return Tr.dataError.quizChoicesNote(
            quiz.answer.term + " (" + quiz.answer.meaning + ")",
            Array.from(quiz.choices, termOf).join(" / "),
            Cloze.mask(quiz.example.sentence, quiz.maskTarget)
        )
    }
    function termOf(choice: exampleChoice): string { return choice.term }
}
