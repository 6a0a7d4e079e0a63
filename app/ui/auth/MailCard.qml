import QtQuick
import Quelta.Auth

// Tells that an email was sent.
CardFrame {
    property alias title: title.text
    property alias message: message.text
    property alias hint: hint.text
    default property alias below: rest.data
    width: parent.width
    height: column.height + 48

    Announcement { text: title.text + "\n" + message.text + "\n" + hint.text }
    Column {
        id: column
        x: 24; y: 24; width: parent.width - 48
        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "mail"
            size: 48
            color: Theme.accent
        }
        Gap { height: 16 }
        Paragraph { id: title; horizontalAlignment: Text.AlignHCenter; font: Theme.titleMedium }
        Gap { height: 12 }
        Paragraph {
            id: message
            objectName: "mail-message"
            horizontalAlignment: Text.AlignHCenter
            leading: 1.5
        }
        Gap { height: 8 }
        Paragraph {
            id: hint
            horizontalAlignment: Text.AlignHCenter
            leading: 1.5
            color: Theme.mutedForeground
        }
        Column { id: rest; anchors.horizontalCenter: parent.horizontalCenter }
    }
}
