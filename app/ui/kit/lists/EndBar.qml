import Quelta.Kit
import QtQuick

/// The action after the last card. It replaces the "Next" button with a delay, since some users
/// keep clicking.
CtaBar {
    id: bar
    property bool due: false               // the last card is finished
    property bool watched: true            // while the page was visible

    visible: due && opacity
    enabled: visible
    opacity: due ? 1 : 0
    Behavior on opacity {
        enabled: bar.watched
        SequentialAnimation {
            PauseAnimation { duration: 900 }
            NumberAnimation { duration: Theme.appear }
        }
    }
}
