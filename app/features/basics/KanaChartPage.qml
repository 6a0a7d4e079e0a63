pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Basics

QueltaPage {
    id: page
    required property KanaChart model
    readonly property bool katakana: model.state.extensions.columns > 0

    title: katakana ? Tr.basics.katakanaChart : Tr.basics.hiraganaChart
    SheetOpener { id: strokes }
    component Section: Column {
        id: section
        property alias title: overline.text
        property alias grid: table.grid
        property string anchor
        width: parent.width
        spacing: 10
        SectionOverline { id: overline }
        KanaGridView {
            id: table
            TourAnchor.identifier: section.anchor
            onPicked: kana => strokes.open("Basics/StrokeSheet", { kana: kana })
        }
    }
    ScrollColumn {
        anchors.fill: parent
        focus: true
        bottomPadding: 32
        spacing: 28
        Section { title: Tr.basics.seion; grid: page.model.state.seion; anchor: "basics.kana" }
        Section { title: Tr.basics.dakuten; grid: page.model.state.dakuten }
        Section { title: Tr.basics.youon; grid: page.model.state.youon }
        Section {
            visible: page.katakana
            title: Tr.basics.extension
            grid: page.model.state.extensions
        }
        Column {
            width: parent.width
            spacing: 8
            SectionOverline { text: Tr.basics.sokuonChoon }
            Paragraph { leading: 1.5; text: Tr.basics.sokuonRule; color: Theme.mutedForeground }
            Paragraph { leading: 1.5; text: Tr.basics.choonRule; color: Theme.mutedForeground }
        }
    }
}
