import Quelta.Kit
import QtQuick

/// Base of all clickable controls: pointer, Space and Enter have the same effect.
ButtonBase {
    property color ink: Theme.ink
    /// Opacity of the overlay for hover, press and focus.
    property real tint: !enabled ? 0 : down ? 0.12 : visualFocus ? 0.10 : hovered ? 0.08 : 0
    property bool ringed: visualFocus
    /// Tooltip for what isn't visible on the control itself.
    property string tip

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    hoverEnabled: true
    focusPolicy: Qt.StrongFocus
    font: Theme.button
    onHoveredChanged: {
        if (hovered && tip && !InputModality.isResting()) Tips.enter(this, tip)
        else Tips.leave(this)
    }
    onTipChanged: if (Tips.control === this) tip ? Tips.text = tip : Tips.leave(this)
    onPressed: Tips.leave(this)
    // Ctrl+Enter is for the form around it. A held key must not press what appears meanwhile.
    function enter(event: var): void {
        event.accepted = !(event.modifiers & Qt.ControlModifier)
        if (event.accepted && !event.isAutoRepeat) clicked()
    }
    Keys.onReturnPressed: event => enter(event)
    Keys.onEnterPressed: event => enter(event)
}
