pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Basics

/// Grammar levels, and a link to the foundations.
QueltaPage {
    id: page
    required property GrammarLevels model

    title: Tr.basics.grammar
    ScrollColumn {
        anchors.fill: parent
        focus: true
        bottomPadding: 24
        Paragraph { leading: 1.5; text: Tr.basics.grammarHubIntro; color: Theme.mutedForeground }
        Gap { height: 8 }
        SettingsRow {
            objectName: "basics-grammar-foundation"
            TourAnchor.identifier: "grammar.levels"
            text: Tr.basics.grammarFoundation
            last: true
            onClicked: Nav.push("/settings/basics/grammar/foundation")
        }
        Gap { height: 20 }
        SectionOverline { text: Tr.basics.grammarJlpt }
        Gap { height: 8 }
        AsyncView {
            of: page.model
            width: parent.width
            height: levels.height
            skeleton: Skeleton {
                width: parent.width
                Column {
                    width: parent.width
                    spacing: 8
                    Repeater { model: 5; SkeletonBone { height: 44 } }
                }
            }
            Column {
                id: levels
                width: parent.width
                Repeater {
                    model: [5, 4, 3, 2, 1]
                    SettingsRow {
                        required property int modelData
                        objectName: "basics-grammar-n" + modelData
                        text: Tr.basics.grammarLevel(modelData)
                        value: Tr.basics.grammarCount(page.model.state.counts[modelData] ?? 0)
                        last: modelData === 1
                        onClicked: Nav.push(Routes.basicsGrammarLevel(modelData))
                    }
                }
            }
        }
    }
}
