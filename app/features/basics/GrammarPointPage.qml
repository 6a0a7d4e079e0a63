pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Basics

QueltaPage {
    id: page
    required property GrammarPoint model
    readonly property grammarPointState point: model.state

    title: Tr.basics.grammar
    actions: BasicsHomeAction { }

    component Box: CardFrame {
        default property alias content: lines.data
        width: parent.width
        height: lines.height + 28
        Column { id: lines; x: 16; y: 14; width: parent.width - 32; spacing: 4 }
    }
    AsyncView {
        anchors.fill: parent
        of: page.model
        skeleton: Skeleton {
            anchors.fill: parent
            Column {
                x: Math.round((parent.width - width) / 2)
                width: Math.min(parent.width, Theme.measure) - 40
                spacing: 16
                Repeater {
                    model: [28, 16, 52, 64, 88, 88, 88]
                    SkeletonBone {
                        required property int modelData
                        height: modelData
                        radius: modelData > 40 ? 12 : 8
                        width: parent.width * (modelData > 40 ? 1 : 0.4)
                    }
                }
            }
        }
        ScrollColumn {
            anchors.fill: parent
            focus: true
            bottomPadding: 32
            Paragraph {
                text: page.point.title
                font: Theme.titleLarge
                Accessible.role: Accessible.Heading
            }
            Paragraph {
                visible: text
                topPadding: 8
                leading: 1.5
                text: page.point.shortExplanation
                color: Theme.mutedForeground
            }
            Column {
                visible: page.point.formation
                width: parent.width
                topPadding: 24
                spacing: 10
                SectionOverline { text: Tr.basics.grammarFormation }
                Box {
                    TourAnchor.identifier: "grammar.formation"
                    Paragraph {
                        leading: 1.6
                        text: page.point.formation
                        font: Theme.face(15, 500, 0)
                    }
                }
            }
            Gap { visible: page.point.longExplanation; height: 20 }
            Paragraph {
                visible: text
                leading: 1.6
                text: page.point.longExplanation
                font: Theme.bodyLarge
            }
            Column {
                visible: page.point.examples.length
                width: parent.width
                topPadding: 28
                spacing: 10
                SectionOverline { text: Tr.basics.grammarExamples }
                Column {
                    width: parent.width
                    spacing: 8
                    Repeater {
                        model: page.point.examples
                        Box {
                            id: box
                            required property grammarExample modelData
                            required property int index
                            TourAnchor.identifier: index ? "" : "grammar.examples"
                            Paragraph {
                                leading: 1.5
                                text: box.modelData.sentence
                                font: Theme.face(17, 500, 0)
                            }
                            Paragraph {
                                visible: text
                                text: box.modelData.reading
                                font: Theme.bodySmall
                                color: Theme.mutedForeground
                            }
                            Paragraph {
                                visible: text
                                topPadding: 2
                                text: box.modelData.translation
                                color: Theme.accent
                            }
                        }
                    }
                }
            }
            Gap { height: 8 }
            AuthTextLink {
                objectName: "grammar-source"
                text: Tr.basics.grammarSource
                onClicked: Qt.openUrlExternally("https://hanabira.org")
            }
        }
    }
}
