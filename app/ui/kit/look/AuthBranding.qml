import Quelta.Kit
import QtQuick

/// The word mark with the page's title below it.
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
