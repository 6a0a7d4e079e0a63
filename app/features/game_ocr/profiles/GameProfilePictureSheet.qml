import QtQuick
import Quelta.GameOcr

/// The captured image of a line.
QueltaSheet {
    id: sheet
    property var picture
    property size size
    property bool hasFailed: false
    readonly property real shrink: size.width > 0
        ? Math.min(1, 600 / size.width, height * 0.7 / size.height)
        : 0

    tall: true
    onRejected: Nav.pop()
    RoundPicture {
        objectName: "game-profile-history-picture"
        visible: sheet.size.width > 0
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.round(sheet.size.width * sheet.shrink)
        height: Math.round(sheet.size.height * sheet.shrink)
        image: sheet.picture
    }
    Paragraph {
        visible: sheet.size.width <= 0
        text: sheet.hasFailed ? Tr.common.loadFailed : Tr.gameOcr.profileHistoryEmptyImage
        color: Theme.mutedForeground
    }
}
