import Quelta.Kit
import QtQuick

/// Loading skeleton. It pulsates unless the user prefers reduced motion.
Item {
    id: skeleton
    property real breath
    opacity: Appearance.reducedMotion ? 1 : breath
    implicitHeight: childrenRect.height
    Accessible.ignored: true
    SequentialAnimation on breath {
        running: skeleton.visible && !Appearance.reducedMotion
        loops: Animation.Infinite
        NumberAnimation { from: 1; to: 0.5; duration: 1000; easing.type: Easing.InOutQuad }
        NumberAnimation { from: 0.5; to: 1; duration: 1000; easing.type: Easing.InOutQuad }
    }
}
