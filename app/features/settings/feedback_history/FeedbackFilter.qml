import QtQuick
import Quelta.Settings.FeedbackHistory

/// Search and filter for sent feedback.
Column {
    id: filter
    required property FeedbackHistory model
    function optionOf(kind: int, name: string): var {
        return {
            value: kind, label: FeedbackTexts.ofKind(kind),
            key: "feedback-history-kind-select-" + name
        }
    }

    width: parent.width
    spacing: 8
    Item {
        width: parent.width
        height: field.height
        QueltaSearchField {
            id: field
            width: submit.x - 8
            fieldKey: "feedback-history-search-input"
            hasButton: false
            hint: Tr.feedbackHistory.searchHint
            errorText: filter.model.state.searchTooLong ? Tr.feedbackHistory.searchTooLong : ""
            onSubmitted: text => filter.model.search(text)
            onCleared: filter.model.search("")
        }
        QueltaButton {
            id: submit
            objectName: "feedback-history-search-submit"
            anchors.right: parent.right
            text: Tr.common.search
            onClicked: filter.model.search(field.text)
        }
    }
    Row {
        anchors.right: parent.right
        spacing: 8
        QueltaButton {
            objectName: "feedback-history-filters-reset"
            visible: filter.model.state.filtered
            kind: QueltaButton.Outline
            text: Tr.feedbackHistory.resetFilters
            onClicked: {
                field.text = ""
                filter.model.resetFilters()
            }
        }
        QueltaButton {
            objectName: "feedback-history-kind-open"
            kind: QueltaButton.Outline
            icon.name: "sliders-horizontal"
            text: picker.label
            onClicked: picker.choose()
            OptionPicker {
                id: picker
                title: Tr.feedbackHistory.filterByKind
                current: filter.model.state.kind
                options: [
                    filter.optionOf(FeedbackHistoryKind.All, "all"),
                    filter.optionOf(FeedbackHistoryKind.Dictionary, "dictionary"),
                    filter.optionOf(FeedbackHistoryKind.Wordbook, "wordbook"),
                    filter.optionOf(FeedbackHistoryKind.AiResponse, "aiResponse"),
                    filter.optionOf(FeedbackHistoryKind.AppFeedback, "appFeedback"),
                    filter.optionOf(FeedbackHistoryKind.WordRequest, "wordRequest"),
                    filter.optionOf(FeedbackHistoryKind.Survey, "survey")
                ]
                onPicked: kind => filter.model.setKind(kind)
            }
        }
    }
}
