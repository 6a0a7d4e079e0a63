import QtQuick
import Quelta.Settings.Quiz

/// Settings of the quiz.
QueltaPage {
    id: page
    required property QuizSettings model

    title: Tr.settings.quiz.title
    LeaveConfirmation { when: page.model.state.dirty; saving: page.model.busy }

    AsyncView {
        anchors.fill: parent
        of: page.model

        ScrollColumn {
            anchors.fill: parent
            focus: true
            topPadding: 8
            bottomPadding: 24

            VolumeSection { model: page.model }
            CardMixSection { TourAnchor.identifier: "quiz-settings.types"; model: page.model }
            ScopeSection { model: page.model }
            SettingsSection {
                title: Tr.settings.quiz.notifications
                infoText: Tr.settings.quiz.groupNotificationsInfo
                infoKey: "quiz-settings-info-" + title
                TourAnchor.identifier: "quiz-settings.notify"
                QueltaToggleRow {
                    id: daily
                    objectName: "quiz-settings-notification-toggle"
                    text: Tr.settings.quiz.notificationEnabled
                    description: enabled
                        ? Tr.settings.quiz.notificationEnabledDesc
                        : Tr.settings.quiz.notificationUnavailable
                    // another device may have switched it on
                    enabled: page.model.canRemind || page.model.state.saved.notificationEnabled
                    value: page.model.state.chosen.notificationEnabled
                    onSwitched: on => page.model.setReminded(on)
                }
                Gap { height: 4 }
                ChoiceRow {
                    prefix: "quiz-settings-follow-up"
                    TourAnchor.identifier: "quiz-settings.follow-up"
                    text: Tr.settings.quiz.followUpReminder
                    description: Tr.settings.quiz.followUpReminderDesc
                    enabled: daily.enabled
                    last: true
                    values: [0, 2, 3, 6, 12]
                    function nameOf(hours: var): string {
                        return hours > 0
                            ? Tr.settings.quiz.followUpHoursLater(hours)
                            : Tr.common.off
                    }
                    current: page.model.state.chosen.followUpHours
                    onPicked: hours => page.model.setFollowUpHours(hours)
                }
            }
            AdvancedSection { model: page.model; initiallyOpen: page.model.expandAdvanced }
            RatingGuide { TourAnchor.identifier: "quiz-settings.scoring" }
        }
    }
    footer: CtaBar {
        visible: page.model.status === QuizSettings.Ready
        primary: QueltaButton {
            objectName: "quiz-settings-save-button"
            TourAnchor.identifier: "quiz-settings.save"
            text: page.model.busy ? Tr.common.saving : Tr.common.save
            enabled: page.model.state.dirty && !page.model.busy
            onClicked: page.model.save()
        }
    }
}
