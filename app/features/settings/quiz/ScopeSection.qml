import QtQuick
import Quelta.Settings.Quiz

/// Selection of the words.
SettingsSection {
    id: section
    required property QuizSettings model

    title: Tr.settings.quiz.groupScope
    infoText: Tr.settings.quiz.groupScopeInfo
    infoKey: "quiz-settings-info-" + title
    TourAnchor.identifier: "quiz-settings.scope"

    WordbookPickerField {
        objectName: "quiz-settings-word-pool"
        TourAnchor.identifier: "quiz-settings.pool"
        text: section.title
        offer: section.model.wordbooks
        selectedWordbookIds: section.model.state.chosen.wordbookIds
        unavailableIds: section.model.state.unavailable
        placeholder: Tr.settings.quiz.wordPoolAll
        allLabel: Tr.settings.quiz.wordPoolAll
        onEdited: ids => section.model.setWordbooks(ids)
    }
    Row {
        visible: section.model.state.unavailable.length
        width: parent.width
        topPadding: 8
        spacing: 6
        Icon {
            anchors.verticalCenter: notice.verticalCenter
            name: "triangle-alert"
            size: 16
            color: Theme.warning
        }
        Paragraph {
            id: notice
            objectName: "quiz-settings-unavailable-notice"
            width: parent.width - 22
            text: Tr.settings.quiz.unavailableNotice(
                section.model.state.unavailable.length
            )
            font: Theme.bodySmall
        }
    }
    Gap { height: 4 }
    ChoiceRow {
        prefix: "quiz-settings-jlpt"
        text: Tr.settings.quiz.jlptFilter
        description: Tr.settings.quiz.jlptFilterDesc
        last: true
        values: [0, 5, 4, 3, 2, 1]
        function nameOf(level: var): string {
            return level > 0 ? "N" + level : Tr.settings.quiz.allLevels
        }
        current: section.model.state.chosen.jlptFilter ?? 0
        onPicked: level => section.model.setJlptLevel(level)
    }
}
