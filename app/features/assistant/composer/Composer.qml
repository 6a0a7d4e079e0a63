pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Message input. Enter inserts a line break, Ctrl+Enter sends.
FieldScope {
    id: composer
    property string provider           // name of the provider
    property bool streaming: false
    property bool web: false
    property string tourAnchorId       // for the input box
    property alias text: field.text
    property alias draft: draft
    readonly property bool blank: !field.text.trim() && !draft.count && !draft.reading
    property bool awaitsFiles: false   // it is sent once they are read
    signal sent()
    signal stopped()

    Keys.onPressed: event => {
        const enter = event.key === Qt.Key_Return || event.key === Qt.Key_Enter
        event.accepted = enter && (event.modifiers & Qt.ControlModifier)
        if (event.accepted) composer.send()
    }

    implicitHeight: 13 + box.height + 16
    property string suggestion         // the text, unless the user has changed it
    // no property, which would be updated only after `textChanged`
    function hasDraft(): bool {
        return draft.count || (field.text.trim() && field.text !== suggestion)
    }
    /// Unlike `forceActiveFocus`, which would return to the button that was used last.
    function focusField() { field.forceActiveFocus() }
    function write(text: string) {
        field.text = text
        field.cursorPosition = text.length
        focusField()
    }
    function paste() {
        field.paste()
        focusField()
    }
    function type(text: string) {
        field.insert(text)
        focusField()
    }
    function suggest(text: string, files) {
        draft.clear()
        suggestion = text
        write(text)
        if (files.length) draft.add(files)
    }
    function send() {
        awaitsFiles = draft.reading
        if (!blank && !awaitsFiles) sent()
    }

    AttachmentDraft {
        id: draft
        onChanged: if (composer.awaitsFiles) composer.send()
        onRefused: (rejection, unknownFormat) => {
            composer.awaitsFiles = false
            Notices.show(attach.reasonOf(rejection, unknownFormat), Notices.Warning)
        }
        onFailed: {
            composer.awaitsFiles = false
            Notices.show(Tr.assistant.attachFailed, Notices.Warning)
        }
    }
    Divider { }
    FieldFrame {
        id: box
        objectName: "assistant-composer-box"
        TourAnchor.identifier: composer.tourAnchorId
        anchors.horizontalCenter: parent.horizontalCenter
        y: 13
        width: Math.min(parent.width, Theme.measure) - 40
        height: column.height + 8
        radius: 12
        listening: field.listening
        TapHandler {
            // doesn't take the click from the text field
            gesturePolicy: TapHandler.ReleaseWithinBounds
            onTapped: field.forceActiveFocus()
        }
        Column {
            id: column
            width: parent.width
            Flow {
                x: 12
                width: parent.width - 24
                visible: draft.count
                topPadding: 12
                spacing: 8
                Repeater {
                    model: draft.all
                    DraftChip { onRemoved: draft.remove(index) }
                }
            }
            QueltaTextArea {
                id: field
                objectName: "assistant-composer-input"
                focus: true
                framed: false
                leading: 1.6
                minimumLines: 1
                maximumLines: Theme.isLow(Window.height) ? 2 : 6
                room: 102000               // longer texts would block the UI during layout
                reserve: 2000              // the question below a pasted text
                function takes(): bool { return draft.paste() }
                readonly property bool full: text.length >= room - reserve
                hint: Tr.assistant.composerHintOpenAi(composer.provider)
            }
            Item {
                width: parent.width
                height: 36
                Row {
                    x: 8
                    spacing: 4
                    AttachButton { id: attach; draft: draft }
                    QueltaButton {
                        objectName: "assistant-websearch-toggle"
                        // a click doesn't take the focus from the text field
                        focusPolicy: Qt.TabFocus
                        kind: composer.web ? QueltaButton.FilledIcon : QueltaButton.GhostCompact
                        size: 36
                        text: Tr.assistant.webSearch
                        tip: (composer.web ? text : Tr.assistant.webSearchAutomatic)
                            + "\n"
                            + Tr.assistant.webSearchNotice(composer.provider)
                        Accessible.description: tip
                        icon.name: "globe"
                        icon.width: 18
                        icon.color: composer.web ? Theme.primaryInk : Theme.mutedForeground
                        Accessible.checkable: true
                        Accessible.checked: composer.web
                        onClicked: composer.web = !composer.web
                    }
                }
                // what is missing at the end, or a hint for users who pressed Enter
                Label {
                    id: note
                    objectName: "assistant-composer-note"
                    anchors {
                        verticalCenter: parent.verticalCenter
                        right: stop.left
                        rightMargin: 12
                    }
                    visible: field.full || (field.text.trim() && field.text.endsWith("\n"))
                    width: Math.min(implicitWidth, stop.x - 100)
                    elide: Text.ElideRight
                    text: field.full
                        ? Tr.assistant.cutOff(field.room - field.reserve)
                        : Tr.assistant.sendKeys
                    font: Theme.bodySmall
                    color: field.full ? Theme.error : Theme.mutedForeground
                    Announcement { text: note.text }
                }
                // "Stop" keeps its position when "Send" appears next to it, so that neither moves
                // under the pointer
                QueltaButton {
                    id: stop
                    objectName: "assistant-composer-cancel"
                    anchors { right: send.left; rightMargin: 8 }
                    visible: composer.streaming
                    focusPolicy: Qt.TabFocus
                    kind: QueltaButton.FilledIcon
                    size: 36
                    text: Tr.assistant.stop
                    onClicked: composer.stopped()
                    background: Rectangle {
                        radius: 8
                        color: Theme.error
                        StateTint { control: stop; radius: 8 }
                        FocusRing { visible: stop.ringed }
                    }
                    contentItem: Item {
                        Rectangle {
                            anchors.centerIn: parent
                            width: 12
                            height: 12
                            radius: 2
                            color: Theme.errorInk
                        }
                    }
                }
                // a second press is meant for "send" too, which has gone by then
                PointerBlocker { anchors.fill: send; endsTyping: false }
                QueltaButton {
                    id: send
                    objectName: "assistant-composer-send"
                    anchors { right: parent.right; rightMargin: 8 }
                    visible: !composer.streaming || !composer.blank
                    focusPolicy: Qt.TabFocus
                    kind: QueltaButton.FilledIcon
                    size: 36
                    text: Tr.assistant.send
                    tip: text + "\n" + Tr.assistant.sendKeys
                    busy: composer.awaitsFiles
                    icon.name: "arrow-up"
                    onClicked: composer.send()
                }
            }
        }
    }
}
