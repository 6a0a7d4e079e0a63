import Quelta.Kit
import QtQuick

/// Popover with a short explanation.
AnchoredPopover {
    id: popover
    property alias text: label.text
    property alias textKey: label.objectName
    Accessible.name: text
    Item {
        width: Math.min(Theme.forText(280), popover.width - 16)
        height: label.height + 24
        Label {
            id: label
            x: 12
            y: 12
            width: parent.width - 24
            wrapMode: Text.Wrap
            leading: 1.6
            font: Theme.bodySmall
        }
    }
}
