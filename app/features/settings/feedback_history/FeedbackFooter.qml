import QtQuick
import Quelta.Settings.FeedbackHistory

/// Loads older feedback.
Item {
    id: footer
    readonly property FeedbackHistory model: (ListView.view as ListBase).source as FeedbackHistory
    readonly property int pageLoad: model.state.pageLoad

    visible: pageLoad !== ReportPageLoad.None
    width: ListView.view.contentWidth
    height: visible ? ways.height + 24 : 0
    Column {
        id: ways
        anchors { right: parent.right; bottom: parent.bottom }
        spacing: 8
        Label {
            visible: footer.pageLoad === ReportPageLoad.Failed
            anchors.right: parent.right
            text: Tr.feedbackHistory.moreFailed
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        QueltaButton {
            objectName: "feedback-history-list-load-more"
            anchors.right: parent.right
            kind: QueltaButton.Outline
            enabled: footer.pageLoad !== ReportPageLoad.Loading
            text: footer.pageLoad === ReportPageLoad.Failed ? Tr.common.tryAgain
                : enabled ? Tr.feedbackHistory.loadMore
                : Tr.feedbackHistory.loadingMore
            onClicked: footer.model.loadMore()
        }
    }
}
