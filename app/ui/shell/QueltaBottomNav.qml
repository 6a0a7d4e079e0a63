pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Shell

// Floating tab bar for narrow windows.
Item {
    id: bar
    required property var tabs
    required property int current
    signal pressed(int tab)
    implicitHeight: 56 + 8

    Rectangle {
        x: 16; width: parent.width - 32; height: 56; radius: 28
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        Shadow { radius: 28; blur: 16; strength: 0.08 }
        Row {
            anchors.fill: parent
            Repeater {
                model: bar.tabs.length
                NavCell {
                    required property int index
                    readonly property var tab: bar.tabs[index]
                    width: parent.width / bar.tabs.length
                    height: parent.height
                    icon.name: tab.icon
                    text: tab.label
                    count: tab.count ?? 0
                    current: index === bar.current
                    TourAnchor.identifier: bar.visible && tab.anchor || ""
                    onClicked: bar.pressed(index)
                }
            }
        }
    }
}
