import Quelta.Kit
import QtQuick

/// What the learner would do after the last card. It lies where "Next" lay, which some go on pressing in the rhythm of the cards, so it comes a moment later.
CtaBar {
    property bool due: false               // the last card is done

    visible: due && opacity
    enabled: visible
    opacity: due ? 1 : 0
    Behavior on opacity { SequentialAnimation { PauseAnimation { duration: 900 } NumberAnimation { duration: Theme.appear } } }
}
