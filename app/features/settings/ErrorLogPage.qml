pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Settings

QueltaPage {
    id: page
    required property ErrorLogViewModel model
    readonly property int count: model.state.entries.length

    title: Tr.settings.errorLog
    Label {
        objectName: "error-log-empty"
        visible: !page.count
        anchors.centerIn: parent
        text: Tr.settings.errorLogEmpty
        color: Theme.mutedForeground
    }
    ScrollColumn {
        anchors.fill: parent
        focus: true
        topPadding: 8
        bottomPadding: 24
        spacing: 8
        QueltaButton {
            objectName: "error-log-copy-button"
            kind: QueltaButton.Outline
            icon.name: "copy"
            text: Tr.settings.errorLogCopy
            enabled: page.count
            onClicked: page.model.copy()
        }
        Gap { height: 8 }
        Repeater {
            model: page.model.state.entries
            Paragraph {
                required property string modelData
                required property int index
                objectName: "error-log-entry-" + index
                text: modelData
                font: Theme.bodySmall
                color: Theme.mutedForeground
                Accessible.name: Tr.common.diagnosticInfo + ": " + modelData
            }
        }
    }
}
