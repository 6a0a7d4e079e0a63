import QtQuick
import Quelta.Words

/// Level, source and date of a word.
Item {
    id: facts
    property wordDetailState detail
    readonly property real half: (width - 180 - 8) / 2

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
        width: 164
        title: Tr.wordDetail.difficulty
        value: facts.detail.word.jlptLevel
            ? Tr.wordDetail.jlpt(facts.detail.word.jlptLevel)
            : Tr.wordDetail.unclassified
    }
    Fact {
        x: 180
        width: facts.half
        title: Tr.wordDetail.source
        value: facts.detail.owned ? Tr.wordDetail.sourceOwn : Tr.wordDetail.sourceSubscribed
    }
    Fact {
        x: 188 + facts.half
        width: facts.half
        title: Tr.wordDetail.createdAt
        value: facts.detail.createdOn
    }
}
