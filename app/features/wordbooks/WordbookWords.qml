pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Wordbooks

/// The words of a wordbook with their actions.
QueltaPage {
    id: page
    required property WordbookDetail model
    readonly property wordbookResponse book: model.state.wordbook
    readonly property bool known: book.id !== ""
    // explains why there are fewer rows
    readonly property string masteredNote: model.masteredCount
        ? " · " + Tr.wordbooks.tabMastered + " " + model.masteredCount
        : ""
    readonly property bool mastered: model.options.scope === WordListScope.Mastered

    title: book.name
    subtitle: known ? Tr.wordbooks.wordCountCaption(model.total) + masteredNote : ""
    actions: [
        AskAiButton {
            objectName: "wordbook-detail-ask-ai"
            TourAnchor.identifier: "wordbook-detail.ask-ai"
            handoff: page.model.handoff
            notReadyText: Tr.wordbooks.askAiNotReady
        },
        WordScopeToggle {
            objectName: "wordbook-detail-scope-toggle"
            scope: page.model.options.scope
            activeCount: page.model.activeCount
            masteredCount: page.model.masteredCount
            onOpened: page.model.count()
            onChosen: scope => page.model.setScope(scope)
        },
        QueltaButton {
            objectName: "wordbook-detail-edit-button"
            TourAnchor.identifier: "wordbook-detail.edit"
            visible: page.model.state.owned
            kind: QueltaButton.Ghost
            icon.name: "pencil"
            text: Tr.common.edit
            onClicked: page.model.edit()
        },
        QueltaButton {
            objectName: "wordbook-detail-unsubscribe-button"
            visible: page.known && !page.model.state.owned
            busy: page.model.busy
            kind: QueltaButton.Ghost
            icon.name: "log-out"
            text: Tr.wordbooks.unsubscribe
            onClicked: page.model.unsubscribe()
        }
    ]
    readonly property string query: model.options.query
    tools: WordListToolbar { model: page.model; keyPrefix: "wordbook-detail" }
    footer: CtaBar {
        visible: page.known
        primary: page.model.state.owned ? add : practise
        secondary: page.model.state.owned ? practise : null
    }
    QueltaButton {
        id: add
        objectName: "wordbook-detail-add-word-button"
        TourAnchor.identifier: "wordbook-detail.add-words"
        visible: page.model.state.owned
        icon.name: "plus"
        text: Tr.wordbooks.addWords
        onClicked: Nav.push(Routes.wordbookAddWords(page.book.id))
    }
    QueltaButton {
        id: practise
        objectName: "wordbook-detail-start-practice-button"
        kind: page.model.state.owned ? QueltaButton.Outline : QueltaButton.Primary
        icon.name: "shuffle"
        text: Tr.wordbooks.startPractice
        onClicked: mode.choose()
        PracticeModePicker { id: mode; wordbookId: page.book.id }
    }

    AsyncList {
        list.objectName: "wordbook-detail-list"
        anchors.fill: parent
        of: page.model
        changesElsewhere: true
        query: page.query
        rowHeight: 58
        emptyState: QueltaEmptyState {
            objectName: "wordbook-detail-empty"
            anchors.fill: parent
            iconName: page.mastered ? "graduation-cap" : "book-open"
            title: page.model.total === 0 ? Tr.wordbooks.emptyDetail
                : page.query ? Tr.words.noWords
                 : page.mastered ? Tr.words.noMasteredYet : Tr.wordbooks.emptyDetailGeneral
        }
        delegate: WordCard {
            required property wordResponse row
            width: ListView.view.contentWidth
            word: row
            showReading: page.model.options.showReading
            showMeaning: page.model.options.showMeaning
            marksMastered: page.query !== ""
            onOpened: Nav.push(Routes.wordDetail(row.id), page.model)
        }
    }
}
