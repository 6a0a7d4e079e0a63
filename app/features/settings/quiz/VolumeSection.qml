import QtQuick
import Quelta.Settings.Quiz

/// Number of cards per day, and start of the day.
SettingsSection {
    id: section
    required property QuizSettings model
    readonly property quizSettingsResponse chosen: model.state.chosen

    title: Tr.settings.quiz.groupVolume
    infoText: Tr.settings.quiz.groupVolumeInfo
    infoKey: "quiz-settings-info-" + title
    TourAnchor.identifier: "quiz-settings.volume"

    Item {
        TourAnchor.identifier: "quiz-settings.day-start"
        width: parent.width
        height: Math.max(60, names.height + 16)
        Column {
            id: names
            width: time.x - 12
            anchors.verticalCenter: parent.verticalCenter
            spacing: 2
            Paragraph {
                id: label
                text: Tr.settings.quiz.dayStart
                font: Theme.face(14, 500, 0)
            }
            Paragraph {
                id: here
                objectName: "quiz-settings-time-here"
                visible: section.model.state.dayStartHere
                text: Tr.settings.quiz.dayStartHere(section.model.state.dayStartHere)
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
        }
        TimeField {
            id: time
            objectName: "quiz-settings-time-field"
            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
            width: Theme.forText(112)
            text: label.text
            Accessible.description: here.visible ? here.text : ""
            hour: section.chosen.notificationHour
            minute: section.chosen.notificationMinute
            onPicked: (hour, minute) => section.model.setDayStart(hour, minute)
        }
        Divider { anchors.bottom: parent.bottom }
    }
    ChoiceRow {
        prefix: "quiz-settings-daily-cards"
        TourAnchor.identifier: "quiz-settings.daily-cards"
        text: Tr.settings.quiz.dailyCards
        description: Tr.settings.quiz.dailyCardsDesc
        values: [10, 15, 20, 30, 50, 100]
        current: section.chosen.sessionSize
        onPicked: cards => section.model.setDailyCards(cards)
    }
    ChoiceRow {
        prefix: "quiz-settings-new-card-reserve"
        TourAnchor.identifier: "quiz-settings.reserve"
        text: Tr.settings.quiz.newCardReserve
        description: Tr.settings.quiz.newCardReserveDesc
        last: true
        values: [-1, 10, 20, 30, 40, 50]
        function nameOf(percent: var): string {
            return percent < 0 ? Tr.settings.quiz.newCardReserveAuto : percent + "%"
        }
        current: section.model.state.reserve
        onPicked: percent => section.model.setReserve(percent)
    }
}
