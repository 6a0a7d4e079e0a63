pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Practice
import Quelta.Survey
import Quelta.Words

QueltaPage {
    id: page
    required property WordsList model
    readonly property string query: model.options.query
    onVisibleChanged: if (visible) model.pageShown()

    title: Tr.words.title
    back: false
    actions: [
        WordScopeToggle {
            TourAnchor.identifier: "words.scope-toggle"
            scope: page.model.options.scope
            activeCount: page.model.state.activeCount
            masteredCount: page.model.state.masteredCount
            onOpened: page.model.count()
            onChosen: scope => { tools.searchText = ""; page.model.setScope(scope) }
        },
        RefreshAction { objectName: "words-refresh-button"; onClicked: page.model.refresh() }
    ]
    tools: [
        SurveyPromptBanner {
            model: page.model.surveys
            visible: !Theme.isLow(page.height)  // the words need the place
        },
        WordListToolbar {
            id: tools
            model: page.model
            keyPrefix: "words"
            revealAnchorId: "words.reveal"
            sortAnchorId: "words.sort"
        }
    ]
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "words-add-button"
            TourAnchor.identifier: "words.add"
            icon.name: "plus"
            text: Tr.words.addWord
            onClicked: page.model.add()
        }
        secondary: QueltaButton {
            objectName: "words-random-practice-button"
            TourAnchor.identifier: "words.practice"
            kind: QueltaButton.Outline
            icon.name: "shuffle"
            text: Tr.words.randomPractice
            onClicked: practice.choose()
        }
    }

    PracticeModePicker { id: practice }
    AsyncList {
        list.objectName: "words-list"
        anchors.fill: parent
        of: page.model
        query: page.query
        rowHeight: 58
        emptyState: QueltaEmptyState {
            readonly property bool mastered: page.model.options.scope === WordListScope.Mastered
            readonly property bool allMastered: !page.query && !mastered
                && page.model.state.masteredCount > 0
            objectName: "words-empty"
            anchors.fill: parent
            iconName: mastered ? "graduation-cap" : "book-open"
            title: page.query ? Tr.words.noWords
                : mastered ? Tr.words.noMasteredYet
                : allMastered ? Tr.wordbooks.emptyDetailGeneral
                : Tr.words.noWordsYet
            message: page.query || mastered || allMastered ? "" : Tr.words.noWordsYetHint
            onVisibleChanged: if (visible) page.model.count()
        }
        delegate: SwipeRow {
            id: line
            required property wordResponse row
            required property int index
            readonly property wordResponse word: row
            width: ListView.view.contentWidth
            iconName: word.mastered ? "book-open" : "graduation-cap"
            text: word.mastered ? Tr.wordDetail.unmarkMastered : Tr.wordDetail.markMastered
            onPulled: page.model.setMastered(word.id, !word.mastered)
            WordCard {
                width: line.width
                word: line.word
                showReading: page.model.options.showReading
                showMeaning: page.model.options.showMeaning
                marksMastered: page.query !== ""
                tourAnchorId: line.index ? "" : "words.card-reveal"
                onOpened: Nav.push(Routes.wordDetail(word.id))
            }
        }
    }
}
