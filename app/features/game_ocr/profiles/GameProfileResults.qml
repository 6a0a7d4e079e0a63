pragma ComponentBehavior: Bound
import QtQuick
import Quelta.GameOcr

/// Current text of each region. Initially collapsed, to leave space for the words.
Rectangle {
    id: panel
    required property GameOcrScreen model
    property real most                 // maximum height of the content
    readonly property GameProfileController profiles: model.profiles
    property bool open: false

    width: parent ? parent.width : implicitWidth
    height: header.height + (open ? Math.min(most, list.height) + 2 : 0)
    radius: 8
    color: "transparent"
    border { width: 1; color: Theme.outline }
    Pressable {
        id: header
        objectName: "game-profile-results-toggle"
        width: parent.width; height: Theme.forText(44)
        text: Tr.gameOcr.profileCurrent
        Accessible.checkable: true
        Accessible.checked: panel.open
        onClicked: panel.open = !panel.open
        background: Item {
            StateTint { control: header; radius: 8 }
            FocusRing { visible: header.ringed }
        }
        contentItem: Item {
            Label {
                x: 14
                anchors.verticalCenter: parent.verticalCenter
                text: header.text
                font: Theme.titleSmall
            }
            Icon {
                anchors {
                    right: parent.right
                    rightMargin: 14
                    verticalCenter: parent.verticalCenter
                }
                size: 16
                name: panel.open ? "chevron-up" : "chevron-down"
                color: Theme.mutedForeground
            }
        }
    }
    ScrollArea {
        visible: panel.open
        x: 1; y: header.height; width: parent.width - 2; height: parent.height - y - 1
        contentHeight: list.height
        Column {
            id: list
            x: 13; width: parent.width - 26
            Label {
                objectName: "game-profile-ai-counts"
                readonly property gameProfileState state: panel.profiles.state
                visible: state.asksByItself
                height: Theme.forText(32); verticalAlignment: Text.AlignVCenter
                text: state.isAsking
                    ? Tr.gameOcr.aiReading
                    : Tr.gameOcr.profileAiCounts(state.requested, state.skipped, state.completed)
                font: Theme.labelLarge; color: Theme.mutedForeground
            }
            Repeater {
                model: panel.profiles.state.results
                Column {
                    id: region
                    required property capturedText modelData
                    required property int index
                    readonly property string shown: modelData.text || modelData.aiText
                    objectName: "game-profile-region-result-" + index
                    width: list.width
                    bottomPadding: 12
                    Divider { }
                    Item {
                        width: parent.width; height: Theme.forText(40)
                        Row {
                            anchors.verticalCenter: parent.verticalCenter
                            spacing: 8
                            Label { text: region.modelData.label; font: Theme.face(14, 600, 0) }
                            Label {
                                visible: region.modelData.isKnown
                                anchors.verticalCenter: parent.verticalCenter
                                text: Tr.gameOcr.profilePreviouslySeen
                                font: Theme.labelSmall
                                color: Theme.mutedForeground
                            }
                        }
                        Row {
                            anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                            spacing: 20
                            component Way: AuthTextLink {
                                underlined: false
                                font: Theme.face(13, 600, 0)
                                implicitHeight: Theme.forText(40)
                            }
                            Way {
                                objectName: "game-profile-region-ai-read-" + region.index
                                visible: panel.model.state.canRead
                                enabled: !panel.profiles.state.isAsking
                                text: Tr.gameOcr.aiRead
                                onClicked: panel.profiles.readWithAssistant(
                                    region.modelData.regionId
                                )
                            }
                            Way {
                                objectName: "game-profile-region-dictionary-" + region.index
                                visible: region.shown
                                text: Tr.gameOcr.lookup
                                onClicked: panel.model.analyze(
                                    region.modelData.aiText || region.shown
                                )
                            }
                        }
                    }
                    Paragraph {
                        text: region.shown
                            || (
                                region.modelData.isRead
                                    ? Tr.gameOcr.profileNoText
                                    : Tr.gameOcr.profileNoRead
                            )
                        leading: 1.5
                        font: Theme.bodyLarge
                        color: region.shown ? Theme.ink : Theme.mutedForeground
                    }
                    Column {
                        visible: region.modelData.text && region.modelData.aiText
                        width: parent.width
                        topPadding: 8
                        Label {
                            text: Tr.gameOcr.profileAiResult
                            font: Theme.labelLarge
                            color: Theme.accent
                        }
                        Paragraph {
                            text: region.modelData.aiText
                            leading: 1.5
                            font: Theme.bodyLarge
                        }
                    }
                }
            }
        }
    }
}
