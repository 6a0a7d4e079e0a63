import Quelta.Kit
import QtQuick

/// Displays tooltips, above everything else in the window.
Item {
    id: layer
    readonly property Item control: Tips.control
    property bool rested: false
    onControlChanged: rested = false
    Timer {
        interval: 500
        running: layer.control && !layer.rested
        onTriggered: layer.rested = true
    }

    Rectangle {
        id: tip
        objectName: "tip"
        readonly property rect under: visible
            ? layer.mapFromItem(layer.control, 0, 0, layer.control.width, layer.control.height)
            : Qt.rect(0, 0, 0, 0)
        readonly property real below: under.y + under.height + 6
        visible: layer.rested && layer.control && layer.control.visible
        x: Math.round(
            Math.max(8, Math.min(under.x + (under.width - width) / 2, layer.width - width - 8))
        )
        y: Math.round(below + height + 8 <= layer.height ? below : under.y - 6 - height)
        width: label.width + 16
        height: label.height + 10
        radius: 6
        color: Theme.dark ? Theme.outlineVariant : Theme.ink
        Label {
            id: label
            x: 8
            y: 5
            width: Math.min(implicitWidth, 320)
            wrapMode: Text.Wrap
            text: Tips.text
            font: Theme.labelLarge
            color: Theme.primaryInk
            Accessible.ignored: true
        }
        NumberAnimation on opacity { running: tip.visible; from: 0; to: 1; duration: Theme.quick }
    }
}
