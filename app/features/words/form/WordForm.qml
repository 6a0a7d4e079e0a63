import QtQuick
import Quelta.Words.Form

/// The one form in which a word is written. Its owner has the buttons: they call `submit`, and
/// `submitted` hands over what was written.
ScrollColumn {
    id: form
    property alias initial: draft.initial      // a word to begin with
    property alias dirty: draft.dirty          // something would be lost
    property bool submitting: false            // the owner keeps the word just now
    property bool allowNoJlpt: false
    property alias head: head.data             // finds the word, where it isn't there yet
    property alias filing: filing.data         // where a new word goes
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

    /// Begins with another word.
    function restart() {
        draft.start()
        contentY = 0
    }
    /// Takes over an entry of the dictionary, and leads on to what may be changed of it.
    function take(entry: var) {
        draft.take(entry)
        reading.field.forceActiveFocus()
    }

    WordDraft { id: draft; onSubmitted: word => form.submitted(word) }

    component TextLine: WordFormLine {
        id: line
        property alias fieldKey: field.objectName
        property alias text: field.text
        property alias typed: field.typed
        property alias field: field
        property int tooLong: 0                // how long the text may be, when it is longer
        QueltaField {
            id: field
            width: parent.width
            Accessible.name: line.name
            Accessible.description: message.text
        }
        FieldMessage {
            id: message
            width: parent.width
            text: line.tooLong ? Tr.wordForm.tooLong(line.tooLong) : ""
            isError: true
        }
    }

    spacing: 12
    topPadding: 8
    bottomPadding: 32
    Column { id: head; width: parent.width }
    WordFormLine {
        name: Tr.wordForm.term
        nameAt: 33                             // on the term's base line
        Item {
            width: parent.width
            height: 60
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
            // the line that also stands for a missing word in a sentence
            Rectangle {
                visible: !term.text
                y: 45
                width: 84
                height: 2
                color: Theme.outlineVariant
            }
        }
    }
    TextLine {
        id: reading
        fieldKey: "word-form-reading-input"
        name: Tr.wordForm.reading
        text: draft.values.reading
        tooLong: draft.errors.reading
        onTextChanged: draft.values.reading = text
        RomajiKanaFormatter { id: romaji; field: reading.field; hiraganaOnly: true }
    }
    TextLine {
        id: meaning
        fieldKey: "word-form-meaning-input"
        name: Tr.wordForm.meaning
        text: draft.values.meaning
        tooLong: draft.errors.meaning
        onTextChanged: draft.values.meaning = text
    }
    Item {
        width: parent.width
        height: 25
        Rectangle { y: 12; width: parent.width; height: 1; color: Theme.subtleFill }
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
            fieldKey: "word-form-tags-input"
            hint: Tr.wordForm.tagsPlaceholder
            tags: draft.values.tags
            onEdited: tags => draft.values.tags = tags
        }
    }
    Column { id: filing; width: parent.width }
    TextLine {
        fieldKey: "word-form-notes-input"
        name: Tr.wordForm.notes
        text: draft.values.notes
        tooLong: draft.errors.notes
        onTextChanged: draft.values.notes = text
    }
}
