import QtQuick
import Quelta.Scan

/// Reviews the selected words one by one in the word form.
FocusScope {
    id: page
    required property ScanEdit model
    readonly property int index: model.state.index
    property int step: 1                       // direction of the navigation after saving

    onIndexChanged: start()
    Component.onCompleted: start()
    function start() {
        step = 1
        form.initial = model.state.word
        form.contentY = 0
    }
    Announcement {
        text: page.model.state.word.term + ", " + (page.index + 1) + " / " + page.model.state.total
    }
    LeaveConfirmation {
        when: page.index > 0 || page.model.state.skipped > 0 || form.dirty
        saving: page.model.busy
    }

    SessionHeader {
        id: header
        title: page.model.mode === ScanEntryMode.Image ? Tr.scan.title : Tr.scan.textTitle
        back: true
        position: page.index + 1
        total: page.model.state.total
        Label {
            objectName: "scan-edit-skipped"
            visible: page.model.state.skipped
            text: Tr.scan.editSkippedCount(page.model.state.skipped)
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
    }
    WordForm {
        id: form
        anchors { left: parent.left; right: parent.right; top: header.bottom; bottom: bar.top }
        focus: true
        submitting: page.model.busy
        onValuesChanged: if (dirty && canSubmit) page.model.hold(values)
        onSubmitted: word => page.model.save(word, page.step)
    }
    SessionBottomBar {
        id: bar
        anchors.bottom: parent.bottom
        Row {
            id: buttons
            readonly property real share: (parent.width - 16) / 3
            spacing: 8
            QueltaButton {
                objectName: "scan-edit-previous-button"
                subject: `${page.index}`
                repeats: true
                width: buttons.share
                kind: QueltaButton.Outline
                text: Tr.scan.editPrevious
                Accessible.name: text + ", " + page.index + " / " + page.model.state.total
                enabled: page.index > 0 && !page.model.busy
                onClicked: {
                    page.step = -1
                    form.canSubmit ? form.submit() : page.model.advance(-1)
                }
            }
            QueltaButton {
                objectName: "scan-edit-skip-button"
                subject: `${page.index}`
                repeats: true
                width: buttons.share
                kind: QueltaButton.Outline
                text: Tr.scan.editSkip
                enabled: !page.model.busy
                onClicked: page.model.skip()
            }
            QueltaButton {
                objectName: "scan-edit-next-button"
                subject: `${page.index}`
                repeats: true
                width: buttons.share
                text: page.index + 1 === page.model.state.total ? Tr.common.done : Tr.common.next
                enabled: form.canSubmit
                busy: page.model.busy
                onClicked: {
                    page.step = 1
                    form.submit()
                }
            }
        }
    }
}
