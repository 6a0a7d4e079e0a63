import Quelta.Kit
import QtQuick

/// Logo with the page's title.
Column {
    property alias title: title.text
    width: parent ? parent.width : implicitWidth
    spacing: 12
    AuthLogo { anchors.horizontalCenter: parent.horizontalCenter }
    Paragraph {
        id: title
        horizontalAlignment: Text.AlignHCenter
        font: Theme.bodyLarge
        color: Theme.mutedForeground
        Accessible.role: Accessible.Heading
    }
}
