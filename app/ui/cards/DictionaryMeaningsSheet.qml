pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Cards

QueltaSheet {
    id: sheet
    property var meanings: []

    title: Tr.wordDetail.dictionaryMeaning
    spacing: 8
    onRejected: Nav.pop()
    Repeater {
        model: sheet.meanings
        Rectangle {
            id: row
            required property string modelData
            required property int index
            width: parent ? parent.width : 0
            height: Math.max(46, meaning.height + 24)
            radius: 12
            color: Theme.subtleFill
            MarkChip {
                id: number
                x: 12
                anchors.verticalCenter: parent.verticalCenter
                text: row.index + 1
            }
            Paragraph {
                id: meaning
                x: number.x + number.width + 12
                width: row.width - x - 12
                anchors.verticalCenter: parent.verticalCenter
                text: row.modelData
                font: Theme.bodyLarge
            }
        }
    }
}
