pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Shell

// The tabs in a wide window.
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
            model: bar.tabs
            SidebarButton {
                required property var modelData
                required property int index
                objectName: modelData.key
                width: parent.width
                glyph: modelData.icon
                text: modelData.label
                current: index === bar.current
                onClicked: bar.pressed(index)
            }
        }
    }
}
