import QtQuick
import Quelta.Gallery
import Quelta.Reports

GalleryPage {
    component Stage: Rectangle {
        property alias question: sheet.question
        property alias saving: sheet.saving
        property alias choice: sheet.choice
        width: 712
        height: 540
        color: Theme.surface
        clip: true
        ReportSheet { id: sheet; anchors.fill: parent }
    }
    Sample {
        title: "Feedback"
        Stage {
            question: ({
                title: Tr.feedback.title, description: Tr.feedback.description,
                choiceLabel: Tr.feedback.categoryLabel, hint: Tr.feedback.placeholder,
                choices: [
                    Tr.feedback.catWordsWordbooks, Tr.feedback.catQuiz, Tr.feedback.catAssistant,
                    Tr.feedback.catDictionary, Tr.feedback.catTtsWriting, Tr.feedback.catOther
                ],
                initialNote: "", submitLabel: Tr.feedback.send, choiceKey: "", keyPrefix: "",
                maximumLength: 2000, maximumLines: 5, choiceNeeded: false
            })
        }
    }
    Sample {
        title: "Wrong data, on its way"
        Stage {
            choice: 1
            saving: true
            question: ({
                title: Tr.dataError.title, description: Tr.dataError.description,
                choiceLabel: Tr.dataError.detailLabel, hint: Tr.dataError.placeholder,
                choices: [Tr.dataError.detailMeaning, Tr.dataError.detailKanjiReading],
                initialNote: Tr.dataError.quizChoicesNote("会う", "会う, 合う", "友だちに____。"),
                submitLabel: Tr.dataError.submit, choiceKey: "", keyPrefix: "", maximumLength: 1000,
                maximumLines: 4, choiceNeeded: true
            })
        }
    }
    Sample {
        title: "A wordbook"
        Stage {
            height: 420
            question: ({
                title: Tr.report.title, description: Tr.report.description, choiceLabel: "",
                choices: [], hint: Tr.report.placeholder, initialNote: "",
                submitLabel: Tr.report.submit, choiceKey: "", keyPrefix: "", maximumLength: 2000,
                maximumLines: 5, choiceNeeded: false
            })
        }
    }
}
