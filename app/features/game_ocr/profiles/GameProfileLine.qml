pragma ComponentBehavior: Bound
import QtQuick
import Quelta.GameOcr

/// A line of the history. Expands to show the details and actions.
Column {
    id: entry
    required property GameProfileLines model
    required property capturedLine line
    property string time
    property bool open: false
    signal toggled()
    readonly property string shown: line.text || line.aiText

    Divider { }
    Pressable {
        id: header
        objectName: "game-profile-history-item-" + entry.line.id
        width: parent.width; height: Theme.forText(60)
        text: entry.line.label + ", " + about.text
        Accessible.checkable: true
        Accessible.checked: entry.open
        onClicked: entry.toggled()
        background: Item {
            Item {
                x: -12
                width: parent.width + 24
                height: parent.height
                StateTint { control: header; radius: 8 }
                FocusRing { visible: header.ringed }
            }
        }
        contentItem: Item {
            Column {
                width: parent.width - 32
                anchors.verticalCenter: parent.verticalCenter
                spacing: 3
                Label { text: entry.line.label; font: Theme.face(14, 600, 0) }
                Label {
                    id: about
                    width: parent.width
                    elide: Text.ElideRight
                    text: Tr.gameOcr.profileTargetLabel(
                        entry.time, (entry.shown || Tr.gameOcr.profileNoText).replace(/\n/g, "　")
                    )
                    font: Theme.bodySmall
                    color: Theme.mutedForeground
                }
            }
            Icon {
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                size: 16
                name: entry.open ? "chevron-up" : "chevron-down"
                color: Theme.mutedForeground
            }
        }
    }
    LazyLoader {
        needed: entry.open
        fills: false
        width: parent.width
        Column {
            topPadding: 4; bottomPadding: 16
            Paragraph { visible: text; text: entry.line.text; leading: 1.5; font: Theme.bodyLarge }
            Gap { height: 12 }
            Column {
                visible: entry.line.aiText
                width: parent.width
                bottomPadding: 12
                spacing: 2
                Label {
                    text: Tr.gameOcr.profileAiResult
                    font: Theme.labelLarge
                    color: Theme.accent
                }
                Paragraph { text: entry.line.aiText; leading: 1.5; font: Theme.bodyLarge }
            }
            Flow {
                width: parent.width
                spacing: 8
                component Act: QueltaButton { kind: QueltaButton.Chip; icon.width: 16 }
                Act {
                    objectName: "game-profile-history-image"
                    visible: entry.line.hasPicture
                    text: Tr.gameOcr.profileHistoryImage
                    icon.name: "image"
                    onClicked: entry.model.showPicture(entry.line.id)
                }
                Act {
                    objectName: "game-profile-history-ai"
                    visible: entry.line.hasPicture && entry.model.state.canAsk
                    enabled: !entry.model.state.isAsking
                    text: Tr.gameOcr.aiRead
                    icon { name: "sparkles"; color: Theme.accent }
                    onClicked: entry.model.readAgain(entry.line.id)
                }
                Act {
                    objectName: "game-profile-history-dictionary"
                    visible: entry.shown
                    text: Tr.gameOcr.lookup
                    icon.name: "search"
                    onClicked: entry.model.lookUp(entry.line.id)
                }
                Act {
                    objectName: "game-profile-history-context"
                    visible: entry.shown && entry.model.state.canAsk
                    text: Tr.gameOcr.profileAskContext
                    icon.name: "message-square"
                    onClicked: entry.model.discuss(entry.line.id)
                }
            }
        }
    }
}
