import QtQuick
import Quelta.Quiz

/// How far the day has come, and what can be asked or reported about the card on screen.
SessionHeader {
    id: header
    property int streak                 // days; 0 shows nothing
    // the question had a time limit: the icons keep their place when it is answered
    property bool timed: false
    property bool counting: false
    property bool answered: true        // the clock has nothing more to say
    property alias seconds: timer.seconds
    property alias question: timer.question
    property var handoff: null          // what the assistant would be asked
    property var report: null           // what can be reported: details, dictionaryEntryId, note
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
        digits: text.length
        stressed: true
    }
}
