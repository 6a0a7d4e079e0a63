import Quelta.Kit
import QtQuick

/// Button with several variants. For those that show only an icon, `text` is the accessible name.
Pressable {
    id: control

    enum Kind {
        Primary, Secondary, Destructive, Outline, Chip, Ghost, GhostCompact, FramedIcon, FilledIcon
    }
    property int kind: QueltaButton.Primary
    property bool selected: false      // selected state of a chip
    property real size: {
        switch (kind) {
        case QueltaButton.Ghost: return 40
        case QueltaButton.FramedIcon: return 34
        case QueltaButton.FilledIcon: return 44
        default: return 32
        }
    }

    readonly property bool iconOnly: kind >= QueltaButton.Ghost
    // an icon alone grows with the text, as far as the layouts have room
    readonly property real extent: Math.max(size, Math.min(Theme.forText(size), 32))
    readonly property real iconSize: iconOnly
        ? Math.max(icon.width, Math.min(Theme.forText(icon.width), extent - 8))
        : icon.width
    readonly property bool chip: kind === QueltaButton.Chip
    readonly property bool framed: kind === QueltaButton.Outline
        || kind === QueltaButton.FramedIcon
        || chip
    readonly property bool filled: kind <= QueltaButton.Destructive
        || kind === QueltaButton.FilledIcon
        || chip && selected
    readonly property bool dimmed: !enabled && !busy
    readonly property color fill: {
        switch (kind) {
        case QueltaButton.Primary:
        case QueltaButton.FilledIcon: return Theme.primary
        case QueltaButton.Secondary: return Theme.secondary
        case QueltaButton.Destructive: return Theme.error
        case QueltaButton.FramedIcon: return Theme.cardSurface
        default: return chip && selected ? Theme.primary : "transparent"
        }
    }
    ink: {
        switch (kind) {
        case QueltaButton.Primary:
        case QueltaButton.FilledIcon: return Theme.primaryInk
        case QueltaButton.Secondary: return Theme.secondaryInk
        case QueltaButton.Destructive: return Theme.errorInk
        default: return chip && selected ? Theme.primaryInk : Theme.ink
        }
    }
    tip: iconOnly ? text : ""
    icon.color: ink
    icon.width: kind === QueltaButton.FilledIcon ? 20 : 18
    font: chip ? Theme.face(13, 600, 0) : Theme.button
    horizontalPadding: iconOnly ? 0 : chip ? 14 : 20
    verticalPadding: iconOnly ? 0 : 8
    implicitWidth: iconOnly
        ? extent
        : Math.max(64, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: iconOnly
        ? extent
        : Math.max(chip ? 36 : 44, implicitContentHeight + topPadding + bottomPadding)

    background: Rectangle {
        radius: 8
        color: control.fill
        border {
            width: control.framed ? 1 : 0
            color: control.chip && control.selected ? Theme.primary : Theme.outline
        }
        opacity: control.dimmed ? 0.4 : 1
        StateTint { control: control; radius: 8 }
        FocusRing { visible: control.ringed }
    }
    contentItem: Item {
        id: content
        readonly property real besideText: sign.visible && !control.iconOnly ? sign.width + 8 : 0
        // the implicit width of wrapped text depends on its width
        implicitWidth: (control.iconOnly ? 0 : label.textWidth) + besideText
        implicitHeight: label.implicitHeight
        opacity: !control.dimmed ? 1
            : control.filled && control.kind !== QueltaButton.Secondary ? 0.7
            : 0.4
        FittingLabel {
            id: label
            visible: !control.iconOnly
            opacity: control.busy && !sign.visible ? 0 : 1
            x: Math.round((parent.width - width + content.besideText) / 2)
            anchors.verticalCenter: parent.verticalCenter
            room: control.width - 2 * 8 - content.besideText
            horizontalAlignment: Text.AlignHCenter
            text: control.text
            face: control.font
            color: control.ink
        }
        Item {
            id: sign
            visible: control.icon.name
            x: Math.round(
                control.iconOnly
                    ? (parent.width - width) / 2
                    : label.x + (label.width - label.contentWidth) / 2 - content.besideText
            )
            anchors.verticalCenter: parent.verticalCenter
            width: control.iconSize
            height: width
            Icon {
                name: control.icon.name
                size: control.iconSize
                color: control.icon.color
                visible: !control.busy
            }
        }
        // replaces the icon, or else the text
        ButtonSpinner {
            visible: control.busy
            size: control.iconOnly ? 16 : 20
            x: sign.visible ? sign.x + (sign.width - width) / 2 : (parent.width - width) / 2
            anchors.verticalCenter: parent.verticalCenter
            color: control.icon.color
        }
    }
}
