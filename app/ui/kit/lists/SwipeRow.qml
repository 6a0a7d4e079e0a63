import Quelta.Kit
import QtQuick

/// Row with a swipe action: by mouse, with two fingers on a touch pad, or with the right arrow key,
/// which first reveals the action; the same key or Enter then triggers it. The row collapses, and
/// reappears if it is still in the list.
FocusScope {
    id: row
    property string text
    property string iconName
    default property alias content: front.data
    signal pulled()

    property real distance             // offset of the swipe
    property real open: 1              // remaining fraction of the height while it collapses
    property bool peeked: false        // revealed by keyboard
    readonly property real enough: Math.min(200, width * 0.4)
    readonly property bool goes: distance >= enough

    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: front.childrenRect.height * open
    clip: open < 1
    enabled: !leaving.running

    function slide(to: real) { sliding.to = to; sliding.restart() }
    function letGo() { if (goes) leaving.start(); else slide(0) }
    function peek(on: bool) { peeked = on; slide(on ? enough * 0.9 : 0) }
    Keys.onRightPressed: event => {
        if (event.isAutoRepeat) return
        if (peeked && !unread.running) return leaving.start()
        peek(true)
        unread.restart()
    }
    // otherwise these would open the row
    Shortcut {
        sequences: ["Return", "Enter", "Space"]
        enabled: row.peeked
        onActivated: if (!unread.running) leaving.start()
    }
    Announcement { text: row.peeked ? row.text + "?" : "" }     // it isn't done yet
    Timer { id: unread; interval: 400 }  // nobody has read the action yet
    Keys.onLeftPressed: peek(false)
    Keys.onEscapePressed: event => { if (peeked) peek(false); else event.accepted = false }
    onActiveFocusChanged: if (peeked && !activeFocus) peek(false)

    DragHandler {
        target: null
        yAxis.enabled: false
        onActiveChanged: if (active) sliding.stop(); else row.letGo()
        onTranslationChanged: if (active) row.distance = Math.max(0, translation.x)
    }
    WheelHandler {
        orientation: Qt.Horizontal
        blocking: false                // vertical scrolling still works
        target: null
        onWheel: event => {
            const x = event.pixelDelta.x || event.angleDelta.x / 3,
                y = event.pixelDelta.y || event.angleDelta.y / 3
            if (Math.abs(x) > Math.abs(y))
                row.distance = Math.max(0, Math.min(row.enough * 1.2, row.distance + x))
        }
        onActiveChanged: if (active) sliding.stop(); else row.letGo()
    }
    NumberAnimation {
        id: sliding
        target: row
        property: "distance"
        duration: Theme.normal
        easing.type: Easing.OutCubic
    }
    SequentialAnimation {
        id: leaving
        NumberAnimation {
            target: row
            property: "distance"
            to: row.width * 1.5
            duration: Theme.normal
            easing.type: Easing.OutCubic
        }
        NumberAnimation {
            target: row
            property: "open"
            to: 0
            duration: Theme.time(300)
            easing.type: Easing.OutCubic
        }
        ScriptAction { script: row.pulled() }
        PropertyAction { target: row; property: "peeked"; value: false }
        PropertyAction { target: row; property: "distance"; value: 0 }
        PropertyAction { target: row; property: "open"; value: 1 }
    }

    Rectangle {
        visible: row.distance > 0
        // extends below the rounded corners of the row
        width: Math.min(row.width, row.distance + 24)
        height: front.height
        radius: 12
        color: Theme.over(Theme.accent, row.goes ? 0.24 : 0.12, Theme.surface)
        Icon {
            x: 20
            anchors.verticalCenter: parent.verticalCenter
            name: row.iconName
            size: 20
            color: Theme.accent
        }
        Label {
            x: 48
            anchors.verticalCenter: parent.verticalCenter
            text: row.text
            font: Theme.face(14, 600, 0)
            color: Theme.accent
            Accessible.ignored: true
        }
    }
    Item { id: front; x: row.distance; width: row.width; height: childrenRect.height }
}
