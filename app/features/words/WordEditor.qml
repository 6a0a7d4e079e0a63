import QtQuick
import Quelta.Words

/// Form for editing a word, shown instead of it.
FocusScope {
    id: editor
    required property WordDetail model
    signal done()

    AsyncArea { of: editor.model }
    WordForm {
        id: form
        focus: true
        anchors { fill: parent; bottomMargin: actions.height }
        initial: editor.model.draft()
        submitting: editor.model.busy
        onSubmitted: values => editor.model.saveEdit(values, form.initial)
    }
    CtaBar {
        id: actions
        anchors.bottom: parent.bottom
        primary: QueltaButton {
            objectName: "word-form-submit"
            text: Tr.common.update
            enabled: form.canSubmit
            busy: editor.model.busy && !editor.model.deleting
            onClicked: form.submit()
        }
        secondary: QueltaButton {
            objectName: "word-delete-button"
            kind: QueltaButton.Outline
            icon.name: "trash-2"
            text: Tr.common.delete
            enabled: !editor.model.busy || editor.model.deleting
            busy: editor.model.deleting
            onClicked: editor.model.remove()
        }
    }
    Connections {
        target: editor.model
        function onSaved() { editor.done() }
        // a newer version of the word was loaded, for example with changes of another device
        function onChanged() {
            if (!editor.model.busy) form.rebase(editor.model.draft())
        }
    }
    LeaveConfirmation { when: form.dirty; saving: editor.model.busy }
    BackHandler { onTaken: editor.done() }
}
