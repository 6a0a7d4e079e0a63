pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Settings.Assistant

/// Values in two columns.
Rectangle {
    id: grid
    // each with `key`, `icon`, `value`, `label`, and optionally `ink`
    property var cells: []

    width: parent ? parent.width : implicitWidth
    height: flow.height
    radius: 12
    color: Theme.cardSurface
    border { width: 1; color: Theme.outline }
    Flow {
        id: flow
        width: parent.width
        Repeater {
            model: grid.cells.length       // keeps the delegates when a value changes
            Item {
                id: cell
                required property int index
                readonly property var stat: grid.cells[index] ?? {}
                readonly property bool alone: index === grid.cells.length - 1 && index % 2 === 0
                objectName: stat.key ?? ""
                width: alone ? flow.width : flow.width / 2
                height: 14 + figure.height + 4 + name.height + 16
                Accessible.role: Accessible.StaticText
                Accessible.name: name.text + " " + figure.text
                Rectangle {
                    visible: cell.index > 1
                    width: parent.width
                    height: 1
                    color: Theme.outline
                }
                Rectangle {
                    visible: cell.index % 2
                    width: 1
                    height: parent.height
                    color: Theme.outline
                }
                Icon {
                    x: 20
                    anchors.verticalCenter: figure.verticalCenter
                    name: cell.stat.icon ?? ""
                    color: cell.stat.ink ?? Theme.accent
                }
                component Line: Label {
                    x: 50
                    width: parent.width - x - 16
                    elide: Text.ElideRight
                    Accessible.ignored: true
                }
                Line { id: figure; y: 14; text: cell.stat.value ?? ""; font: Theme.titleLarge }
                Line {
                    id: name
                    y: 18 + figure.height
                    text: cell.stat.label ?? ""
                    font: Theme.bodySmall
                    color: Theme.mutedForeground
                }
            }
        }
    }
}
