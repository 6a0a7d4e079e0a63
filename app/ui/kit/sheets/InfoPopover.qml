import Quelta.Kit
import QtQuick

/// Popover with a short explanation.
AnchoredPopover {
    property alias text: label.text
    property alias textKey: label.objectName
    Accessible.name: text
    Item {
        width: 280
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
