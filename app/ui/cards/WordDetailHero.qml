pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Cards

/// Large card of a word, with its actions in the corners. Hidden parts keep their space.
Rectangle {
    id: hero
    property wordResponse word
    property bool leech: false
    property bool revealed: true
    signal toggled()

    property bool hasPrevious: false
    property bool hasNext: false
    signal previous()
    signal next()

    property list<dictionaryEntrySiblingResponse> siblings     // entries with the same spelling
    property int selectedSibling: -1
    property dictionaryEntrySiblingResponse sibling            // the selected one
    signal siblingPicked(int place)

    readonly property bool ownEntry: sibling.current || !sibling.id
    readonly property string term: ownEntry ? word.term : sibling.term
    readonly property string reading: ownEntry ? word.reading : sibling.reading
    readonly property var dictionaryMeanings: sibling.meanings
    readonly property string dictionary: dictionaryMeanings.join(", ")
    readonly property bool redundant: parts(word.meaning.split(",")).join("\n") === parts(dictionaryMeanings).join("\n")
    function parts(texts: var): var { return texts.map(text => text.trim()).filter(text => text) }
    function optionOf(entry: dictionaryEntrySiblingResponse, place: int): var {
        return {
            value: place, label: entry.reading, description: Array.from(entry.meanings).join(", "),
            key: "sibling-switcher-row-" + place
        }
    }

    width: parent ? parent.width : implicitWidth
    implicitWidth: 720
    implicitHeight: Math.max(156, 28 + column.height + 26) + (strip.needed ? strip.height : 0)
    radius: 16
    color: Theme.cardSurface
    border { width: 1; color: Theme.outline }
    Shadow { radius: 16; blur: 16; strength: 0.08 }

    Announcement {
        text: !hero.revealed ? hero.term
            : Spoken.word(
                hero.term, hero.reading, hero.ownEntry ? hero.word.meaning : hero.dictionary,
                hero.leech
            )
    }
    component Tool: QueltaButton {
        kind: QueltaButton.GhostCompact
        icon.color: Theme.mutedForeground
    }
    component Chevron: Tool {
        // at the same place on each card, for repeated clicks
        y: 28 + Theme.forText(68) - height / 2
        icon.width: 20
        opacity: enabled ? 1 : 0.4
        repeats: true
    }
    Row {
        x: 12
        y: 12
        spacing: 4
        TourAnchor.identifier: "word-detail.writing"
        Tool {
            objectName: "word-detail-sibling-switcher"
            visible: hero.siblings.length > 1
            text: hero.revealed && hero.selectedSibling >= 0
                ? Tr.wordDetail.siblingSwitcherLabel(
                    hero.siblings.length, hero.siblings[hero.selectedSibling]?.reading ?? ""
                )
                : Tr.wordDetail.siblingSwitcherTitle
            icon.name: "arrow-left-right"
            onClicked: picker.choose()
            OptionPicker {
                id: picker
                title: Tr.wordDetail.siblingSwitcherTitle
                current: hero.selectedSibling
                options: Array.from(hero.siblings, hero.optionOf)
                onPicked: place => hero.siblingPicked(place)
            }
        }
        WritingPracticeButton {
            objectName: "word-detail-writing-practice"
            visible: WritingPractice.suits(hero.term)
            kind: QueltaButton.GhostCompact
            icon.color: Theme.mutedForeground
            term: hero.term
            reading: hero.reading
        }
    }
    Row {
        anchors { right: parent.right; rightMargin: 12 }
        y: 12
        spacing: 4
        ReadAloudButton {
            objectName: "word-detail-read-aloud"
            TourAnchor.identifier: "word-detail.read-aloud"
            spoken: hero.term
            reading: hero.reading
        }
        Tool {
            objectName: "word-detail-eye-toggle"
            TourAnchor.identifier: "word-detail.reveal"
            text: Tr.wordDetail.toggleReadingMeaning
            icon.name: hero.revealed ? "eye" : "eye-closed"
            icon.color: hero.revealed ? Theme.accent : Theme.mutedForeground
            onClicked: hero.toggled()
            Accessible.checkable: true
            Accessible.checked: hero.revealed
        }
    }
    Chevron {
        objectName: "word-prev-button"
        x: 12
        text: Tr.wordDetail.prevWord
        icon.name: "chevron-left"
        enabled: hero.hasPrevious
        onClicked: hero.previous()
    }
    Chevron {
        objectName: "word-next-button"
        TourAnchor.identifier: "word-detail.next"
        x: hero.width - width - 12
        text: Tr.wordDetail.nextWord
        icon.name: "chevron-right"
        enabled: hero.hasNext
        onClicked: hero.next()
    }

    component Secret: Item {           // keeps its space while hidden
        id: secret
        property bool revealed
        default property alias content: said.data
        property alias font: dots.font
        width: parent ? parent.width : 0
        implicitHeight: said.height
        Column {
            id: said
            width: parent.width
            spacing: 2
            visible: secret.revealed
        }
        Label {
            id: dots
            visible: !secret.revealed
            anchors.centerIn: parent
            text: "•••"
            color: Theme.mutedForeground
        }
    }
    component Line: Paragraph {
        horizontalAlignment: Text.AlignHCenter
        leading: 1.4
    }
    Column {
        id: column
        y: 28
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width - 112, Theme.forText(520))
        Secret {
            revealed: hero.revealed
            font: Theme.bodyLarge
            Line {
                objectName: "word-detail-reading"
                text: hero.reading
                font: Theme.bodyLarge
                color: Theme.mutedForeground
            }
        }
        Gap { height: 2 }
        KanjiText {
            objectName: "word-detail-term"
            width: parent.width
            horizontalAlignment: Text.AlignHCenter
            text: hero.term
            font: Theme.wordFace(text, width, 32, 56)
        }
        Gap { height: 16 }
        Secret {
            revealed: hero.revealed
            font: Theme.titleSmall
            Line {
                visible: strip.needed || !hero.ownEntry
                text: hero.ownEntry ? Tr.wordDetail.myMeaning : Tr.wordDetail.dictionaryMeaning
                font: Theme.labelLarge
                color: Theme.mutedForeground
            }
            Line {
                objectName: "word-detail-meaning"
                visible: hero.ownEntry
                text: hero.word.meaning
                font: Theme.titleSmall
                color: Theme.accent
            }
            Line {
                objectName: "word-detail-notes"
                visible: hero.ownEntry && text
                text: hero.word.notes ?? ""
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
            DictionaryMeaning {
                visible: !hero.ownEntry
                meanings: hero.dictionaryMeanings
                emphasised: true
            }
        }
        Gap { visible: hero.leech; height: 12 }
        LeechBadge { visible: hero.leech; anchors.horizontalCenter: parent.horizontalCenter }
    }

    // the dictionary's meaning, in addition to one by the user
    Item {
        id: strip
        readonly property bool needed: hero.ownEntry && hero.dictionary && !hero.redundant
        visible: needed && hero.revealed
        anchors.bottom: parent.bottom
        width: parent.width
        height: Theme.forText(44)
        Divider { x: 1; width: parent.width - 2; color: Theme.subtleFill }
        DictionaryMeaning {
            x: 12
            width: parent.width - 24
            anchors.verticalCenter: parent.verticalCenter
            horizontalPadding: 8
            meanings: hero.dictionaryMeanings
        }
    }
}
