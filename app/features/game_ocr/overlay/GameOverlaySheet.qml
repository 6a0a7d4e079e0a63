import QtQuick
import Quelta.GameOcr

/// Sheet in the overlay, with its rounded corners.
ModalLayer {
    id: sheet
    property string title
    property string description
    default property alias content: body.content

    onRejected: Nav.pop()
    CardFrame {
        anchors.bottom: parent.bottom
        width: parent.width
        height: Math.min(parent.height - 24, 16 + head.height + body.implicitHeight)
        opacity: sheet.shown
        PointerBlocker { }
        Column {
            id: head
            x: 16; y: 16; width: parent.width - 32
            spacing: 2
            bottomPadding: 12
            Paragraph {
                text: sheet.title
                font: Theme.titleSmall
                Accessible.role: Accessible.Heading
            }
            Paragraph {
                text: sheet.description
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
        }
        ScrollColumn {
            id: body
            anchors { fill: parent; leftMargin: -4; rightMargin: -4; topMargin: 16 + head.height }
            bottomPadding: 16
            spacing: 8
        }
    }
}
