import Quelta.Kit
import QtQuick

/// What every control that is pressed has in common: pointer, Space and Enter do the same.
ButtonBase {
    property color ink: Theme.ink
    /// How much ink lies over the fill, and whether the keyboard's ring stands around it.
    property real tint: !enabled ? 0 : down ? 0.12 : visualFocus ? 0.10 : hovered ? 0.08 : 0
    property bool ringed: visualFocus
    /// Says under the pointer what the control does not show.
    property string tip

    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    implicitHeight: implicitContentHeight + topPadding + bottomPadding
    hoverEnabled: true
    focusPolicy: Qt.StrongFocus
    font: Theme.button
    onHoveredChanged: hovered && tip ? Tips.enter(this, tip) : Tips.leave(this)
    onTipChanged: if (Tips.control === this) tip ? Tips.text = tip : Tips.leave(this)
    onPressed: Tips.leave(this)
    Keys.onReturnPressed: event => { if (!event.isAutoRepeat) clicked() }
    Keys.onEnterPressed: event => { if (!event.isAutoRepeat) clicked() }
}
