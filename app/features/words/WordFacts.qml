import QtQuick
import Quelta.Words

/// Level, source and date of a word.
Item {
    id: facts
    property wordDetailState detail
    readonly property real first: Math.min(Theme.forText(164), width / 3)
    readonly property real half: (width - source.x - 8) / 2

    TourAnchor.identifier: "word-detail.meta"
    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: level.height

    component Fact: Column {
        property alias title: title.text
        property alias value: value.text
        spacing: 4
        SectionOverline { id: title; width: parent.width; elide: Text.ElideRight }
        Label { id: value; width: parent.width; elide: Text.ElideRight }
    }
    Fact {
        id: level
        width: facts.first
        title: Tr.wordDetail.difficulty
        value: facts.detail.word.jlptLevel
            ? Tr.wordDetail.jlpt(facts.detail.word.jlptLevel)
            : Tr.wordDetail.unclassified
    }
    Fact {
        id: source
        x: facts.first + 16
        width: facts.half
        title: Tr.wordDetail.source
        value: facts.detail.owned ? Tr.wordDetail.sourceOwn : Tr.wordDetail.sourceSubscribed
    }
    Fact {
        x: source.x + facts.half + 8
        width: facts.half
        title: Tr.wordDetail.createdAt
        value: facts.detail.createdOn
    }
}
