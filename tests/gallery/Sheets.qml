import QtQuick
import Quelta.Gallery

GalleryPage {
    id: page
    readonly property var levels: [
        { label: Tr.wordForm.jlptNone }, { label: "N5" }, { label: "N4" }, {
        label: "N3"
    }]

    component Stage: Rectangle {
        width: 712
        height: 480
        color: Theme.surface
        clip: true
        Label { x: 36; y: 20; text: Tr.words.title; font: Theme.headlineLarge }
    }
    Sample {
        title: "Choosing one of a few"
        Stage {
            height: 620
            OptionPickerSheet {
                anchors.fill: parent
                title: Tr.wordForm.jlptLevel
                description: Tr.settings.quiz.infoLabel
                options: page.levels
                selected: 2
            }
        }
        QueltaButton {
            kind: QueltaButton.Outline
            text: "Open it"
            onClicked: picker.open("Kit/OptionPickerSheet", {
                title: Tr.wordForm.jlptLevel,
                options: page.levels,
                selected: 1
            })
        }
        SheetOpener {
            id: picker
            onAnswered: place => Notices.show("Chosen: " + page.levels[place].label)
        }
    }
    Sample {
        title: "Rows, and actions that stay in sight"
        Stage {
            height: 560
            QueltaSheet {
                anchors.fill: parent
                title: Tr.words.addWord
                tall: true
                spacing: 8
                PickerSheetRow { text: Tr.words.addByImage; icon.name: "image-plus"; tint: 0.08 }
                PickerSheetRow { text: Tr.words.enterManually; icon.name: "pencil"; ringed: true }
                PickerSheetRow {
                    text: Tr.words.addByText
                    icon.name: "text-select"
                    enabled: false
                }
                PickerSheetRow {
                    text: "木漏れ日"
                    description: "나뭇잎 사이로 비치는 햇살, sunlight that filters through the leaves of the trees"
                    note: "128"
                }
                PickerSheetRow { text: "JLPT N5"; multiSelect: true; selected: true; note: "128" }
                PickerSheetRow { text: "JLPT N4"; multiSelect: true; busy: true }
                PickerSheetRow {
                    text: "JLPT N3"
                    selected: true
                    description: "Chosen"
                    icon.name: "book-a"
                    note: "12"
                }
                footer: CtaBar {
                    measure: 600
                    primary: QueltaButton { text: Tr.common.save }
                    secondary: QueltaButton { kind: QueltaButton.Outline; text: Tr.common.cancel }
                }
            }
        }
    }
    Sample {
        title: "Popover"
        Stage {
            height: 200
            InfoPopover {
                anchors.fill: parent
                anchor: Qt.point(300, 0)
                text: "Words that come back tomorrow are asked first. 내일 다시 나올 단어부터 물어봐요."
            }
        }
    }
    Sample {
        title: "Pairs of actions"
        ActionPair {
            width: 350
            primary: QueltaButton { text: Tr.common.save }
            secondary: QueltaButton { kind: QueltaButton.Outline; text: Tr.common.cancel }
        }
        ActionPair { width: 350; primary: QueltaButton { text: Tr.common.save } }
        ActionPair {
            width: 350
            stacked: true
            primary: QueltaButton { text: Tr.common.save }
            secondary: QueltaButton { kind: QueltaButton.Outline; text: Tr.common.cancel }
        }
    }
}
