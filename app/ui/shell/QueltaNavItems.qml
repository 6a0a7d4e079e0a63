import QtQuick
import Quelta.Shell

/// The tabs, shared with the tour.
QtObject {
    property int quizDueCount
    readonly property var items: [
        { icon: "book-a", label: Tr.nav.words, anchor: "nav.words" },
        { icon: "library-big", label: Tr.nav.wordbooks },
        { icon: "sparkles", label: Tr.nav.assistant },
        { icon: "gallery-vertical-end", label: Tr.nav.quiz, count: quizDueCount },
        { icon: "settings", label: Tr.nav.settings, anchor: "nav.settings" }
    ]
}
