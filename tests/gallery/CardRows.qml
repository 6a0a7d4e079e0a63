import QtQuick
import Quelta.Gallery

GalleryPage {
    component Day: CardRow {
        id: day
        property string note
        Column {
            width: parent.width
            spacing: 3
            Paragraph { text: day.text; font: Theme.titleSmall }
            Paragraph { text: day.note; font: Theme.bodySmall; color: Theme.mutedForeground }
        }
    }
    Sample {
        title: "Cards that open something"
        gap: 8
        Day { text: "2026-12-23"; note: Tr.quizHistory.cards(44) }
        Day { text: "2026-12-22"; note: Tr.quizHistory.cards(48); tint: 0.025 }
        Day { text: "2026-12-21"; note: Tr.quizHistory.cards(51); ringed: true; chevron: false }
    }
    Sample {
        title: "Rows that can be pulled aside"
        gap: 8
        component Pulled: SwipeRow {
            text: Tr.wordDetail.markMastered
            iconName: "graduation-cap"
            Day { text: "曖昧"; note: "あいまい" }
        }
        Pulled { }
        Pulled { distance: 150 }
        Pulled { distance: 300 }
    }
    SectionCard {
        width: 712
        title: Tr.stats.title
        subtitle: "What this part of the page is about, in a sentence"
        Rectangle { width: parent.width; height: 64; color: Theme.subtleFill }
    }
    SectionCard { width: 712; Paragraph { text: "A card needs no title" } }
    Sample {
        title: "A frame whose content scrolls"
        Rectangle {
            width: 350; height: 160; radius: 16; color: Theme.cardSurface
            border { width: 1; color: Theme.outline }
            ScrollArea {
                anchors.fill: parent
                corner: parent.radius
                contentHeight: 400
                Paragraph {
                    x: 20
                    y: 20
                    width: 310
                    text: Tr.stats.title
                    font: Theme.headlineSmall
                }
            }
        }
    }
}
