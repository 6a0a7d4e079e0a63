import Quelta.Kit
import QtQuick

/// Displays the notices of this instance, above the pages of the window.
BesideTabs {
    QueltaNoticeCard {
        id: card
        objectName: "notice"
        visible: text
        y: 8
        // leaves the page's title visible
        width: Math.min(parent.width - 32, 480, implicitWidth)
        anchors.horizontalCenter: parent.horizontalCenter
        text: Notices.text
        variant: Notices.variant
        transform: Translate { id: slide }
        // clicks don't reach the page below
        TapHandler { gesturePolicy: TapHandler.WithinBounds; onTapped: Notices.dismiss() }
    }
    Announcement { text: Notices.spoken }
    // what was said isn't said again when the window shows this instance again
    onVisibleChanged: if (!visible) Notices.spoken = ""
    SequentialAnimation {
        id: life
        ParallelAnimation {
            NumberAnimation {
                target: card
                property: "opacity"
                from: 0
                to: 1
                duration: Theme.time(240)
                easing.type: Easing.OutCubic
            }
            NumberAnimation {
                target: slide
                property: "y"
                from: -12
                to: 0
                duration: Theme.time(240)
                easing.type: Easing.OutCubic
            }
        }
        // longer for what takes longer to read
        PauseAnimation {
            duration: Math.max(3000, 8 * card.implicitWidth) - Theme.time(240) - Theme.time(300)
        }
        NumberAnimation { target: card; property: "opacity"; to: 0; duration: Theme.time(300) }
        ScriptAction { script: Notices.dismiss() }
    }
    Connections {
        target: Notices
        function onChanged() { Notices.text ? life.restart() : life.stop() }
    }
}
