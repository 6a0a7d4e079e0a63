import QtQuick
import Quelta.Settings

QueltaPage {
    title: Tr.settings.openSource

    /// A bundled component with its licence.
    component Shipped: SettingsRow {
        property string folder
        onClicked: sheet.open("Settings/LicenceSheet", {
            title: text,
            text: Licences.textOf(folder)
        })
        SheetOpener { id: sheet }
    }
    /// A component of the system.
    component Found: SettingsRow {
        property url address
        outside: true
        onClicked: Qt.openUrlExternally(address)
    }
    ScrollColumn {
        anchors.fill: parent
        focus: true
        topPadding: 8
        bottomPadding: 24

        Shipped {
            objectName: "licence-fonts"
            text: "Pretendard JP"
            value: "SIL OFL 1.1"
            folder: "fonts"
        }
        Shipped { objectName: "licence-icons"; text: "Lucide"; value: "ISC"; folder: "icons" }
        Shipped {
            objectName: "licence-handwriting"
            text: "KanjiVG, EDICT"
            value: "CC BY-SA 3.0"
            folder: "handwriting"
        }
        Shipped {
            objectName: "licence-voices"
            text: "HTS Voice Mei"
            value: "CC BY 3.0"
            folder: "voices"
        }
        Shipped {
            objectName: "licence-onnx"
            text: "ONNX Runtime, PaddleOCR"
            value: "MIT, Apache 2.0"
            folder: "onnx"
        }
        Shipped {
            objectName: "licence-formulas"
            text: "MathJax"
            value: "Apache 2.0"
            folder: "formulas"
        }
        Found { text: "Qt"; value: "LGPL 3.0"; address: "https://doc.qt.io/qt-6/lgpl.html" }
        Found { text: "libcurl"; value: "curl"; address: "https://curl.se/docs/copyright.html" }
        Found {
            text: "libarchive"
            value: "BSD 2-Clause"
            address: "https://github.com/libarchive/libarchive/blob/master/COPYING"
        }
        Found { text: "ICU"; value: "Unicode"; address: "https://www.unicode.org/license.txt" }
        Found {
            text: "MD4C"
            value: "MIT"
            address: "https://github.com/mity/md4c/blob/master/LICENSE.md"
        }
        Found {
            text: "PulseAudio"
            value: "LGPL 2.1"
            address: "https://www.freedesktop.org/wiki/Software/PulseAudio/"
        }
        Found {
            text: "Tesseract"
            value: "Apache 2.0"
            address: "https://github.com/tesseract-ocr/tesseract"
        }
        Found {
            text: "Open JTalk"
            value: "BSD 3-Clause"
            address: "https://open-jtalk.sourceforge.net"
        }
        Found {
            text: "eSpeak NG"
            value: "GPL 3.0"
            address: "https://github.com/espeak-ng/espeak-ng"
            last: true
        }
    }
}
