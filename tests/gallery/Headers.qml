import QtQuick
import Quelta.Gallery

GalleryPage {
    padding: 0
    component Actions: Row {
        QueltaButton { kind: QueltaButton.Ghost; text: Tr.common.refresh; icon.name: "book-open" }
        QueltaButton { kind: QueltaButton.Ghost; text: Tr.common.refresh; icon.name: "refresh-cw" }
    }
    QueltaHeader { title: Tr.words.title; Actions { } }
    QueltaHeader { title: Tr.settings.quiz.title; back: true }
    QueltaHeader {
        title: "A title so long that it would push away what can be done with the page"
        subtitle: "木漏れ日 · こもれび"
        back: true
        Actions { }
    }
    QueltaHeader {
        title: Tr.wordbooks.title
        subtitle: Tr.wordbooks.wordCountCaption(126)
        back: true
    }
    QueltaListToolbar { searchHint: Tr.words.searchPlaceholder }
    SessionHeader {
        title: Tr.quiz.title
        position: 8
        total: 30
        Pill { anchors.verticalCenter: parent.verticalCenter; iconName: "clock"; text: "9" }
        QueltaButton { kind: QueltaButton.GhostCompact; text: "AI"; icon.name: "sparkles" }
    }
    SessionHeader { title: Tr.words.randomPractice; position: 120; total: 120; back: true }
    SessionHeader { title: Tr.quiz.title }
    CardNavFrame {
        x: 20
        width: 720
        height: 240
        hasNext: true
        Rectangle {
            anchors.fill: parent
            radius: 16
            color: Theme.cardSurface
            border { width: 1; color: Theme.outline }
        }
    }
    SessionBottomBar {
        ActionPair {
            primary: QueltaButton { text: Tr.common.next }
            secondary: QueltaButton { kind: QueltaButton.Outline; text: Tr.common.prev }
        }
    }
    CtaBar {
        primary: QueltaButton { text: Tr.words.addWord; icon.name: "plus" }
        secondary: QueltaButton {
            kind: QueltaButton.Outline
            text: Tr.words.randomPractice
            icon.name: "shuffle"
        }
    }
}
