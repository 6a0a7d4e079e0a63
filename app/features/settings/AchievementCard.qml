import QtQuick
import Quelta.Settings

/// An achievement: its date, or the requirements and progress.
CardFrame {
    id: card
    property achievementRow achievement
    property string iconName

    readonly property bool won: achievement.unlockedOn !== ""
    objectName: "achievement-row-" + achievement.id
    height: Math.max(84, 70 * Appearance.textScale, lines.height + 24)

    Rectangle {
        x: 16
        width: 40
        height: 40
        radius: 20
        anchors.verticalCenter: parent.verticalCenter
        color: card.won ? Theme.fade(Theme.accent, Theme.dark ? 0.18 : 0.1) : Theme.subtleFill
        Icon {
            anchors.centerIn: parent
            size: 20
            name: card.iconName
            color: card.won ? Theme.accent : Theme.fade(Theme.mutedForeground, 0.4)
        }
    }
    Column {
        id: lines
        x: 72
        width: parent.width - x - 16
        anchors.verticalCenter: parent.verticalCenter
        spacing: 4
        Paragraph {
            text: Tr.achievements[card.achievement.textKey]
            font: Theme.face(15, 600, 0)
            color: card.won ? Theme.ink : Theme.mutedForeground
        }
        Paragraph {
            objectName: "achievement-line-" + card.achievement.id
            text: card.won
                ? Tr.achievements.unlocked + " · " + card.achievement.unlockedOn
                : Tr.achievements[card.achievement.textKey + "Desc"]
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Item {
            visible: !card.won && card.achievement.progress !== null
            width: parent.width
            height: figures.height
            QueltaProgressBar {
                objectName: "achievement-progress-" + card.achievement.id
                width: parent.width - figures.width - 12
                anchors.verticalCenter: parent.verticalCenter
                value: card.achievement.progress / card.achievement.target
            }
            Label {
                id: figures
                anchors.right: parent.right
                text: Tr.achievements.progress(
                    card.achievement.progress ?? 0, card.achievement.target ?? 0
                )
                font: Theme.labelLarge
                color: Theme.mutedForeground
            }
        }
    }
}
