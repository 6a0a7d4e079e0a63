import Quelta.Kit
import QtQuick

/// What the learner would do after the last card. It lies where "Next" lay, which some go on
/// pressing in the rhythm of the cards, so it comes a moment later.
CtaBar {
    id: bar
    property bool due: false               // the last card is done
    property bool watched: true            // and somebody was there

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
