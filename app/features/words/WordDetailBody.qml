pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Words

/// All details of a word.
ScrollColumn {
    id: body
    required property WordDetail model
    readonly property wordDetailState detail: model.state
    readonly property wordResponse word: detail.word
    readonly property entryContentState entry: model.content.state
    property dictionaryEntrySiblingResponse none
    readonly property dictionaryEntrySiblingResponse sibling: entry.siblings[entry.selected]
        ?? none
    readonly property alias ownEntry: hero.ownEntry
    readonly property string wordId: word.id
    onWordIdChanged: contentY = 0          // scrolls to the top for the next word

    topPadding: 8
    bottomPadding: 32

    component Break: Item {
        width: parent ? parent.width : 0
        implicitHeight: 33
        Divider { y: 16; color: Theme.subtleFill }
    }

    WordDetailHero {
        id: hero
        word: body.word
        revealed: body.model.showInfo.on
        onToggled: body.model.showInfo.on = !revealed
        hasPrevious: body.detail.previousWordId
        hasNext: body.detail.nextWordId
        onPrevious: body.model.show(body.detail.previousWordId)
        onNext: body.model.show(body.detail.nextWordId)
        siblings: body.entry.siblings
        selectedSibling: body.entry.selected
        sibling: body.sibling
        onSiblingPicked: place => body.model.content.select(place)
    }
    Gap { height: 24 }
    WordFacts { detail: body.detail }
    Break { }
    WordStudy { model: body.model }
    Break { }
    WordSection {
        title: Tr.wordDetail.tags
        titleAt: 11
        WordChips {
            none: Tr.wordDetail.noTags
            chips: Array.from(body.word.tags).map(tag => ({
                text: tag,
                key: "word-detail-tag-" + tag
            }))
            onPicked: place => body.model.searchByTag(body.word.tags[place])
        }
    }
    Break { }
    WordWordbooks { visible: body.detail.owned; model: body.model.wordbooks }
    Break { visible: body.detail.owned }
    AsyncArea { of: body.model.content }
    WordExamples { id: examples; model: body.model.content; onRetried: body.model.refresh() }
    Break { visible: idioms.visible }
    WordSection {
        id: idioms
        objectName: "word-detail-idioms"
        visible: !examples.loading && body.entry.idioms.length
        title: Tr.wordDetail.idioms
        titleAt: 18
        Repeater {
            model: body.entry.idioms
            WordExampleCard {
                required property idiomResponse modelData
                text: modelData.term
                reading: modelData.reading
                meaning: modelData.meaning
                toggleLabel: Tr.wordDetail.idiomToggle
            }
        }
    }
}
