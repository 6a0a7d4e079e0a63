import QtQuick
import Quelta.Settings.Quiz

/// Percentages of the question types. Word cards get the rest.
SettingsSection {
    id: section
    required property QuizSettings model
    readonly property quizSettingsResponse chosen: model.state.chosen

    title: Tr.settings.quiz.groupCardMix
    infoText: Tr.settings.quiz.groupCardMixInfo
    infoKey: "quiz-settings-info-" + title
    bottomPadding: 32

    CardMixRow {
        objectName: "quiz-settings-card-mix-word"
        text: Tr.settings.quiz.cardMixWord
        leads: false
        share: section.model.state.wordShare
        cards: section.model.state.cards[0]
    }
    CardMixRow {
        prefix: "quiz-settings-card-mix-example"
        text: Tr.settings.quiz.cardMixExample
        share: section.chosen.exampleQuizRatio
        cards: section.model.state.cards[1]
        most: 100 - section.chosen.writingQuizRatio
        onPicked: share => section.model.setExampleShare(share)
    }
    WritingMixRow {
        TourAnchor.identifier: "quiz-settings.writing"
        share: section.chosen.writingQuizRatio
        usable: !section.model.state.isHeard
        cards: section.model.state.cards[2]
        most: 100 - section.chosen.exampleQuizRatio
        onPicked: share => section.model.setWritingShare(share)
    }
}
