import QtQuick
import Quelta.Listen

/// The word that is being read, in large type.
CardNavFrame {
    id: frame
    required property ListenSession model
    readonly property listenSessionState session: model.state
    property listenCard none
    readonly property listenCard card: session.current ?? none
    property exampleSentence noExample
    readonly property exampleSentence example: card.example ?? noExample
    readonly property int place: session.index
    readonly property bool low: Theme.isLow(height)
    // reset for each card
    onPlaceChanged: sentence.revealed = true

    hasPrevious: session.index > 0
    hasNext: true
    onPrevious: model.skipPrevious()
    onNext: model.skipNext()

    Rectangle {
        anchors.fill: parent
        radius: 16
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        Shadow { radius: 16; blur: 16; strength: 0.08 }
    }
    ScrollArea {
        id: view
        anchors {
            top: parent.top
            bottom: errorNote.visible ? errorNote.top : parent.bottom
            margins: 1
        }
        width: parent.width
        contentHeight: Math.max(height, column.y + column.height + 24)
        Column {
            id: column
            x: Math.round((view.width - width) / 2)
            y: Math.max(frame.low ? 8 : 22, Math.round((frame.height - height) * 0.45))
            width: Math.min(view.width - 112, Theme.forText(560))

            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                width: phase.x + phase.width + 14
                height: Theme.forText(32)
                radius: height / 2
                color: Theme.fade(Theme.accent, 0.12)
                Icon {
                    x: 12
                    anchors.verticalCenter: parent.verticalCenter
                    name: "volume-2"
                    color: Theme.accent
                }
                Label {
                    id: phase
                    objectName: "listen-phase"
                    x: 36
                    anchors.verticalCenter: parent.verticalCenter
                    text: [
                        Tr.listen.phaseWord, Tr.listen.phaseMeaning, Tr.listen.phaseExample,
                        Tr.listen.complete
                    ][frame.session.phase]
                    font: Theme.face(14, 600, 0)
                    color: Theme.accent
                }
            }
            Gap { height: frame.low ? 8 : 24 }
            KanjiText {
                objectName: "listen-term"
                width: parent.width
                horizontalAlignment: Text.AlignHCenter
                text: frame.card.word.term
                font: Theme.wordFace(text, width, frame.low ? 32 : 40, frame.low ? 42 : 72)
            }
            Gap { height: 20 }
            Paragraph {
                horizontalAlignment: Text.AlignHCenter
                text: frame.card.word.meaning
                font: Theme.face(22, 500, 0)
                color: Theme.accent
                leading: 1.4
            }
            Gap { height: 36 }
            WordExampleCard {
                id: sentence
                visible: frame.example.sentence
                revealed: true
                spoken: false
                text: frame.example.sentence
                reading: frame.example.reading ?? ""
                meaning: frame.example.meaning ?? ""
                size: 18
            }
        }
    }
    Paragraph {
        id: errorNote
        objectName: "listen-speak-failed"
        visible: frame.session.speakFailed || frame.session.outputMissing
        anchors { bottom: parent.bottom; horizontalCenter: parent.horizontalCenter }
        width: column.width
        topPadding: frame.low ? 4 : 12
        bottomPadding: frame.low ? 8 : 16
        horizontalAlignment: Text.AlignHCenter
        text: frame.session.outputMissing ? Tr.listen.outputMissing : Tr.listen.speakFailed
        font: Theme.bodySmall
        color: Theme.mutedForeground
        Announcement { text: errorNote.text }
    }
}
