pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Settings

QueltaPage {
    id: page
    required property ReadAloudSettings model

    title: Tr.settings.readAloud

    component Repeats: PickerRow {
        property string prefix
        value: Tr.settings.listenRepeatsUnit(current)
        options: Array.from([1, 2, 3], times => ({ value: times, label: Tr.settings.listenRepeatsUnit(times), key: prefix + times }))
    }
    ScrollColumn {
        anchors.fill: parent
        topPadding: 8
        bottomPadding: 24

        SettingsSection {
            title: Tr.settings.meaningVoiceSection
            PickerRow {
                objectName: "read-aloud-meaning-voice"
                text: Tr.settings.meaningVoice
                description: Tr.settings.meaningVoiceHintAndroid
                last: true
                enabled: page.model.state.choosesVoice
                current: enabled ? page.model.state.voice : ""
                value: !enabled ? Tr.settings.voiceOs : Array.from(page.model.state.voices).find(voice => voice.id === current)?.name ?? Tr.settings.meaningVoiceAuto
                options: enabled ? [{ value: "", label: Tr.settings.meaningVoiceAuto, key: "meaning-voice-auto" }, ...Array.from(page.model.state.voices, page.optionOf)]
                                 : [{ value: "", label: Tr.settings.voiceOs, key: "" }]
                onPicked: id => page.model.chooseVoice(id)
            }
        }
        SettingsSection {
            title: Tr.settings.listenSection
            PickerRow {
                objectName: "listen-session-word-count"
                text: Tr.settings.listenSessionWordCount
                value: current
                current: page.model.state.sessionWordCount
                options: Array.from([10, 15, 20, 30, 50], words => ({ value: words, label: words.toString(), key: "listen-session-" + words }))
                onPicked: words => page.model.setSessionWordCount(words)
            }
            Repeats {
                objectName: "listen-word-repeats"
                text: Tr.settings.listenWordRepeats
                prefix: "listen-word-repeats-"
                current: page.model.state.wordRepeats
                onPicked: times => page.model.setWordRepeats(times)
            }
            Repeats {
                objectName: "listen-meaning-repeats"
                text: Tr.settings.listenMeaningRepeats
                prefix: "listen-meaning-repeats-"
                current: page.model.state.meaningRepeats
                onPicked: times => page.model.setMeaningRepeats(times)
            }
            Repeats {
                objectName: "listen-example-repeats"
                text: Tr.settings.listenExampleRepeats
                prefix: "listen-example-repeats-"
                current: page.model.state.exampleRepeats
                onPicked: times => page.model.setExampleRepeats(times)
            }
            PickerRow {
                objectName: "listen-speech-rate"
                text: Tr.settings.listenSpeechRate
                value: current.toFixed(2)
                current: page.model.state.speechRate
                options: Array.from([0.35, 0.45, 0.55, 0.65], rate => ({ value: rate, label: rate.toFixed(2), key: "listen-rate-" + rate }))
                onPicked: rate => page.model.setSpeechRate(rate)
            }
            PickerRow {
                objectName: "listen-gap-seconds"
                text: Tr.settings.listenGapSeconds
                value: Tr.settings.listenGapUnit(current)
                last: true
                current: page.model.state.gapSeconds
                options: Array.from([0.5, 1, 1.5, 2, 3], seconds => ({ value: seconds, label: Tr.settings.listenGapUnit(seconds), key: "listen-gap-" + seconds.toFixed(1) }))
                onPicked: seconds => page.model.setGapSeconds(seconds)
            }
        }
        Paragraph { objectName: "read-aloud-credit"; text: "Open JTalk · eSpeak NG · HTS Voice Mei, Nagoya Institute of Technology, CC BY 3.0"; font: Theme.labelSmall; color: Theme.mutedForeground }
    }

    function optionOf(voice: var): var {
        const quality = voice.enhanced ? Tr.settings.voiceQualityEnhanced : Tr.settings.voiceQualityStandard
        return { value: voice.id, label: voice.name + " · " + quality, key: "meaning-voice-" + voice.id }
    }
}
