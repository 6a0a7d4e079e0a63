import QtQuick
import Quelta.Settings.Quiz

/// Explanation of the ratings and their points.
SectionCard {
    spacing: 10

    component Title: Paragraph {
        topPadding: 8
        font: Theme.face(14, 600, 0)
        Accessible.role: Accessible.Heading
    }
    component Note: Paragraph { leading: 1.5; font: Theme.bodySmall }
    /// A rule in columns: "What — how it goes · points".
    component Rule: Item {
        id: rule
        property string text
        property color dot: "transparent"
        readonly property var halves: text.split(" — ")
        readonly property var end: (halves[1] ?? "").split(" · ")
        width: parent.width
        height: Math.max(name.height, what.height)
        Accessible.role: Accessible.StaticText
        Accessible.name: text
        Rectangle {
            visible: rule.dot.a
            width: 8
            height: 8
            radius: 4
            y: Math.round((name.font.pixelSize * 1.2 - height) / 2)
            color: rule.dot
        }
        Label {
            id: name
            x: rule.dot.a ? 16 : 0
            width: Theme.forText(112) - x
            wrapMode: Text.Wrap
            text: rule.halves[0]
            font: Theme.face(13, 600, 0)
            Accessible.ignored: true
        }
        Paragraph {
            id: what
            x: Theme.forText(120)
            width: parent.width - x - (points.text ? 64 : 0)
            text: rule.end[0]
            font: Theme.bodySmall
            color: Theme.mutedForeground
            Accessible.ignored: true
        }
        Label {
            id: points
            anchors.right: parent.right
            text: rule.end[1] ?? ""
            font: Theme.face(13, 600, 0)
            Accessible.ignored: true
        }
    }

    Row {
        spacing: 8
        Icon { anchors.verticalCenter: parent.verticalCenter; name: "gauge"; color: Theme.accent }
        Label {
            text: Tr.settings.quiz.ratingGuide
            font: Theme.titleSmall
            Accessible.role: Accessible.Heading
        }
    }
    Note { text: Tr.settings.quiz.ratingGuideDesc; color: Theme.mutedForeground }
    Title { text: Tr.settings.quiz.scoreByType }
    Rule { text: Tr.settings.quiz.scoreTypeWord }
    Rule { text: Tr.settings.quiz.scoreTypeExample }
    Rule { text: Tr.settings.quiz.scoreTypeWriting }
    Title { text: Tr.settings.quiz.scoreByRating }
    Rule { dot: Theme.ratingPalette[0]; text: Tr.settings.quiz.ratingAgainDesc }
    Rule { dot: Theme.ratingPalette[1]; text: Tr.settings.quiz.ratingHardDesc }
    Rule { dot: Theme.ratingPalette[2]; text: Tr.settings.quiz.ratingGoodDesc }
    Rule { dot: Theme.ratingPalette[3]; text: Tr.settings.quiz.ratingEasyDesc }
    Rule { dot: Theme.accent; text: Tr.settings.quiz.scoreMasteredDesc }
    Divider { }
    Note { text: Tr.settings.quiz.autoMasterNote }
    Note { text: Tr.settings.quiz.scoreTimeoutNote }
}
