import QtQuick
import Quelta.Settings.Assistant

/// A value in a `StatGrid`. The last one has both columns if it would be alone.
Item {
    id: stat
    property alias icon: icon.name
    property alias ink: icon.color
    property alias value: figure.text
    property alias label: name.text
    readonly property int index: Positioner.index
    readonly property bool alone: Positioner.isLastItem && index % 2 === 0

    width: parent ? parent.width / (alone ? 1 : 2) : 0
    height: 14 + figure.height + 4 + name.height + 16
    Accessible.role: Accessible.StaticText
    Accessible.name: name.text + " " + figure.text
    Divider { visible: stat.index > 1 }
    Divider { visible: stat.index % 2; width: thickness; height: parent.height }
    Icon { id: icon; x: 20; anchors.verticalCenter: figure.verticalCenter; color: Theme.accent }
    component Line: Label {
        x: 50
        width: parent.width - x - 16
        elide: Text.ElideRight
        Accessible.ignored: true
    }
    Line { id: figure; y: 14; font: Theme.titleLarge }
    Line { id: name; y: 18 + figure.height; font: Theme.bodySmall; color: Theme.mutedForeground }
}
