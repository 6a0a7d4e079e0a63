pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Basics

/// Table of kana with readings. All tables have the same cell width.
Rectangle {
    id: table
    property kanaGrid grid
    signal picked(kana kana)

    readonly property real cellWidth: (parent.width - 1) / 5
    readonly property int rows: Math.ceil(grid.cells.length / Math.max(1, grid.columns))
    function edge(column: int): int { return Math.round(column * cellWidth) }
    readonly property int cellHeight: Math.max(
        54, Theme.titleMedium.pixelSize + Theme.labelSmall.pixelSize + 26
    )
    width: edge(grid.columns) + 1
    height: rows * cellHeight + 1
    radius: 8
    color: Theme.cardSurface
    border { width: 1; color: Theme.outline }

    Repeater {
        model: Math.max(0, table.grid.columns - 1)
        Rectangle {
            required property int index
            x: table.edge(index + 1)
            width: 1
            height: table.height
            color: Theme.outline
        }
    }
    Repeater {
        model: Math.max(0, table.rows - 1)
        Divider {
            required property int index
            y: (index + 1) * table.cellHeight
            width: table.width
        }
    }
    Repeater {
        model: table.grid.cells
        Pressable {
            id: cell
            required property kana modelData
            required property int index
            readonly property int column: index % table.grid.columns
            readonly property string reading: Tr.korean ? modelData.hangul : modelData.romaji

            objectName: "kana-cell-" + modelData.text
            visible: modelData.text
            x: table.edge(column)
            y: Math.floor(index / table.grid.columns) * table.cellHeight
            width: table.edge(column + 1) - x + 1
            height: table.cellHeight + 1
            text: modelData.text + " " + reading
            onClicked: table.picked(modelData)

            background: Item {
                StateTint { anchors.margins: 1; control: cell; radius: 7 }
                FocusRing { anchors.margins: 0; visible: cell.ringed }
            }
            contentItem: Item {
                Column {
                    anchors.centerIn: parent
                    spacing: 2
                    Label {
                        anchors.horizontalCenter: parent.horizontalCenter
                        text: cell.modelData.text
                        font: Theme.titleMedium
                        Accessible.ignored: true
                    }
                    Label {
                        anchors.horizontalCenter: parent.horizontalCenter
                        text: cell.reading
                        font: Theme.labelSmall
                        color: Theme.mutedForeground
                        Accessible.ignored: true
                    }
                }
            }
        }
    }
}
