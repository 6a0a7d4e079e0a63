import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Base of dialogs, sheets and popovers: covers the page and traps the focus.
FocusTrap {
    id: layer
    property color shade: Theme.scrim
    property int arrival: Theme.appear
    property int departure: Theme.appear
    /// Progress of the opening and closing animation, from 0 to 1.
    property real shown
    /// Asks for confirmation before it closes.
    property bool unsaved: false
    /// Waits for the result before it closes.
    property bool saving: false
    /// Dismissed by a click outside or by Escape.
    signal rejected()
    function turnAway(): void { unsaved || saving ? Nav.back() : rejected() }

    Keys.onEscapePressed: turnAway()
    LeaveConfirmation { when: layer.unsaved; saving: layer.saving }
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
            // read by the `StalePressFilter`; a click beside a popover may be meant for what is
            // there
            readonly property bool closes: layer.shade.a > 0
            onClicked: layer.turnAway()
            onDoubleClicked: { }    // the second click of a double click must not close it again
            Accessible.role: Accessible.Button
            Accessible.name: Tr.common.close
            Accessible.onPressAction: layer.turnAway()
        }
    }
    // blocks clicks during the closing animation
    PointerBlocker { z: 1; visible: layer.leaving }
}
