import QtQuick
import Quelta.Quiz

/// Countdown of a question. Paused while the page isn't visible, and after two questions that
/// expired without any input, until somebody is there again.
Pill {
    id: timer
    property int seconds
    property string question            // restarts for each question
    property bool counting: true        // the page is visible
    signal expired(string question)

    property int remaining: seconds
    property int unattended: 0          // questions that expired since the last input
    readonly property bool late: remaining < 6
    function covered(): bool {          // Whether a sheet or dialog covers the page.
        let item = Window.activeFocusItem
        while (item && !(item instanceof FocusTrap)) item = item.parent
        return !!item
    }
    function begin(): void { remaining = seconds }
    onQuestionChanged: begin()
    onSecondsChanged: begin()

    objectName: "quiz-question-timer"
    iconName: "clock"
    text: Math.max(0, remaining)
    ink: late ? Theme.error : Theme.mutedForeground
    border.color: late ? Theme.error : Theme.outline
    Connections { target: InputModality; function onUsed() { timer.unattended = 0 } }
    Timer {
        interval: 1000
        repeat: true
        running: timer.counting && timer.remaining > 0 && timer.unattended < 2
        onTriggered: {
            if (timer.covered() || --timer.remaining > 0) return
            ++timer.unattended
            timer.expired(timer.question)
        }
    }
}
