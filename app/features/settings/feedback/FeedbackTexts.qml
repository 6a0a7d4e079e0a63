pragma Singleton
import QtQuick
import Quelta.Settings.Feedback

/// Texts of the kinds and statuses of sent feedback.
QtObject {
    function ofKind(kind: int): string {
        const t = Tr.feedbackHistory
        switch (kind) {
        case SentFeedbackKind.Dictionary: return t.dictionary
        case SentFeedbackKind.Wordbook: return t.wordbook
        case SentFeedbackKind.AiResponse: return t.aiResponse
        case SentFeedbackKind.AppFeedback: return t.appFeedback
        case SentFeedbackKind.WordRequest: return t.wordRequest
        case SentFeedbackKind.Survey: return t.survey
        case SentFeedbackKind.All: return t.allKinds
        default: return t.other
        }
    }
    function ofStatus(status: int): string {
        const t = Tr.feedbackHistory
        switch (status) {
        case SentFeedbackStatus.Pending: return t.pending
        case SentFeedbackStatus.Complete: return t.complete
        case SentFeedbackStatus.Rejected: return t.rejected
        default: return t.unavailable
        }
    }
}
