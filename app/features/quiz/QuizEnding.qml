pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Quiz

/// Shown instead of a card at the end, or if there are none.
FocusScope {
    id: ending
    required property QuizSession model
    readonly property int body: model.state.body
    readonly property quizDay day: model.state.day
    Component.onCompleted: focus = true        // takes it from the last card
    Keys.forwardTo: Window.activeFocusItem === ending ? [report] : []
    Accessible.role: Accessible.LayeredPane    // read by its name alone
    Accessible.name: results.due ? Tr.quiz.complete : Tr.quiz.title

    component Nothing: QueltaEmptyState {
        anchors.fill: parent
        anchors.bottomMargin: 48
        large: true
    }
    component SettingsButton: QueltaButton {
        icon.name: "settings"
        text: Tr.quiz.empty.openSettings
        onClicked: Nav.push("/settings/quiz")
    }

    QueltaLoading {
        visible: ending.body === QuizBody.Committing
        anchors.fill: parent
        label: Tr.quiz.committing
        labelKey: "quiz-committing"
    }
    Nothing {
        visible: ending.body === QuizBody.WithoutWords
        iconName: "book-open"
        title: Tr.words.noWordsYet
        message: Tr.words.noWordsYetHint
        QuizAddButton { objectName: "quiz-empty-add-words" }
    }
    Nothing {
        id: caughtUp
        // other words may be due
        readonly property bool scoped: ending.day.scoped && !ending.day.doneToday
        visible: ending.body === QuizBody.CaughtUp
        iconName: scoped ? "library-big" : "check"
        title: Tr.quiz.empty.title
        message: scoped ? Tr.quiz.empty.scopeBody : Tr.quiz.empty.subtitle
        SettingsButton { objectName: "quiz-empty-change-scope"; visible: caughtUp.scoped }
    }
    Nothing {
        visible: ending.body === QuizBody.Unreadable
        iconName: "library-big"
        title: Tr.quiz.empty.unavailableTitle
        message: Tr.quiz.empty.unavailableBody(ending.day.unreadableWordbookCount)
        SettingsButton { objectName: "quiz-empty-open-settings" }
    }
    QuizSessionReport {
        id: report
        visible: ending.body === QuizBody.Report
            || ending.body === QuizBody.GoalReached && ending.day.todayStats
        width: parent.width
        height: results.y
        stats: ending.model.state.report
        streak: ending.model.streak
        nextDay: ending.model.state.nextDay
        failedSaves: ending.model.state.failedSaves
        reloadRequired: ending.model.state.reviewReloadRequired
        shortDay: ending.model.state.wantsWords
            ? { done: ending.model.state.dayTotal, target: ending.day.dayTarget }
            : null
        wordbookIds: ending.model.state.settings.wordbookIds
        onRetried: ending.model.retryFailedSaves()
        Column {
            visible: ending.day.unreadableWordbookCount
            width: parent.width
            topPadding: 28
            spacing: 16
            Paragraph {
                horizontalAlignment: Text.AlignHCenter
                text: Tr.quiz.empty.unavailableBody(ending.day.unreadableWordbookCount)
                color: Theme.mutedForeground
                leading: 1.5
            }
            SettingsButton {
                objectName: "quiz-report-open-settings"
                anchors.horizontalCenter: parent.horizontalCenter
            }
        }
    }
    EndBar {
        id: results
        due: ending.model.state.bar === QuizBar.Results
        watched: ending.visible
        anchors.bottom: parent.bottom
        measure: Theme.forText(480)
        primary: QuizListenButton { primary: true; replay: ending.model.state.listenReplay }
        secondary: QueltaButton {
            objectName: "quiz-result-history"
            kind: QueltaButton.Outline
            icon.name: "history"
            text: Tr.quiz.goToHistory
            onClicked: Nav.push(Routes.quizHistoryDayFor(ending.day.studyDate))
        }
    }
}
