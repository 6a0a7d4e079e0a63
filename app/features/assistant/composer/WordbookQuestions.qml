pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Suggested questions about a wordbook, at the start of a conversation.
Flow {
    id: questions
    signal chosen(string text)

    anchors { bottom: parent.bottom; bottomMargin: 16; horizontalCenter: parent.horizontalCenter }
    width: Math.min(parent.width, Theme.measure) - 40
    spacing: 8
    Repeater {
        model: [
            Tr.assistant.wordbookSuggestFirst, Tr.assistant.wordbookSuggestSummary,
            Tr.assistant.wordbookSuggestHard
        ]
        SourceChip {
            required property string modelData
            required property int index
            objectName: "assistant-wordbook-suggest-" + index
            text: modelData
            onClicked: questions.chosen(text)
        }
    }
}
