pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Cards

/// Information about a kanji.
Column {
    id: control
    required property kanjiCardState card
    signal reported()
    readonly property bool loaded: card.status === KanjiCardStatus.Loaded
    function spoken(one: kanjiReading): string { return one.reading + " " + one.meaning }

    width: Math.min(Theme.forText(288), Window.width - 16)
    padding: 16
    topPadding: 12
    objectName: "kanji-card"

    Item {
        width: parent.width - 32
        height: Math.max(kanji.height, facts.y + facts.height)
        // Orca omits texts of less than three words from a dialog, so this says them all
        Announcement {
            text: Array.from(control.card.onReadings, control.spoken)
                .concat(Array.from(control.card.kunReadings, control.spoken))
                .join(", ")
        }
        Label { id: kanji; text: control.card.kanji; font: Theme.face(36, 500, 0) }
        Label {
            id: facts
            anchors { left: kanji.right; leftMargin: 8; right: flag.left; baseline: kanji.baseline }
            wrapMode: Text.Wrap
            font: Theme.bodySmall
            color: Theme.mutedForeground
            text: Array.from([
                control.card.jlptLevel === null ? "" : Tr.kanji.jlpt(control.card.jlptLevel),
                control.card.strokeCount === null ? "" : Tr.kanji.strokes(control.card.strokeCount)
            ]).filter(part => part).join(" · ")
        }
        QueltaButton {
            id: flag
            objectName: "kanji-card-report-data"
            visible: control.loaded
            // aligns the icon, not its button, with the text
            anchors { right: parent.right; rightMargin: -6; verticalCenter: parent.verticalCenter }
            kind: QueltaButton.GhostCompact
            size: 28
            text: Tr.dataError.action
            icon.name: "flag"
            icon.width: 16
            icon.color: Theme.mutedForeground
            onClicked: control.reported()
        }
    }
    Label {
        objectName: "kanji-card-message"
        visible: !control.loaded
        topPadding: 8
        font: Theme.bodySmall
        color: Theme.mutedForeground
        text: control.card.status === KanjiCardStatus.Loading ? Tr.kanji.loading
            : control.card.status === KanjiCardStatus.NoData ? Tr.kanji.noData
            : Tr.kanji.error
    }
    Readings { label: Tr.kanji.onReading; readings: control.card.onReadings }
    Readings { label: Tr.kanji.kunReading; readings: control.card.kunReadings }

    component Readings: Column {
        id: section
        property string label
        property list<kanjiReading> readings
        visible: readings.length
        width: parent.width - 32
        topPadding: 12
        spacing: 6
        SectionOverline { text: section.label }
        Repeater {
            model: section.readings
            Item {
                id: line
                required property kanjiReading modelData
                width: section.width
                height: Math.max(reading.height, meaning.height)
                Label {
                    id: reading
                    Accessible.ignored: true
                    text: line.modelData.reading
                    width: Math.min(implicitWidth, parent.width)
                    wrapMode: Text.Wrap
                }
                Label {
                    id: meaning
                    Accessible.ignored: true
                    anchors {
                        left: reading.right
                        leftMargin: 8
                        right: parent.right
                        baseline: reading.baseline
                    }
                    wrapMode: Text.Wrap
                    text: line.modelData.meaning
                    font: Theme.bodySmall
                    color: Theme.mutedForeground
                }
            }
        }
    }
}
