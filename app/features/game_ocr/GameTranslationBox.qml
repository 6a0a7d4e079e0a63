import QtQuick
import Quelta.GameOcr

/// Frame of the translation, like that of the text.
FieldFrame {
    id: box
    required property GameVocabulary vocabulary
    property bool on: false
    width: parent ? parent.width : implicitWidth
    ScrollArea {
        anchors.fill: parent
        contentHeight: text.height + 20
        GameTranslationView {
            id: text
            objectName: "game-ocr-translation-field"
            x: 14
            y: 10
            width: parent.width - 28
            vocabulary: box.vocabulary
            placeholder: box.on ? Tr.gameOcr.translationWaiting : Tr.gameOcr.translationOff
        }
    }
}
