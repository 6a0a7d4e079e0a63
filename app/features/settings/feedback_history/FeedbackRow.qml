import QtQuick
import Quelta.Settings.FeedbackHistory

/// Sent feedback with its status.
Item {
    id: entry
    required property feedbackHistoryItem row
    required property int index
    readonly property string kind: FeedbackTexts.ofKind(row.kind)
    readonly property var details: ({
        [FeedbackHistoryKind.Dictionary]: {
            meaning: Tr.dataError.detailMeaning,
            example: Tr.dataError.detailExample,
            kanji_reading: Tr.dataError.detailKanjiReading
        },
        [FeedbackHistoryKind.AiResponse]: {
            incorrect: Tr.assistant.reportIncorrect, reading: Tr.assistant.reportReading,
            irrelevant: Tr.assistant.reportIrrelevant,
            inappropriate: Tr.assistant.reportInappropriate, other: Tr.assistant.reportOther
        },
        [FeedbackHistoryKind.AppFeedback]: {
            words_wordbooks: Tr.feedback.catWordsWordbooks, quiz: Tr.feedback.catQuiz,
            assistant: Tr.feedback.catAssistant,
            dictionary: Tr.feedback.catDictionary, tts_writing: Tr.feedback.catTtsWriting,
            other: Tr.feedback.catOther
        }
    })
    readonly property string detail: {
        if (!row.detail) return ""
        if (row.kind === FeedbackHistoryKind.Survey)
            return Tr.feedbackHistory.surveyMilestone(row.detail)
        return details[row.kind]?.[row.detail]
            ?? (row.kind === FeedbackHistoryKind.Dictionary ? Tr.dataError.detailReading : "")
    }

    objectName: row.id
    width: ListView.view.contentWidth
    height: lines.height + 32
    Divider { visible: entry.index > 0 }
    QueltaBadge {
        id: badge
        anchors { right: parent.right; top: lines.top; topMargin: 2 }
        text: FeedbackTexts.ofStatus(entry.row.status)
    }
    Column {
        id: lines
        y: 16
        width: parent.width
        spacing: 4
        Paragraph {
            width: badge.x - 16
            text: entry.row.subject || entry.kind
            font: Theme.titleSmall
        }
        Paragraph {
            visible: text && text !== entry.row.subject
            text: entry.row.reading
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Paragraph {
            text: [
                entry.row.createdAt.local.toLocaleDateString(
                    Qt.locale(Tr.korean ? "ko" : "en"), Locale.ShortFormat
                ),
                entry.row.subject ? entry.kind : "", entry.detail
            ]
                .filter(part => part).join(" · ")
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Paragraph { visible: text; topPadding: 4; leading: 1.5; text: entry.row.note }
    }
}
