import QtQuick
import Quelta.Gallery

GalleryPage {
    component Stage: Rectangle {
        width: 350
        height: 300
        color: Theme.surface
        clip: true
    }
    Sample {
        title: "Questions"
        Stage {
            ConfirmDialog {
                anchors.fill: parent
                title: Tr.common.delete
                message: Tr.words.deleteConfirm
                confirmLabel: Tr.common.delete
                destructive: true
            }
        }
        Stage {
            ConfirmDialog {
                anchors.fill: parent
                title: Tr.settings.signOut
                message: Tr.settings.signOut
                confirmLabel: Tr.common.confirm
                iconName: "info"
                calm: true
            }
        }
        Stage {
            PromptDialog {
                anchors.fill: parent
                title: Tr.common.edit
                hint: Tr.common.edit
                initialValue: "木漏れ日"
                confirmLabel: Tr.common.save
                maximumLength: 100
            }
        }
        Stage {
            ConfirmDialog {
                anchors.fill: parent
                title: "A question with a title that takes two lines"
                message: "And so much to say about it that the box is taller than the room it has. ".repeat(6)
                confirmLabel: "Yes, and do it for all of them"
                cancelLabel: "No"
            }
        }
    }
    Sample {
        title: "A wide one"
        Rectangle {
            width: 712; height: 300; color: Theme.surface; clip: true
            QueltaDialog {
                anchors.fill: parent
                title: Tr.common.edit
                measure: 480
                cancelButton.text: Tr.common.cancel
                confirmButton.text: Tr.common.done
                Rectangle { width: parent.width; height: 96; color: Theme.subtleFill }
            }
        }
    }
    Sample {
        title: "Notices"
        QueltaNoticeCard { width: 480; text: Tr.common.loadFailed }
        QueltaNoticeCard {
            width: 480
            text: Tr.common.loadFailed
            variant: Notices.Warning
            dismissible: true
        }
        QueltaNoticeCard {
            width: 480
            text: "A notice with two lines to say what happened, why it happened and what the learner can do about it now."
            variant: Notices.Warning
            dismissible: true
        }
        QueltaButton {
            kind: QueltaButton.Outline
            text: "Raise a notice"
            onClicked: Notices.show(Tr.common.loadFailed, Notices.Warning)
        }
    }
}
