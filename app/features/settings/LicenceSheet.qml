import QtQuick
import Quelta.Settings

QueltaSheet {
    property alias text: licence.text
    tall: true
    onRejected: Nav.pop()
    Paragraph {
        id: licence
        objectName: "licence-text"
        font: Theme.bodySmall
        leading: 1.5
        color: Theme.mutedForeground
    }
}
