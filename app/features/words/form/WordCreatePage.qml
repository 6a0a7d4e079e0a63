import QtQuick
import Quelta.Words.Form

QueltaPage {
    id: page
    required property WordCreate model
    property bool stay: false          // keeps the page open for another word
    property var wordbookIds: model.suggestedWordbookIds

    function add(stay: bool) {
        page.stay = stay
        form.submit()
    }
    function restart() {
        wordbookIds = model.suggestedWordbookIds
        search.clear()
        form.restart()
    }
    title: Tr.words.addWord
    LeaveConfirmation {
        when: form.dirty || String(page.wordbookIds) !== String(page.model.suggestedWordbookIds)
        saving: page.model.busy
    }
    Connections { target: page.model; function onReadyForNext() { page.restart() } }

    WordForm {
        id: form
        anchors.fill: parent
        allowNoJlpt: true
        submitting: page.model.busy
        onSubmitted: word => page.model.submit(word, page.wordbookIds, page.stay)
        head: DictionarySearchField {
            id: search
            TourAnchor.identifier: "word-form.dictionary"
            search: page.model.search
            onSelected: entry => form.take(entry)
        }
        filing: WordFormLine {
            TourAnchor.identifier: "word-form.wordbooks"
            name: Tr.wordForm.selectWordbooks
            WordbookPickerField {
                offer: page.model.wordbooks
                selectedWordbookIds: page.wordbookIds
                onEdited: ids => page.wordbookIds = ids
            }
        }
    }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "word-form-submit"
            TourAnchor.identifier: "word-form.submit"
            text: Tr.words.addWord
            enabled: form.canSubmit
            busy: page.model.busy && !page.stay
            onClicked: page.add(false)
        }
        secondary: QueltaButton {
            objectName: "word-create-add-continue"
            TourAnchor.identifier: "word-form.submit-continue"
            kind: QueltaButton.Outline
            text: Tr.words.addWordContinuous
            enabled: form.canSubmit
            busy: page.model.busy && page.stay
            onClicked: page.add(true)
        }
    }
}
