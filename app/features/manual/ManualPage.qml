pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Manual

/// List of the guided tours.
QueltaPage {
    id: page
    required property Manual model

    title: Tr.manual.title
    ScrollColumn {
        anchors.fill: parent
        focus: true
        bottomPadding: 24
        Paragraph { leading: 1.5; text: Tr.manual.intro; color: Theme.mutedForeground }
        Gap { height: 24 }
        Repeater {
            model: page.model.state.groups
            SettingsSection {
                id: group
                required property manualGroup modelData
                title: modelData.title
                Repeater {
                    model: group.modelData.sections
                    SettingsRow {
                        required property manualSection modelData
                        required property int index
                        objectName: "manual-section-" + modelData.id
                        TourAnchor.identifier: modelData.id === "word-detail"
                            ? "manual.word-detail"
                            : ""
                        icon.name: modelData.icon
                        text: modelData.title
                        last: index === group.modelData.sections.length - 1
                        onClicked: page.model.open(modelData.id)
                    }
                }
            }
        }
    }
}
