import Quelta.Kit
import QtQuick

/// Titled section of a page with a frame.
CardFrame {
    id: card
    property string title
    property string subtitle
    default property alias content: body.data
    property alias spacing: body.spacing

    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: column.height + 40
    Column {
        id: column
        x: 20
        y: 20
        width: parent.width - 40
        Paragraph {
            visible: text
            text: card.title
            font: Theme.titleSmall
            Accessible.role: Accessible.Heading
        }
        Gap { visible: card.subtitle; height: 4 }
        Paragraph {
            visible: text
            text: card.subtitle
            leading: 1.4
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Gap { visible: card.title || card.subtitle; height: 20 }
        Column { id: body; width: parent.width }
    }
}
