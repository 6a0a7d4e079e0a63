pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Shell

// Tab bar for wide windows.
Rectangle {
    id: bar
    required property var tabs
    required property int current
    signal pressed(int tab)
    color: Theme.cardSurface

    Rectangle { anchors.right: parent.right; width: 1; height: parent.height; color: Theme.outline }
    AuthLogo { x: 24; y: 40; width: 152 }
    Column {
        x: 16; y: 101; width: parent.width - 32; spacing: 8
        Repeater {
            model: bar.tabs.length      // keeps the delegates when a text or number changes
            SidebarButton {
                required property int index
                readonly property var tab: bar.tabs[index]
                objectName: tab.key ?? "desktop-navigation-" + index
                width: parent.width
                icon.name: tab.icon
                text: tab.label
                TourAnchor.identifier: bar.visible && tab.anchor || ""
                current: index === bar.current
                onClicked: bar.pressed(index)
            }
        }
    }
}
