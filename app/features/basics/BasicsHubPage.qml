import QtQuick
import Quelta.Basics

/// Start page of the basics: charts, drills and grammar.
QueltaPage {
    title: Tr.basics.title

    component Entry: SettingsRow {
        required property string location
        onClicked: Nav.push(location)
    }
    ScrollColumn {
        anchors.fill: parent
        focus: true
        bottomPadding: 24
        Paragraph { leading: 1.5; text: Tr.basics.intro; color: Theme.mutedForeground }
        Gap { height: 8 }
        Entry {
            objectName: "basics-hiragana"
            icon.name: "hiragana"
            text: Tr.basics.hiraganaChart
            location: Routes.basicsKana("hiragana")
        }
        Entry {
            objectName: "basics-katakana"
            icon.name: "katakana"
            text: Tr.basics.katakanaChart
            location: Routes.basicsKana("katakana")
        }
        Entry {
            objectName: "basics-romaji"
            icon.name: "keyboard"
            text: Tr.basics.romajiTips
            location: "/settings/basics/romaji"
        }
        Entry {
            objectName: "basics-grammar"
            icon.name: "book-open"
            text: Tr.basics.grammar
            location: "/settings/basics/grammar"
            last: true
        }
        Gap { height: 24 }
        SectionOverline { text: Tr.basics.quizSection }
        Gap { height: 8 }
        Entry {
            objectName: "basics-quiz-hiragana"
            TourAnchor.identifier: "basics.practice"
            icon.name: "hiragana"
            text: Tr.basics.quizHiragana
            location: Routes.basicsQuiz("hiragana")
        }
        Entry {
            objectName: "basics-quiz-katakana"
            icon.name: "katakana"
            text: Tr.basics.quizKatakana
            location: Routes.basicsQuiz("katakana")
        }
        Entry {
            objectName: "basics-quiz-confusables"
            icon.name: "shuffle"
            text: Tr.basics.quizConfusables
            location: Routes.basicsQuiz("confusables")
        }
        Entry {
            objectName: "basics-quiz-romaji"
            icon.name: "keyboard"
            text: Tr.basics.quizRomajiInput
            location: "/settings/basics/romaji-quiz"
            last: true
        }
    }
}
