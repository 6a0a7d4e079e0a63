pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Basics

/// Reference page: verb groups, basic verb forms, and the two types of adjectives.
QueltaPage {
    id: page
    required property GrammarFoundation model
    readonly property grammarFoundationState tables: model.state

    title: Tr.basics.grammarFoundation
    actions: BasicsHomeAction { }

    component Box: CardFrame {
        default property alias content: lines.data
        property alias spacing: lines.spacing
        width: parent.width
        height: lines.height + 32
        Column { id: lines; x: 16; y: 16; width: parent.width - 32 }
    }
    component Chapter: SectionOverline { topPadding: 28; bottomPadding: 10 }
    component Body: Paragraph { leading: 1.6 }
    component Note: Paragraph { leading: 1.5; font: Theme.bodySmall; color: Theme.mutedForeground }

    component LabeledJp: Item {
        property alias label: label.text
        property alias word: word.text
        width: parent.width
        height: Math.max(label.height, word.height) + 12
        Accessible.role: Accessible.StaticText
        Accessible.name: label.text + ", " + word.text
        Paragraph {
            id: label
            Accessible.ignored: true
            width: parent.width - word.width - 12
            anchors.verticalCenter: parent.verticalCenter
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Label {
            id: word
            Accessible.ignored: true
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            font: Theme.titleSmall
        }
    }
    component Callout: Box {
        id: callout
        property alias title: title.text
        property alias explanation: explanation.text
        property list<string> words
        color: Theme.subtleFill
        spacing: 8
        Paragraph { id: title; font: Theme.titleSmall; Accessible.role: Accessible.Heading }
        Note { id: explanation }
        Flow {
            width: parent.width
            spacing: 12
            Repeater {
                model: callout.words
                Label {
                    required property string modelData
                    text: modelData
                    font: Theme.titleSmall
                }
            }
        }
    }
    component ConjugationTable: Box {
        id: table
        property list<verbConjugationRow> rows
        readonly property list<string> forms: ["dictionary", "masu", "te", "ta"]
        readonly property list<string> titles: [
            Tr.basics.tableDict, Tr.basics.tableMasu, Tr.basics.tableTe, Tr.basics.tableTa
        ]
        Flickable {
            width: parent.width
            height: grid.height
            contentWidth: grid.width
            flickableDirection: Flickable.HorizontalFlick
            boundsBehavior: Flickable.StopAtBounds
            interactive: contentWidth > width
            clip: interactive
            Grid {
                id: grid
                columns: 4
                columnSpacing: 12
                rowSpacing: 12
                Repeater {
                    model: 4 * (table.rows.length + 1)
                    Label {
                        required property int index
                        Accessible.name: index < 4 ? text : table.titles[index % 4] + ", " + text
                        width: Math.max(implicitWidth, (table.width - 32 - 36) / 4)
                        text: index < 4
                            ? table.titles[index]
                            : table.rows[Math.floor(index / 4) - 1][table.forms[index % 4]]
                        font: index < 4 ? Theme.bodySmall : Theme.bodyLarge
                        color: index < 4 ? Theme.mutedForeground : Theme.ink
                    }
                }
            }
        }
    }
    component AdjectiveCard: Box {
        id: card
        property adjectiveParadigm adjective
        Paragraph { text: card.adjective.word; font: Theme.titleSmall; bottomPadding: 4 }
        LabeledJp { label: Tr.basics.adjPresent; word: card.adjective.present }
        LabeledJp { label: Tr.basics.adjNegative; word: card.adjective.negative }
        LabeledJp { label: Tr.basics.adjPast; word: card.adjective.past }
        LabeledJp { label: Tr.basics.adjPastNegative; word: card.adjective.pastNegative }
        LabeledJp { label: Tr.basics.adjNounMod; word: card.adjective.nounMod }
    }

    ScrollColumn {
        anchors.fill: parent
        focus: true
        bottomPadding: 32
        Paragraph { leading: 1.5; text: Tr.basics.grammarIntro; color: Theme.mutedForeground }

        Chapter { text: Tr.basics.verbGroups }
        Body { text: Tr.basics.verbGroupsBody }
        Gap { height: 8 }
        LabeledJp { label: Tr.basics.verbGroup1; word: "書く" }
        LabeledJp { label: Tr.basics.verbGroup2; word: "食べる" }
        LabeledJp { label: Tr.basics.verbGroup3; word: "する · 来る" }
        Gap { height: 12 }
        Callout {
            title: Tr.basics.verbTrapsTitle
            explanation: Tr.basics.verbTrapsBody
            words: ["帰る", "入る", "走る", "知る", "切る"]
        }

        Chapter { text: Tr.basics.conjugation }
        Body { text: Tr.basics.conjugationBody }
        Gap { height: 12 }
        ConjugationTable { objectName: "grammar-godan-table"; rows: page.tables.godan }
        Gap { height: 8 }
        Note { text: Tr.basics.conjugationIku }
        Gap { height: 20 }
        Body { text: Tr.basics.ichidanNote }
        Gap { height: 12 }
        ConjugationTable { rows: page.tables.ichidan }
        Gap { height: 20 }
        Body { text: Tr.basics.irregularNote }
        Gap { height: 12 }
        ConjugationTable { rows: page.tables.irregular }

        Chapter { text: Tr.basics.adjectives }
        Body { text: Tr.basics.adjectivesBody }
        Gap { height: 12 }
        AdjectiveCard { adjective: page.tables.adjectives[0] }
        Gap { height: 12 }
        AdjectiveCard { adjective: page.tables.adjectives[1] }
        Gap { height: 12 }
        Callout {
            title: Tr.basics.adjTrapsTitle
            explanation: Tr.basics.adjTrapsBody
            words: ["きれい", "嫌い", "有名"]
        }
    }
}
