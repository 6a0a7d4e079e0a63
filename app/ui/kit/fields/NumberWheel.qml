pragma ComponentBehavior: Bound
import Quelta.Kit
import QtQuick

/// Wheel picker for numbers below `model`: by mouse wheel, dragging, arrow keys or typing.
PathView {
    id: numbers
    readonly property real line: Math.round(Theme.titleLarge.pixelSize * 1.4) + 12
    property string digits             // digits typed so far
    /// A complete number was typed.
    signal typed()

    implicitWidth: Math.round(line * 1.8)
    implicitHeight: line * pathItemCount
    pathItemCount: 5
    preferredHighlightBegin: 0.5
    preferredHighlightEnd: 0.5
    highlightMoveDuration: Theme.normal
    snapMode: PathView.SnapToItem
    clip: true
    activeFocusOnTab: true
    onMovementStarted: forceActiveFocus(Qt.MouseFocusReason)
    onActiveFocusChanged: digits = ""
    path: Path {
        startX: numbers.width / 2
        PathLine { x: numbers.width / 2; y: numbers.height }
    }

    Keys.onUpPressed: decrementCurrentIndex()
    Keys.onDownPressed: incrementCurrentIndex()
    Keys.onPressed: event => {
        event.accepted = /^\d$/.test(event.text)
        if (event.accepted) type(event.text)
    }
    function type(digit: string) {
        const goesOn = digits.length === 1
            && Number(digits) === currentIndex
            && Number(digits + digit) < count
        digits = goesOn ? digits + digit : digit
        currentIndex = Number(digits)
        if (digits.length === 2 || currentIndex * 10 >= count) typed()
    }
    WheelHandler {
        property real rest  // remaining fraction of a notch, since touch pads scroll in small steps
        acceptedDevices: PointerDevice.Mouse | PointerDevice.TouchPad
        onWheel: event => {
            rest -= event.angleDelta.y / 120
            const steps = Math.trunc(rest)
            rest -= steps
            numbers.currentIndex = (numbers.currentIndex + steps + numbers.count) % numbers.count
        }
    }

    TapHandler {
        onTapped: point => {
            numbers.forceActiveFocus(Qt.MouseFocusReason)
            const pressed = numbers.indexAt(point.position.x, point.position.y)
            // the view handles the release after this, and returns to the number in its middle
            Qt.callLater(() => numbers.currentIndex = pressed)
        }
    }

    Accessible.role: Accessible.SpinBox
    readonly property int minimumValue: 0
    readonly property int maximumValue: count - 1
    readonly property int stepSize: 1  // without it, Orca says "7.0"
    property alias value: numbers.currentIndex

    FieldFrame {
        z: -1
        filled: true
        listening: numbers.activeFocus
        anchors.centerIn: parent
        width: numbers.width - 8
        height: numbers.line
    }
    delegate: Label {
        required property int index
        readonly property real distance: Math.abs(
            y + height / 2 - numbers.height / 2
        ) / numbers.line
        width: numbers.width
        height: numbers.line
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        text: String(index).padStart(2, "0")
        font: Theme.titleLarge
        opacity: Math.max(0, 1 - 0.4 * distance)
        enabled: false                 // leaves the focus to the wheel, which has a name
        Accessible.ignored: true
    }
}
