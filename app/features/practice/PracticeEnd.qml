import QtQuick
import Quelta.Practice

/// End of a practice, or the reason why there are no words.
FocusScope {
    id: end
    required property PracticeSession model
    readonly property practiceState done: model.state

    QueltaEmptyState {
        objectName: end.done.completed ? "practice-complete" : "practice-nothing"
        anchors {
            left: parent.left
            right: parent.right
            top: parent.top
            bottom: ways.due ? ways.top : parent.bottom
        }
        large: true
        iconName: end.done.completed ? "party-popper" : "check"
        title: end.done.completed ? Tr.quiz.practiceComplete : Tr.quiz.allCaughtUp
        message: {
            if (!end.done.completed) return Tr.quiz.noWordsDue
            const mastered = end.done.masteredCount
                ? "\n" + Tr.quiz.masteredInSession(end.done.masteredCount)
                : ""
            return Tr.quiz.practicedCount(end.done.total) + mastered
        }
    }
    EndBar {
        id: ways
        due: end.done.completed
        anchors.bottom: parent.bottom
        secondary: QueltaButton {
            objectName: "practice-again"
            kind: QueltaButton.Outline
            text: Tr.quiz.practiceAgain
            busy: end.model.beingReplaced
            onClicked: end.model.reload()
        }
        primary: QueltaButton {
            objectName: "practice-complete-close"
            text: Tr.quiz.backToHome
            focus: true
            onClicked: Nav.back()
        }
    }
}
