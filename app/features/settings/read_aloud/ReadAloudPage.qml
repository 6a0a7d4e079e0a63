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
        options: Array.from([1, 2, 3], times => ({
            value: times,
            label: Tr.settings.listenRepeatsUnit(times),
            key: prefix + times
        }))
    }
    component CharacterPicker: PickerRow {
        readonly property int chosen:
            Array.from(page.model.characters.voices, page.characterId).indexOf(current)
        value: Array.from(page.model.characters.voices)[chosen]?.name ?? Tr.settings.voiceOs
        options: [{ value: "", label: Tr.settings.voiceOs, key: "read-aloud-option-os" },
                  ...Array.from(page.model.characters.voices, page.characterOption)]
    }
    component Voices: Column {
        id: voices
        property VoicePackModel pack
        width: parent ? parent.width : implicitWidth
        topPadding: 8
        Repeater {
            id: rows
            model: voices.pack.voices
            VoiceRow {
                required property int index
                required property packVoice modelData
                pack: voices.pack
                voice: modelData
                last: index === rows.count - 1
            }
        }
    }
    component Credit: Paragraph { font: Theme.labelSmall; color: Theme.mutedForeground }

    ScrollColumn {
        id: list
        anchors.fill: parent
        focus: true
        topPadding: 8
        bottomPadding: 24

        SettingsSection {
            readonly property bool due: page.model.characters.state.phase === VoicePackPhase.Ready
            property bool opened: false
            TourAnchor.identifier: "read-aloud.voices"
            visible: due
            Component.onCompleted: opened = true
            // the buttons of the pack stay under the pointer when its download ends
            onDueChanged: {
                if (opened) list.contentY = Math.max(0, list.contentY + (due ? height : -height))
            }
            title: Tr.settings.voiceSection
            CharacterPicker {
                objectName: "read-aloud-voice-word"
                text: Tr.settings.voiceWord
                setting: Settings.voices.word
            }
            CharacterPicker {
                objectName: "read-aloud-voice-example"
                text: Tr.settings.voiceExample
                last: true
                setting: Settings.voices.example
            }
        }
        SettingsSection {
            title: Tr.settings.meaningVoiceSection
            PickerRow {
                objectName: "read-aloud-meaning-voice"
                text: Tr.settings.meaningVoice
                description: page.model.state.korean ? "" : Tr.settings.meaningVoiceHintAndroid
                last: true
                enabled: page.model.state.choosesVoice
                current: enabled ? page.model.state.voice : ""
                readonly property string none: page.model.state.korean
                    ? Tr.settings.voiceOs
                    : Tr.settings.meaningVoiceAuto
                readonly property int chosen:
                    Array.from(page.model.state.voices, page.voiceId).indexOf(current)
                value: Array.from(page.model.state.voices)[chosen]?.name ?? none
                options: [
                    { value: "", label: none, key: "meaning-voice-auto" },
                    ...Array.from(page.model.state.voices, page.optionOf)
                ]
                onPicked: id => page.model.chooseVoice(id)
            }
        }
        SettingsSection {
            title: Tr.settings.listenSection
            PickerRow {
                objectName: "listen-session-word-count"
                text: Tr.settings.listenSessionWordCount
                value: current
                setting: Settings.listen.sessionWordCount
                options: Array.from([10, 15, 20, 30, 50], words => ({
                    value: words,
                    label: words.toString(),
                    key: "listen-session-" + words
                }))
            }
            Repeats {
                objectName: "listen-word-repeats"
                text: Tr.settings.listenWordRepeats
                prefix: "listen-word-repeats-"
                setting: Settings.listen.wordRepeats
            }
            Repeats {
                objectName: "listen-meaning-repeats"
                text: Tr.settings.listenMeaningRepeats
                prefix: "listen-meaning-repeats-"
                setting: Settings.listen.meaningRepeats
            }
            Repeats {
                objectName: "listen-example-repeats"
                text: Tr.settings.listenExampleRepeats
                prefix: "listen-example-repeats-"
                setting: Settings.listen.exampleRepeats
            }
            PickerRow {
                objectName: "listen-speech-rate"
                text: Tr.settings.listenSpeechRate
                description: Tr.settings.listenSpeechRateHint
                value: current.toFixed(2)
                setting: Settings.listen.speechRate
                options: Array.from([0.35, 0.45, 0.55, 0.65], rate => ({
                    value: rate,
                    label: rate.toFixed(2),
                    key: "listen-rate-" + rate
                }))
            }
            PickerRow {
                objectName: "listen-gap-seconds"
                text: Tr.settings.listenGapSeconds
                value: Tr.settings.listenGapUnit(current)
                last: true
                setting: Settings.listen.gapSeconds
                options: Array.from([0.5, 1, 1.5, 2, 3], seconds => ({
                    value: seconds,
                    label: Tr.settings.listenGapUnit(seconds),
                    key: "listen-gap-" + seconds.toFixed(1)
                }))
            }
        }
        SectionOverline { text: Tr.settings.voiceCharacters }
        Gap { height: 8 }
        PackCard {
            TourAnchor.identifier: "read-aloud.character"
            pack: page.model.characters
            key: "read-aloud-pack"
            description: Tr.settings.voiceCharactersDesc
            downloadSize: "80MB"
        }
        Voices { pack: page.model.characters }
        Gap { height: 24 }
        SectionOverline { text: Tr.settings.koreanPackSection }
        Gap { height: 8 }
        PackCard {
            pack: page.model.koreans
            key: "read-aloud-korean-pack"
            description: Tr.settings.koreanPackDesc
            downloadSize: "146MB"
        }
        Voices { pack: page.model.koreans }
        Gap { height: 24 }
        Credit { text: Tr.settings.voiceCredit }
        Credit {
            objectName: "read-aloud-credit"
            text: Array.from(page.model.characters.voices, page.creditOf).join("  ·  ")
        }
        Credit { text: "Open JTalk v1.11.1 · VOICEVOX CORE 0.16.4" }
        Credit { objectName: "read-aloud-korean-credit"; text: Tr.settings.koreanVoiceCredit }
        Credit {
            text: "Open JTalk · eSpeak NG · HTS Voice Mei, Nagoya Institute of Technology, CC BY 3.0"
        }
    }

    function characterId(voice: packVoice): string { return voice.id }
    function voiceId(voice: voiceOption): string { return voice.id }
    function characterOption(voice: packVoice): var {
        return { value: voice.id, label: voice.name, key: "read-aloud-option-" + voice.key }
    }
    function creditOf(voice: packVoice): string { return "VOICEVOX:" + voice.ownName }
    function optionOf(voice: voiceOption): var {
        const quality = page.model.state.korean
            ? ""
            : " · "
                + (
                    voice.enhanced
                        ? Tr.settings.voiceQualityEnhanced
                        : Tr.settings.voiceQualityStandard
                )
        return { value: voice.id, label: voice.name + quality, key: "meaning-voice-" + voice.id }
    }
}
