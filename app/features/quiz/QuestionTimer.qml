import QtQuick
import Quelta.Quiz

/// Remaining time for a question. Paused while the page isn't visible, and after two questions that
/// expired without any input, until somebody is there again.
Pill {
    id: timer
    property alias seconds: countdown.seconds
    property alias question: countdown.question
    property bool counting: true        // the page is visible
    signal expired(string question)

    readonly property bool late: countdown.remaining < 6
    // whether a sheet or dialog covers the page
    readonly property bool covered: {
        let item = Window.activeFocusItem
        while (item && !(item instanceof FocusTrap)) item = item.parent
        return !!item
    }

    objectName: "quiz-question-timer"
    iconName: "clock"
    text: countdown.remaining
    description: Tr.quiz.secondsLeft(countdown.remaining)
    ink: late ? Theme.error : Theme.mutedForeground
    border.color: late ? Theme.error : Theme.outline
    Connections { target: InputModality; function onUsed() { countdown.attend() } }
    QuestionCountdown {
        id: countdown
        seen: timer.counting && !timer.covered
        onExpired: question => timer.expired(question)
    }
}
