import QtQuick
import Quelta.Settings

QueltaPage {
    id: page
    required property SettingsViewModel model

    onVisibleChanged: if (visible) model.readAccount()

    title: Tr.settings.title
    back: false
    ScrollColumn {
        anchors.fill: parent
        focus: true
        topPadding: 8
        bottomPadding: 24

        SettingsSection {
            title: Tr.settings.account
            AccountCard {
                objectName: "settings-account-card"
                avatarUrl: page.model.state.avatarUrl
                nickname: page.model.state.nickname
                email: page.model.state.email
                onClicked: Nav.push("/settings/profile")
            }
            SettingsRow {
                objectName: "settings-feedback"
                icon.name: "message-square"
                text: Tr.feedback.settingsEntry
                onClicked: page.model.sendFeedback()
            }
            SettingsRow {
                objectName: "settings-feedback-history-open"
                icon.name: "inbox"
                text: Tr.feedbackHistory.title
                last: true
                onClicked: Nav.push("/settings/report-history")
            }
        }
        SettingsSection {
            title: Tr.settings.studySection
            SettingsRow {
                objectName: "settings-basics"
                icon.name: "book-open"
                text: Tr.basics.title
                onClicked: Nav.push("/settings/basics")
            }
            SettingsRow {
                objectName: "settings-quiz-settings"
                icon.name: "sliders-horizontal"
                text: Tr.settings.quiz.title
                onClicked: Nav.push("/settings/quiz")
            }
            Column {
                TourAnchor.identifier: "settings.history"
                width: parent.width
                SettingsRow {
                    objectName: "settings-quiz-history"
                    icon.name: "history"
                    text: Tr.quizHistory.title
                    onClicked: Nav.push("/settings/quiz-history")
                }
                SettingsRow {
                    objectName: "settings-achievements"
                    icon.name: "trophy"
                    text: Tr.achievements.title
                    onClicked: Nav.push("/settings/achievements")
                }
                SettingsRow {
                    objectName: "settings-quiz-stats"
                    icon.name: "chart-column"
                    text: Tr.stats.title
                    last: true
                    onClicked: Nav.push("/settings/quiz-stats")
                }
            }
        }
        SettingsSection {
            title: Tr.settings.general
            PickerRow {
                objectName: "settings-language-row"
                icon.name: "languages"
                text: Tr.settings.language
                setting: Settings.language
                options: [{ value: "ko", label: Tr.settings.korean, key: "settings-language-ko" }, {
                    value: "en",
                    label: Tr.settings.english,
                    key: "settings-language-en"
                }]
            }
            SettingsRow {
                objectName: "settings-romaji-kana-row"
                visible: !Tr.korean
                icon.name: "keyboard"
                text: Tr.settings.romajiKana
                value: Settings.romajiKana.value ? Tr.common.on : Tr.common.off
                onClicked: Settings.romajiKana.value = !Settings.romajiKana.value
                Accessible.checkable: true
                Accessible.checked: Settings.romajiKana.value
            }
            PickerRow {
                objectName: "settings-theme-row"
                icon.name: "sun-moon"
                text: Tr.settings.theme
                setting: Settings.themeMode
                options: [
                    {
                        value: "system", label: Tr.settings.themeSystem,
                        key: "settings-theme-system"
                    },
                    {
                        value: "light", label: Tr.settings.themeLight,
                        key: "settings-theme-light"
                    },
                    {
                        value: "dark", label: Tr.settings.themeDark,
                        key: "settings-theme-dark"
                    }
                ]
            }
            PickerRow {
                objectName: "settings-keep-screen-on-row"
                icon.name: "monitor"
                text: Tr.settings.keepScreenOn
                setting: Settings.keepScreenOn
            }
            SettingsRow {
                objectName: "settings-read-aloud-row"
                icon.name: "volume-2"
                text: Tr.settings.readAloud
                value: page.model.state.wordVoice
                onClicked: Nav.push("/settings/read-aloud")
            }
            SettingsRow {
                objectName: "settings-ai-model-row"
                icon.name: "sparkles"
                text: Tr.settings.aiAssistant
                value: {
                    const assistant = page.model.assistant.state
                    if (assistant.gate === AiSetup.Intro) return Tr.common.off
                    if (assistant.gate !== AiSetup.Chat) return Tr.settings.aiStatusKeyNeeded
                    return assistant.provider === AiSetup.Claude
                        ? Tr.aiSetup.engineClaude
                        : Tr.aiSetup.engineOpenAi
                }
                last: true
                onClicked: Nav.push("/settings/ai-model")
            }
        }
        SettingsRow {
            objectName: "settings-manual"
            TourAnchor.identifier: "settings.manual"
            icon.name: "circle-question-mark"
            text: Tr.manual.title
            onClicked: Nav.push("/settings/manual")
        }
        SettingsRow {
            objectName: "settings-about"
            icon.name: "info"
            text: Tr.settings.about
            onClicked: Nav.push("/settings/about")
        }
        SettingsRow {
            objectName: "settings-danger-zone"
            icon.name: "triangle-alert"
            text: Tr.settings.dangerZone
            destructive: true
            last: true
            onClicked: Nav.push("/settings/danger-zone")
        }
    }
}
