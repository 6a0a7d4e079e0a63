pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Quiz

/// A card that was answered earlier today.
Item {
    id: body
    required property quizHistoryCardResponse card
    readonly property wordResponse word: card.word
    readonly property string key: "quiz-prior-word-" + word.id
    property reviewSnapshot noSnapshot
    readonly property reviewSnapshot snapshot: card.snapshot ?? noSnapshot

    ReplayNote { visible: !replay.count; anchors { bottom: parent.bottom; bottomMargin: 20 } }
    StudyCard {
        visible: !body.snapshot.example && !body.snapshot.writing
        tapKey: body.key
        width: parent.width
        height: parent.height - 44
        frame: parent.height
        corner: 16
        wordId: body.word.id
        term: body.word.term
        reading: body.word.reading
        meaning: body.word.meaning
        notes: body.word.notes ?? ""
        leech: body.word.leech
        revealed: true
    }
    Repeater {
        model: body.snapshot.example ? 1 : 0
        ExampleSnapshotReplay {
            width: body.width
            height: body.height - 44
            snapshot: body.snapshot.example ?? none
            translation: body.word.meaning
            reading: body.word.reading
        }
    }
    Repeater {
        id: replay
        model: body.snapshot.writing && !body.snapshot.example ? 1 : 0
        ScrollArea {
            id: view
            anchors.fill: parent
            corner: 16
            contentHeight: Math.max(height, column.height + 48)
            Column {
                id: column
                x: Math.round((view.width - width) / 2)
                y: Math.max(24, Math.round((view.height - height) / 2) - 20)
                width: Math.min(view.width - 40, 520)
                component Line: Paragraph { horizontalAlignment: Text.AlignHCenter }
                WritingSnapshotReplay { snapshot: body.snapshot.writing ?? none }
                Gap { height: 36 }
                Column {
                    objectName: body.key
                    width: parent.width
                    Line {
                        text: body.word.reading
                        font: Theme.titleMedium
                        color: Theme.mutedForeground
                    }
                    Gap { height: 4 }
                    KanjiText {
                        width: parent.width
                        horizontalAlignment: Text.AlignHCenter
                        text: body.word.term
                        font: Theme.face(42, 500, 0)
                    }
                    Gap { height: 16 }
                    Line { text: body.word.meaning; font: Theme.bodyLarge; color: Theme.accent }
                }
                Gap { height: 36 }
                ReplayNote { }
            }
        }
    }
}
