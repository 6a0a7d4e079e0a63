import QtQuick
import Quelta.Settings.FeedbackHistory

QueltaPage {
    id: page
    required property FeedbackHistory model
    readonly property bool filtered: model.state.filtered

    title: Tr.feedbackHistory.title
    actions: RefreshAction {
        objectName: "feedback-history-list-refresh"
        onClicked: page.model.refresh()
    }
    tools: FeedbackFilter { visible: !page.model.state.unavailable; model: page.model }
    AsyncList {
        list { objectName: "feedback-history-list"; spacing: 0; footer: FeedbackFooter { } }
        anchors.fill: parent
        of: page.model
        rowHeight: 104
        emptyState: QueltaEmptyState {
            readonly property string reason: page.model.state.unavailable ? "serverUnavailable"
                : page.filtered ? "noMatches"
                : "empty"
            objectName: "feedback-history-" + reason
            anchors.fill: parent
            iconName: page.filtered ? "search" : "message-square"
            title: Tr.feedbackHistory[reason + "Title"]
            message: Tr.feedbackHistory[reason + "Hint"]
        }
        delegate: FeedbackRow { }
    }
}
