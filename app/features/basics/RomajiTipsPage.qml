pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Basics

/// Help for romaji input, with a field to try it.
QueltaPage {
    id: page
    readonly property var rules: [
        { id: "basic", examples: [["ka", "か"], ["A", "ア"]] },
        { id: "n", examples: [["n", "n"], ["nn", "ん"], ["onnna", "おんな"]] },
        { id: "sokuon", examples: [["kitte", "きって"], ["ltu", "っ"], ["xtu", "っ"]] },
        { id: "youon", examples: [["kya", "きゃ"]] },
        { id: "small", examples: [["la", "ぁ"], ["xa", "ぁ"]] },
        { id: "choon", examples: [["A-", "アー"]] }
    ]

    title: Tr.basics.romajiTips
    ScrollColumn {
        anchors.fill: parent
        focus: true
        bottomPadding: 32
        Paragraph { leading: 1.5; text: Tr.basics.romajiIntro; color: Theme.mutedForeground }
        Gap { height: 12 }
        QueltaField {
            id: field
            objectName: "romaji-try-field"
            width: parent.width
            filled: true
            placeholderText: Tr.basics.romajiTryHint
            inputMethodHints: Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
            RomajiKanaFormatter { field: field }
        }
        Repeater {
            model: page.rules
            Column {
                required property var modelData
                width: parent.width
                topPadding: 24
                spacing: 6
                SectionOverline { text: Tr.basics.romajiRules[parent.modelData.id + "Title"] }
                Paragraph { leading: 1.5; text: Tr.basics.romajiRules[parent.modelData.id] }
                Paragraph {
                    objectName: "romaji-examples-" + parent.modelData.id
                    text: parent.modelData.examples.map(example => example.join(" → ")).join("   ")
                    font: Theme.bodySmall
                    color: Theme.mutedForeground
                }
            }
        }
    }
}
