import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Lies over a page until the learner has answered: the ground of dialogs, sheets and popovers. It
/// fills its page.
FocusTrap {
    id: layer
    property color shade: Theme.scrim
    property int arrival: Theme.appear
    property int departure: Theme.appear
    /// Grows from 0 to 1 while the layer appears, and shrinks again while it leaves.
    property real shown
    /// Set once it is closed. It still has to move out of sight.
    property bool leaving: false
    /// Something would be lost: the learner is asked first.
    property bool unsaved: false
    /// The learner turned away: pressed beside it, or Escape.
    signal rejected()
    function turnAway(): void { unsaved ? question.ask() : rejected() }

    Keys.onEscapePressed: turnAway()
    LeaveConfirmation { id: question; when: layer.unsaved; onAgreed: layer.rejected() }
    BackHandler { onTaken: layer.rejected() }
    NumberAnimation on shown {
        id: arriving
        from: 0
        to: 1
        duration: layer.arrival
        easing.type: Easing.OutCubic
    }
    onLeavingChanged: { arriving.stop(); departing.start() }
    SequentialAnimation {
        id: departing
        NumberAnimation {
            target: layer
            property: "shown"
            to: 0
            duration: layer.departure
            easing.type: Easing.InCubic
        }
        PropertyAction { target: layer; property: "visible"; value: false }
    }

    Rectangle {
        anchors.fill: parent
        color: layer.shade
        opacity: layer.shown
        PointerBlocker {
            onClicked: layer.turnAway()
            onDoubleClicked: { }    // whoever opened the layer with a double press wants to see it
            Accessible.role: Accessible.Button
            Accessible.name: Tr.common.close
            Accessible.onPressAction: layer.turnAway()
        }
    }
    // what is on its way out takes no more presses
    PointerBlocker { z: 1; visible: layer.leaving }
}
