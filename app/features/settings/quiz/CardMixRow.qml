import QtQuick
import Quelta.Settings.Quiz

/// Percentage of a question type with the resulting number of cards. The background shows the
/// percentage as a bar.
PickerRow {
    id: row
    property string prefix
    property int share
    property int drawn: share           // by the bar
    property int cards
    property int most: 100              // maximum of the selectable values

    objectName: prefix + "-row"
    value: Tr.settings.quiz.cardMixShare(cards, share)
    last: true
    current: share
    options: Array.from({ length: leads ? Math.floor(most / 5) + 1 : 0 }, (nothing, place) => ({
        value: 5 * place,
        label: 5 * place + "%",
        key: prefix + "-" + 5 * place
    }))

    Rectangle {
        y: row.height - height
        width: row.width
        height: 3
        radius: 1.5
        color: Theme.subtleFill
    }
    Rectangle {
        y: row.height - height
        width: row.width * Math.min(row.drawn, 100) / 100
        height: 3
        radius: 1.5
        color: Theme.accent
    }
}
