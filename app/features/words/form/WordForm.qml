import QtQuick
import Quelta.Words.Form

/// The word form. The owner provides the buttons: they call `submit`, as Enter does, and
/// `submitted` returns the values.
ScrollColumn {
    id: form
    property alias initial: draft.initial      // initial values; new ones discard all changes
    readonly property wordFormValues values: draft.values
    readonly property bool dirty: draft.dirty || tagInput.pending    // has unsaved changes
    // The word is being saved. What was typed now would get lost.
    property bool submitting: false
    property bool allowNoJlpt: false
    property alias head: head.data             // above the form, such as a dictionary search
    property alias filing: filing.data         // below the form, such as wordbooks for a new word
    readonly property bool canSubmit: !submitting
        && draft.values.dictionaryEntryId
        && draft.values.term.trim()
        && reading.typed.trim()
        && meaning.typed.trim()
    signal submitted(var word)
    function submit() {
        if (!canSubmit) return
        romaji.finish()
        draft.submit()
    }

    /// Resets the form for another word.
    function restart() {
        draft.start()
        contentY = 0
    }
    /// Takes over a newer version of the same word. Unsaved changes stay.
    function rebase(word: wordFormValues) { draft.rebase(word) }
    /// Fills in a dictionary entry, and moves the focus to the first editable field.
    function take(entry: dictionarySelection) {
        draft.take(entry)
        reading.field.forceActiveFocus()
    }

    WordDraft { id: draft; onSubmitted: word => form.submitted(word) }
    Connections { target: Tr; function onChanged() { draft.translate(Tr.korean) } }

    component LengthMessage: FieldMessage {
        required property Item field
        property int tooLong: 0                // maximum length, if the text exceeds it
        onTooLongChanged: if (tooLong) field.forceActiveFocus()
        width: parent.width
        text: tooLong ? Tr.wordForm.tooLong(tooLong) : ""
        isError: true
    }
    component TextLine: WordFormLine {
        id: line
        property alias fieldKey: field.objectName
        property alias text: field.text
        property alias typed: field.typed
        property alias field: field
        property alias tooLong: message.tooLong
        signal accepted()
        QueltaField {
            id: field
            width: parent.width
            name: line.name
            note: message.text
            onAccepted: line.accepted()
        }
        LengthMessage { id: message; field: field }
    }

    enabled: !submitting
    spacing: 12
    topPadding: 8
    bottomPadding: 32
    Column { id: head; width: parent.width }
    WordFormLine {
        name: Tr.wordForm.term
        nameAt: Theme.forText(33)    // on the baseline of the term
        Item {
            width: parent.width
            height: Theme.forText(60)
            Label {
                id: term
                objectName: "word-form-term-input"
                anchors.fill: parent
                verticalAlignment: Text.AlignVCenter
                fontSizeMode: Text.HorizontalFit
                minimumPixelSize: 24
                elide: Text.ElideRight
                text: draft.values.term
                font: Theme.face(42, 500, 0)
            }
            // the same line marks the gap in cloze sentences
            Rectangle {
                visible: !term.text
                y: Theme.forText(45)
                width: Theme.forText(84)
                height: 2
                color: Theme.outlineVariant
            }
        }
        FieldMessage { width: parent.width; text: term.text ? "" : Tr.wordForm.termHint }
    }
    TextLine {
        id: reading
        fieldKey: "word-form-reading-input"
        name: Tr.wordForm.reading
        text: draft.values.reading
        tooLong: draft.errors.reading
        onTextChanged: draft.values.reading = text
        onAccepted: form.submit()
        RomajiKanaFormatter { id: romaji; field: reading.field; hiraganaOnly: true }
    }
    TextLine {
        id: meaning
        fieldKey: "word-form-meaning-input"
        name: Tr.wordForm.meaning
        text: draft.values.meaning
        tooLong: draft.errors.meaning
        onTextChanged: draft.values.meaning = text
        onAccepted: form.submit()
    }
    Item {
        width: parent.width
        height: 25
        Divider { y: 12; color: Theme.subtleFill }
    }
    WordFormLine {
        name: Tr.wordForm.jlptLevel
        JlptLevelField {
            allowNone: form.allowNoJlpt
            level: draft.values.jlptLevel
            onPicked: level => draft.setLevel(level)
        }
    }
    WordFormLine {
        TourAnchor.identifier: "word-form.tags"
        name: Tr.wordDetail.tags
        TagInput {
            id: tagInput
            fieldKey: "word-form-tags-input"
            name: Tr.wordDetail.tags
            hint: Tr.wordForm.tagsPlaceholder
            tags: draft.values.tags
            onEdited: tags => draft.values.tags = tags
        }
    }
    Column { id: filing; width: parent.width }
    WordFormLine {
        name: Tr.wordForm.notes
        QueltaTextArea {
            id: notes
            objectName: "word-form-notes-input"
            name: Tr.wordForm.notes
            note: notesMessage.text
            minimumLines: 1
            text: draft.values.notes
            onTextChanged: draft.values.notes = text
            submits: true
            onAccepted: form.submit()
        }
        LengthMessage { id: notesMessage; field: notes; tooLong: draft.errors.notes }
    }
}
