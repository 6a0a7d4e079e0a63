import QtQuick
import Quelta.Settings

/// Attribution of a third-party data source with its licence.
Column {
    id: source
    property string title
    property string text
    property string address
    property string licence
    property url terms

    width: parent ? parent.width : implicitWidth
    spacing: 4
    Pressable {
        id: name
        text: source.title
        enabled: source.address
        onClicked: Qt.openUrlExternally(source.address)
        Accessible.role: Accessible.Link
        background: Item { FocusRing { visible: name.ringed } }
        contentItem: Row {
            spacing: 6
            Label {
                text: name.text
                font: Theme.titleSmall
                color: name.hovered ? Theme.accent : Theme.ink
            }
            Icon {
                visible: name.enabled
                anchors.verticalCenter: parent.verticalCenter
                name: "external-link"
                size: 14
                color: Theme.mutedForeground
            }
        }
    }
    Paragraph {
        text: source.text
        font: Theme.bodySmall
        leading: 1.5
        color: Theme.mutedForeground
    }
    PolicyLink {
        visible: source.licence
        text: Tr.settings.dataSourceLicenseLabel + " · " + source.licence
        address: source.terms
        height: Theme.forText(24)
    }
}
