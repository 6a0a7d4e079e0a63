import QtQuick
import Quelta.Settings.Feedback

/// Search and filter for sent feedback.
Column {
    id: filter
    required property FeedbackHistory model
    readonly property var kinds: [
        "dictionary", "wordbook", "aiResponse", "appFeedback", "wordRequest", "survey"
    ]

    x: Math.round((parent.width - width) / 2)
    width: Math.min(parent.width, Theme.measure) - 40
    spacing: 8
    Item {
        width: parent.width
        height: field.height
        QueltaSearchField {
            id: field
            width: submit.x - 8
            fieldKey: "feedback-history-search-input"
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
            visible: filter.model.state.kind || filter.model.state.query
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
                    {
                        value: "", label: Tr.feedbackHistory.allKinds,
                        key: "feedback-history-kind-select-all"
                    },
                    ...filter.kinds.map(kind => ({
                        value: kind,
                        label: Tr.feedbackHistory[kind],
                        key: "feedback-history-kind-select-" + kind
                    }))]
                onPicked: kind => filter.model.setKind(kind)
            }
        }
    }
}
