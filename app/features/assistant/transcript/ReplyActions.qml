pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Actions for a reply, aligned with its text.
Row {
    id: actions
    required property transcriptRow row
    required property ReplyFeedback feedback
    required property Reply reply
    readonly property bool rateable: row.status === ReplyStatus.Complete
    readonly property bool unknown: rateable && feedback.status === ViewModel.Failed
    readonly property bool helpful: Array.from(feedback.state.helpful).includes(row.message)
    readonly property bool unhelpful: Array.from(feedback.state.unhelpful).includes(row.message)

    /// Stays enabled while its rating is saved, so that it keeps the focus.
    component Rating: SmallAction {
        visible: actions.rateable && !actions.unknown
        enabled: actions.feedback.status === ViewModel.Ready
        opacity: actions.feedback.state.saving === actions.row.message ? 0.5 : 1
        Accessible.checkable: true
        Accessible.checked: on
    }
    function toShare(): string { return reply.toShare(row.whole, !row.engine) }

    leftPadding: 10
    Component.onCompleted: if (rateable) feedback.loadIfStale()
    onRateableChanged: if (rateable) feedback.loadIfStale()
    SmallAction {
        objectName: "assistant-copy-" + actions.row.message
        text: Tr.assistant.copyResponse
        icon.name: "copy"
        onClicked: actions.feedback.copy(actions.toShare())
    }
    SmallAction {
        text: Tr.assistant.shareResponse
        icon.name: "share-2"
        onClicked: actions.feedback.share(actions.toShare())
    }
    SmallAction {
        visible: actions.unknown
        text: Tr.assistant.feedbackLoadRetry
        icon.name: "refresh-cw"
        onClicked: { actions.feedback.refresh(); actions.feedback.loadIfStale() }
    }
    Rating {
        objectName: "assistant-helpful-" + actions.row.message
        on: actions.helpful
        text: Tr.assistant.helpfulResponse
        icon.name: actions.helpful ? "thumbs-up-filled" : "thumbs-up"
        onClicked: actions.feedback.rate(actions.row.message, true)
    }
    Rating {
        objectName: "assistant-unhelpful-" + actions.row.message
        on: actions.unhelpful
        text: Tr.assistant.unhelpfulResponse
        icon.name: actions.unhelpful ? "thumbs-down-filled" : "thumbs-down"
        onClicked: actions.feedback.rate(actions.row.message, false)
    }
    SmallAction {
        id: report
        objectName: "assistant-report-" + actions.row.message
        text: Tr.assistant.reportResponse
        icon.name: "flag"
        onClicked: actions.feedback.report(
            report, actions.row.message, actions.row.engine, actions.row.question, actions.row.whole
        )
    }
}
