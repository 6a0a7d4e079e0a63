import QtQuick
import Quelta.Words.Search

/// Dictionary search by typing, speech or handwriting, with its results.
Column {
    id: control
    required property DictionarySearch search

    signal selected(dictionarySelection entry)

    readonly property dictionarySearchState found: search.state
    width: parent ? parent.width : 320
    spacing: 8
    function submit() {
        const letters = romaji.finish()
        search.search(field.text, letters)
    }
    function clear() {
        field.clear()
        search.clear()
        field.forceActiveFocus()
    }
    // replaces what was searched before, but adds to what is being written
    function insert(text: string) {
        if (field.text.trim() === found.query) {
            field.selectAll()
            search.clear()
        }
        field.remove(field.selectionStart, field.selectionEnd)
        field.insert(field.cursorPosition, text)
        field.forceActiveFocus()
    }
    Connections {
        target: control.search
        function onHeard(text: string) { control.insert(text) }
        function onSelected(entry: dictionarySelection) {
            field.clear()
            control.selected(entry)
        }
    }

    Paragraph {
        text: Tr.wordForm.dictionarySearch
        font: Theme.labelLarge
        color: Theme.mutedForeground
        Accessible.ignored: true
    }
    Row {
        width: parent.width
        spacing: 8
        Keys.onDownPressed: if (results.visible) results.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
        QueltaField {
            id: field
            objectName: "word-search-input"
            focus: true
            width: parent.width - button.width - parent.spacing
            maximumLength: 200
            placeholderText: Tr.wordForm.searchPlaceholder
            note: Tr.wordForm.termHint
            text: control.search.firstQuery
            onAccepted: control.submit()
            RomajiKanaFormatter {
                id: romaji
                field: field
                enabled: control.search.convertsRomaji
                keepsUnconverted: true
            }
            SheetOpener { id: sheet; onAnswered: text => control.insert(text) }
            QueltaButton {
                objectName: "word-search-handwriting"
                kind: QueltaButton.GhostCompact
                text: Tr.handwriting.inputTooltip
                icon { name: "pen-line"; color: Theme.mutedForeground }
                enabled: !control.found.searching && !control.found.listening
                busy: sheet.asking
                onClicked: sheet.open("Words/Search/HandwritingInputSheet")
            }
            QueltaButton {
                objectName: "word-search-mic"
                kind: QueltaButton.GhostCompact
                text: control.found.listening ? Tr.stt.listening : Tr.stt.micTooltip
                icon { name: "mic"; color: Theme.mutedForeground }
                enabled: !control.found.searching
                busy: control.found.listening
                onClicked: { field.forceActiveFocus(); control.search.listen() }
            }
        }
        QueltaButton {
            id: button
            objectName: "word-search-button"
            kind: QueltaButton.FilledIcon
            text: Tr.common.search
            icon.name: "search"
            enabled: field.typed.trim()
            busy: control.found.searching && field.text.trim() === control.found.query
            onClicked: control.submit()
        }
    }
    Announcement {
        text: control.found.searching ? ""
            : control.found.missing ? Tr.wordForm.searchNoResults
            : control.found.failed ? Tr.common.loadFailed
            : results.count ? Tr.wordbooks.wordCount(results.count)
            : ""
    }
    DictionaryResultList { id: results; visible: count; search: control.search }
    MissingRow {
        objectName: "word-search-failed"
        visible: control.found.failed
        text: Tr.common.loadFailed
        QueltaButton {
            objectName: "word-search-retry-button"
            kind: QueltaButton.Chip
            text: Tr.common.tryAgain
            onClicked: control.submit()
        }
    }
    MissingRow {
        objectName: "word-search-no-results"
        visible: control.found.missing
        text: Tr.wordForm.searchNoResults
        QueltaButton {
            objectName: "word-search-request-button"
            visible: !control.found.requested
            kind: QueltaButton.Chip
            text: Tr.wordForm.requestWord
            busy: control.search.busy
            onClicked: control.search.requestWord()
        }
        Tag {
            objectName: "word-search-requested"
            visible: control.found.requested
            iconName: "check"
            text: Tr.wordForm.requestWordDone
        }
    }
    QueltaButton {
        objectName: "word-search-more-button"
        visible: (results.visible || control.found.missing) && !control.found.widened
        width: parent.width
        kind: QueltaButton.Chip
        text: Tr.wordForm.searchMore
        busy: control.found.widening
        onClicked: control.search.searchMore()
    }
}
