import QtQuick
import Quelta.Settings

QueltaPage {
    title: Tr.settings.dataSources

    ScrollColumn {
        anchors.fill: parent
        focus: true
        topPadding: 8
        bottomPadding: 32
        spacing: 24

        Paragraph {
            text: Tr.settings.dataSourcesIntro
            font: Theme.bodySmall
            leading: 1.5
            color: Theme.mutedForeground
        }

        DataSource {
            objectName: "data-source-jmdict"
            title: "EDICT"
            text: Tr.settings.dataSourceEdictBody
            licence: "CC BY-SA 4.0"
            terms: "https://creativecommons.org/licenses/by-sa/4.0/"
            address: "https://www.edrdg.org/jmdict/edict.html"
        }
        DataSource {
            objectName: "data-source-kanjidic"
            title: "KANJIDIC"
            text: Tr.settings.dataSourceKanjiBody
            licence: "CC BY-SA 4.0"
            terms: "https://creativecommons.org/licenses/by-sa/4.0/"
            address: "https://www.edrdg.org/wiki/index.php/KANJIDIC_Project"
        }
        Rectangle {
            objectName: "data-source-edrdg-notice"
            width: parent.width
            height: notice.height + 32
            radius: 12
            color: Theme.fade(Theme.accent, Theme.dark ? 0.12 : 0.08)
            Column {
                id: notice
                x: 16
                y: 16
                width: parent.width - 32
                spacing: 8
                Paragraph {
                    text: Tr.settings.dataSourceEdrdgNotice
                    font: Theme.bodySmall
                    leading: 1.5
                }
                PolicyLink {
                    text: "EDRDG licence"
                    address: "https://www.edrdg.org/edrdg/licence.html"
                    height: Theme.forText(24)
                }
            }
        }
        DataSource {
            objectName: "data-source-hanabira"
            title: Tr.settings.dataSourceGrammarTitle
            text: Tr.settings.dataSourceGrammarBody
            licence: "Creative Commons"
            terms: "https://hanabira.org"
            address: "https://hanabira.org"
        }
        DataSource {
            objectName: "data-source-kanjivg"
            title: "KanjiVG · Ulrich Apel"
            text: Tr.settings.dataSourceStrokesBody
            licence: "CC BY-SA 3.0"
            terms: "https://creativecommons.org/licenses/by-sa/3.0/"
            address: "https://kanjivg.tagaini.net"
        }
        DataSource {
            objectName: "data-source-mei"
            title: "HTS Voice Mei · Nagoya Institute of Technology"
            text: Tr.settings.dataSourceVoiceBody
            licence: "CC BY 3.0"
            terms: "https://creativecommons.org/licenses/by/3.0/"
            address: "http://www.mmdagent.jp/"
        }
        DataSource {
            objectName: "data-source-supertonic"
            title: Tr.settings.dataSourceKoreanTitle
            text: Tr.settings.dataSourceKoreanBody
            licence: "OpenRAIL-M"
            terms: "https://www.licenses.ai"
            address: "https://github.com/supertone-inc/supertonic"
        }
        DataSource {
            objectName: "data-source-huggingface"
            title: Tr.settings.dataSourceHuggingFaceTitle
            text: Tr.settings.koreanPackDisclosure
        }
        DataSource {
            objectName: "data-source-pretendard"
            title: "Pretendard JP · Kil Hyung-jin"
            text: Tr.settings.dataSourceFontBody
            licence: "SIL OFL 1.1"
            terms: "https://openfontlicense.org"
            address: "https://github.com/orioncactus/pretendard"
        }
        DataSource {
            objectName: "data-source-lucide"
            title: "Lucide"
            text: Tr.settings.dataSourceIconsBody
            licence: "ISC"
            terms: "https://lucide.dev/license"
            address: "https://lucide.dev"
        }
    }
}
