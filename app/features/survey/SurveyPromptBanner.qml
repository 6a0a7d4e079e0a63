import QtQuick
import Quelta.Survey

/// Invites the learner to a survey that is due.
Item {
    id: banner
    required property Surveys model
    readonly property var due: model.status === Surveys.Ready ? model.state.due : null
    property int days                  // stays while the card goes

    property real shown: due ? 1 : 0
    Behavior on shown { NumberAnimation { duration: Theme.normal; easing.type: Easing.OutCubic } }
    onDueChanged: if (due) days = due
    onVisibleChanged: if (visible) model.update()
    objectName: due ? "survey-prompt-banner" : ""
    width: parent ? parent.width : implicitWidth
    height: (card.height + 12) * shown
    opacity: shown

    AsyncArea { of: banner.model }
    CardRow {
        id: card
        objectName: "survey-prompt-cta"
        chevron: false
        visible: banner.shown > 0
        enabled: banner.due
        width: parent.width
        text: Tr.survey.bannerTitle(banner.days)
        Accessible.description: Tr.survey.bannerBody
        onClicked: Nav.push(Routes.survey(banner.due))
        Item {
            width: parent.width
            height: Math.max(40, invitation.height)
            Column {
                id: invitation
                width: parent.width - 68
                anchors.verticalCenter: parent.verticalCenter
                spacing: 2
                Paragraph { text: card.text; font: Theme.face(15, 600, 0) }
                Paragraph {
                    leading: 1.4
                    text: Tr.survey.bannerBody
                    font: Theme.bodySmall
                    color: Theme.mutedForeground
                }
            }
            Icon {
                anchors { right: later.left; rightMargin: 8; verticalCenter: parent.verticalCenter }
                name: "chevron-right"
                color: Theme.mutedForeground
            }
            QueltaButton {
                id: later
                anchors {
                    right: parent.right
                    rightMargin: -6
                    verticalCenter: parent.verticalCenter
                }
                objectName: "survey-prompt-dismiss"
                kind: QueltaButton.GhostCompact
                text: Tr.survey.bannerDismiss
                icon.name: "x"
                onClicked: banner.model.dismiss()
            }
        }
    }
}
