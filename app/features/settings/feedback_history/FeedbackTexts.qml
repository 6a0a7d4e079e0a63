pragma Singleton
import QtQuick
import Quelta.Settings.FeedbackHistory

/// Texts of the kinds and statuses of sent feedback.
QtObject {
    function ofKind(kind: int): string {
        const t = Tr.feedbackHistory
        switch (kind) {
        case FeedbackHistoryKind.Dictionary: return t.dictionary
        case FeedbackHistoryKind.Wordbook: return t.wordbook
        case FeedbackHistoryKind.AiResponse: return t.aiResponse
        case FeedbackHistoryKind.AppFeedback: return t.appFeedback
        case FeedbackHistoryKind.WordRequest: return t.wordRequest
        case FeedbackHistoryKind.Survey: return t.survey
        case FeedbackHistoryKind.All: return t.allKinds
        default: return t.other
        }
    }
    function ofStatus(status: int): string {
        const t = Tr.feedbackHistory
        switch (status) {
        case FeedbackHistoryStatus.Pending: return t.pending
        case FeedbackHistoryStatus.Complete: return t.complete
        case FeedbackHistoryStatus.Rejected: return t.rejected
        default: return t.unavailable
        }
    }
}
