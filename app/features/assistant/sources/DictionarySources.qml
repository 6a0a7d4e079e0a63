pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Dictionary entries cited by a reply.
Column {
    id: sources
    property list<dictionaryEvidence> entries
    signal opened(dictionaryEvidence entry)

    spacing: 8
    Label {
        text: Tr.assistant.dictionarySources
        font: Theme.labelLarge
        color: Theme.mutedForeground
    }
    Flow {
        width: parent.width
        spacing: 8
        Repeater {
            model: sources.entries
            SourceChip {
                required property dictionaryEvidence modelData
                required property int index
                objectName: "assistant-dictionary-source-open-" + index
                edge: Theme.mutedForeground
                text: modelData.reading && modelData.reading !== modelData.term
                    ? modelData.term + "（" + modelData.reading + "）"
                    : modelData.term
                onClicked: sources.opened(modelData)
            }
        }
    }
}
