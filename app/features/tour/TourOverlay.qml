import QtQuick
import Quelta.Tour

/// Dims the page except for the current item, and blocks input.
FocusTrap {
    id: overlay
    required property Tour model
    readonly property tourState state: model.state

    // Highlighted area in whole pixels, limited to the window.
    readonly property rect aim: {
        const spot = state.spot
        if (!spot.width) return Qt.rect(0, 0, 0, 0)
        const x = Math.max(6, Math.round(spot.x) - 6), y = Math.max(6, Math.round(spot.y) - 6)
        return Qt.rect(
            x, y, Math.min(width - 6, Math.round(spot.right) + 6) - x,
            Math.min(height - 6, Math.round(spot.bottom) + 6) - y
        )
    }
    property rect hole
    readonly property bool points: hole.width > 0
    onAimChanged: {
        glide.stop()
        glide.to = aim
        if (points && aim.width) glide.start()
        else hole = aim
    }
    PropertyAnimation {
        id: glide
        target: overlay
        property: "hole"
        duration: Theme.normal
        easing.type: Easing.OutCubic
    }

    focus: true
    Keys.onEscapePressed: model.stop()
    Keys.onLeftPressed: model.prev()
    Keys.onRightPressed: model.next()
    Accessible.role: Accessible.LayeredPane    // of a dialog, Orca would say the text again
    Announcement {
        text: overlay.state.underWay ? "" : overlay.state.title + "\n" + overlay.state.body
    }

    MouseArea {
        anchors.fill: parent
        acceptedButtons: Qt.AllButtons
        hoverEnabled: true
        onWheel: { }
    }

    // A rectangle with a very thick border, whose inner corners form the rounded hole.
    Rectangle {
        readonly property real reach: Math.ceil(Math.hypot(overlay.width, overlay.height))
        visible: overlay.points
        x: overlay.hole.x - reach
        y: overlay.hole.y - reach
        width: overlay.hole.width + 2 * reach
        height: overlay.hole.height + 2 * reach
        radius: 12 + reach
        color: "transparent"
        border { width: reach; color: "#CC000000" }
    }
    Rectangle { visible: !overlay.points; anchors.fill: parent; color: "#CC000000" }
    Rectangle {
        objectName: "tour-spot"
        visible: overlay.points
        x: overlay.hole.x - 1
        y: overlay.hole.y - 1
        width: overlay.hole.width + 2
        height: overlay.hole.height + 2
        radius: 13
        color: "transparent"
        border { width: 2; color: "white" }
    }

    TourCard {
        objectName: "tour-card"
        readonly property rect hole: overlay.aim
        readonly property bool points: hole.width > 0
        readonly property bool beside: points && hole.right < 240  // next to a tab of the sidebar
        readonly property bool fitsBelow: overlay.height - hole.bottom - 12 >= height + 20
        readonly property bool fitsAbove: hole.y >= height - 12  // may cover the margin of a frame
        visible: !overlay.state.underWay
        model: overlay.model
        width: Math.min(Theme.forText(440), overlay.width - (beside ? hole.right + 32 : 40))
        height: Math.min(implicitHeight, overlay.height - 40)
        x: {
            if (!points) return Math.round((overlay.width - width) / 2)
            if (beside) return hole.right + 12
            return Math.round(
                Math.max(
                    20, Math.min(overlay.width - width - 20, hole.x + (hole.width - width) / 2)
                )
            )
        }
        y: {
            if (!points) return Math.round((overlay.height - height) / 2)
            if (beside) return Math.max(20, Math.min(overlay.height - height - 20, hole.y))
            return fitsBelow ? hole.bottom + 12
                : fitsAbove ? Math.max(4, hole.y - 12 - height)
                : overlay.height - height - 20
        }
    }
}
