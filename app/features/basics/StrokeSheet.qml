import QtQuick
import Quelta.Basics

/// Stroke order of a kana.
QueltaSheet {
    id: sheet
    property kana kana

    tall: true
    Accessible.name: sheet.kana.text + ", " + Tr.basics.strokeOrder
    onRejected: Nav.pop()

    Paragraph {
        horizontalAlignment: Text.AlignHCenter
        text: sheet.kana.text
        font: Theme.face(42, 500, 0)
    }
    Gap { height: 4 }
    Paragraph {
        horizontalAlignment: Text.AlignHCenter
        text: Tr.korean ? sheet.kana.hangul : sheet.kana.romaji
        font: Theme.titleSmall
        color: Theme.mutedForeground
    }
    Gap { visible: sheet.kana.strokes; height: 16 }
    Rectangle {
        visible: sheet.kana.strokes
        anchors.horizontalCenter: parent.horizontalCenter
        width: 272
        height: 272
        radius: 12
        color: "transparent"
        border { width: 1; color: Theme.outline }
        Image {
            objectName: "stroke-svg-" + sheet.kana.text
            anchors.centerIn: parent
            width: 240
            height: 240
            sourceSize { width: 240; height: 240 }
            source: sheet.kana.strokes
                ? "image://drawing/" + sheet.kana.strokes + "?ink=" + Theme.ink.toString().slice(1)
                : ""
        }
    }
    Gap { visible: sheet.kana.advice; height: 16 }
    Paragraph {
        visible: text
        horizontalAlignment: Text.AlignHCenter
        leading: 1.4
        text: Tr.basics.strokeDirection[sheet.kana.advice] ?? ""
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
}
