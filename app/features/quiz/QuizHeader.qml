import QtQuick
import Quelta.Quiz

/// Header with progress, streak, timer, and actions for the current card.
SessionHeader {
    id: header
    property int streak                 // in days; 0 hides it
    // reserves space for the timer after the answer, so that the icons don't move
    property bool timed: false
    property bool counting: false
    property bool answered: true        // stops the timer
    property alias seconds: timer.seconds
    property alias question: timer.question
    property var handoff: null          // context for the assistant
    property var report: null           // data for a report: details, dictionaryEntryId, note
    signal expired(string question)

    title: Tr.quiz.title
    component Tool: QueltaButton {
        kind: QueltaButton.GhostCompact
        size: 24
        icon.color: Theme.mutedForeground
        anchors.verticalCenter: parent.verticalCenter
    }

    AskAiButton {
        id: ask
        here: true
        objectName: "quiz-ask-ai"
        visible: header.handoff
        anchors.verticalCenter: parent.verticalCenter
        kind: QueltaButton.GhostCompact
        size: 24
        icon.width: 18
        icon.color: Theme.mutedForeground
        text: Tr.quiz.report.askAi
        handoff: header.handoff
    }
    Tool {
        objectName: "quiz-report-data"
        visible: header.report
        text: Tr.dataError.action
        icon.name: "flag"
        onClicked: Reports.reportEntry(
            header.report.dictionaryEntryId, header.report.details, header.report.note
        )
    }
    QuestionTimer {
        id: timer
        visible: header.timed
        anchors.verticalCenter: parent.verticalCenter
        opacity: header.answered ? 0 : 1
        counting: header.counting && !header.answered && !ask.asking
        onExpired: question => header.expired(question)
    }
    Pill {
        objectName: "quiz-streak-chip"
        visible: header.streak > 0 && (!header.timed || header.width >= 400)
        anchors.verticalCenter: parent.verticalCenter
        iconName: "flame"
        text: header.streak
        description: Tr.quiz.report.streak + ", " + Tr.quiz.report.streakDays(header.streak)
        digits: text.length
        stressed: true
    }
}
