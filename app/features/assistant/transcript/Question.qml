pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// A message of the user with its attachments. It may still be queued.
Column {
    id: question
    required property transcriptRow row
    readonly property bool waiting: row.kind === TranscriptRowKind.Waiting
    readonly property bool goesOn: row.text && !row.whole      // in the next row
    readonly property bool isRest: row.id !== row.message
    property bool stalled: false       // nothing is running after which it would be sent
    readonly property list<sentAttachment> photos: Array.from(row.attachments).filter(isPhoto)
    readonly property list<sentAttachment> files: Array.from(row.attachments).filter(isFile)
    signal copied(string text)
    signal edited()
    signal sent()
    signal withdrawn()

    function isPhoto(sent: sentAttachment): bool { return sent.mimeType.startsWith("image/") }
    function isFile(sent: sentAttachment): bool { return !isPhoto(sent) }

    Rectangle {
        anchors.right: parent.right
        width: question.goesOn || question.isRest ? words.width + 32 : Math.max(
            words.visible ? Math.ceil(words.contentWidth) + 32 : 0,
            photos.visible ? photos.width + 16 : 0, files.visible ? files.width + 32 : 0,
            count.visible ? count.width + 32 : 0
        )
        height: content.height + 20
        radius: 12
        color: Theme.primary
        // joins it with the other rows of a very long text
        Rectangle {
            visible: question.goesOn
            y: parent.height - height + 2
            width: parent.width
            height: 14
            color: parent.color
        }
        Rectangle {
            visible: question.isRest
            width: parent.width
            height: 12
            color: parent.color
        }
        Column {
            id: content
            y: 10
            width: parent.width
            spacing: 8
            Label {
                id: words
                visible: text
                x: 16
                width: Math.min(520, question.width) - 32
                wrapMode: Text.Wrap
                leading: 1.6
                text: question.row.text
                renderType: Theme.renderingOf(text.length)
                font: Theme.bodyLarge
                color: Theme.primaryInk
            }
            Flow {
                id: photos
                visible: !question.waiting && question.photos.length
                anchors { right: parent.right; rightMargin: 8 }
                width: Math.min(question.photos.length, 4) * 100 - 4
                spacing: 4
                Repeater {
                    model: question.waiting ? [] : question.photos
                    SentPhoto { required property sentAttachment modelData; photo: modelData }
                }
            }
            Column {
                id: files
                visible: !question.waiting && question.files.length
                x: 16
                spacing: 4
                Repeater {
                    model: question.waiting ? [] : question.files
                    Row {
                        id: file
                        required property sentAttachment modelData
                        objectName: "assistant-sent-file-" + modelData.id
                        spacing: 8
                        Icon { name: "file-text"; color: Theme.primaryInk }
                        Label {
                            width: Math.min(implicitWidth, 280)
                            elide: Text.ElideRight
                            text: file.modelData.name
                            color: Theme.primaryInk
                        }
                    }
                }
            }
            Row {
                id: count
                visible: question.waiting && question.row.attachments.length
                x: 16
                spacing: 6
                Icon {
                    anchors.verticalCenter: parent.verticalCenter
                    name: "paperclip"
                    size: 14
                    color: Theme.fade(Theme.primaryInk, 0.8)
                }
                Label {
                    text: Tr.assistant.attachmentCount(question.row.attachments.length)
                    font: Theme.bodySmall
                    color: Theme.fade(Theme.primaryInk, 0.8)
                }
            }
        }
    }
    Row {
        visible: !question.waiting && question.row.whole.trim()
        anchors { right: parent.right; rightMargin: 6 }
        SmallAction {
            objectName: "assistant-copy-" + question.row.message
            text: Tr.assistant.copyMessage
            icon.name: "copy"
            onClicked: question.copied(question.row.whole)
        }
        SmallAction {
            objectName: "assistant-edit-" + question.row.message
            text: Tr.assistant.editMessage
            icon.name: "pencil"
            onClicked: question.edited()
        }
    }
    Row {
        visible: question.waiting && (question.row.whole || question.row.attachments.length)
        anchors { right: parent.right; rightMargin: 6 }
        spacing: 6
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: "clock"
            size: 14
            color: Theme.mutedForeground
        }
        Label {
            anchors.verticalCenter: parent.verticalCenter
            text: question.row.held || question.stalled
                ? Tr.assistant.unsent
                : Tr.assistant.queued
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        SmallAction {
            objectName: "assistant-send-" + question.row.message
            visible: question.stalled
            text: Tr.assistant.send
            icon.name: "arrow-up"
            onClicked: question.sent()
        }
        SmallAction {
            objectName: "assistant-withdraw-" + question.row.message
            text: Tr.common.delete
            icon.name: "x"
            onClicked: question.withdrawn()
        }
    }
}
