import Quelta.Settings.Quiz

/// Advanced settings for questions.
AdvancedDisclosure {
    id: section
    required property QuizSettings model
    readonly property quizSettingsResponse chosen: model.state.chosen

    title: Tr.settings.quiz.groupAdvanced
    controlKey: "quiz-settings-advanced-toggle"
    TourAnchor.identifier: "quiz-settings.advanced"

    ChoiceRow {
        prefix: "quiz-settings-new-order"
        TourAnchor.identifier: "quiz-settings.order"
        text: Tr.settings.quiz.newCardOrder
        description: Tr.settings.quiz.newCardOrderDesc
        values: [NewCardOrder.Recent, NewCardOrder.Oldest, NewCardOrder.Random]
        function nameOf(order: var): string {
            return order === NewCardOrder.Recent ? Tr.settings.quiz.orderRecent
                : order === NewCardOrder.Oldest ? Tr.settings.quiz.orderOldest
                : Tr.settings.quiz.orderRandom
        }
        current: section.model.state.newCardOrder
        onPicked: order => section.model.setNewCardOrder(order)
    }
    ChoiceRow {
        prefix: "quiz-settings-time-limit"
        TourAnchor.identifier: "quiz-settings.time-limit"
        text: Tr.settings.quiz.timeLimit
        description: Tr.settings.quiz.timeLimitDesc
        values: [0, 10, 15, 20, 30, 60]
        function nameOf(seconds: var): string {
            return seconds > 0
                ? Tr.settings.quiz.timeLimitSeconds(seconds)
                : Tr.settings.quiz.timeLimitOff
        }
        current: section.chosen.timeLimitSeconds
        onPicked: seconds => section.model.setTimeLimit(seconds)
    }
    ChoiceRow {
        prefix: "quiz-settings-leech-threshold"
        TourAnchor.identifier: "quiz-settings.leech"
        text: Tr.settings.quiz.leechThreshold
        description: Tr.settings.quiz.leechThresholdDesc
        last: true
        values: [3, 5, 8, 12, 20]
        current: section.chosen.leechThreshold
        onPicked: times => section.model.setLeechThreshold(times)
    }
}
