import QtQuick
import Quelta.Assistant

/// One conversation of a list.
Pressable {
    id: row
    required property chatSessionMeta conversation
    property bool current: false
    property bool renamable: false
    readonly property color soft: current
        ? Theme.fade(Theme.primaryInk, 0.75)
        : Theme.mutedForeground
    signal renaming()

    objectName: "assistant-session-row-" + conversation.key
    ink: current ? Theme.primaryInk : Theme.ink
    text: conversation.title
    width: parent ? parent.width : 600
    implicitHeight: Theme.forText(60)
    Accessible.description: about.text
    Accessible.selectable: true
    Accessible.selected: current

    function age(): string {
        const seconds = ElapsedTime.secondsSince(conversation.updatedAt.local),
            texts = Tr.assistant
        if (seconds < 60) return texts.sessionTimeJustNow
        if (seconds < 3600) return texts.sessionTimeMinutesAgo(Math.trunc(seconds / 60))
        if (seconds < 86400) return texts.sessionTimeHoursAgo(Math.trunc(seconds / 3600))
        if (seconds < 30 * 86400) return texts.sessionTimeDaysAgo(Math.trunc(seconds / 86400))
        return conversation.updatedAt.local.toLocaleDateString(
            Qt.locale(Tr.korean ? "ko" : "en"), Tr.common.dateFormat
        )
    }
    background: CardBackground {
        control: row
        color: row.current ? Theme.primary : Theme.subtleFill
    }
    contentItem: Item {
        Column {
            x: 16
            width: parent.width - x - (row.renamable ? 56 : 16)
            anchors.verticalCenter: parent.verticalCenter
            spacing: 4
            Label {
                width: parent.width
                elide: Text.ElideRight
                text: row.text
                font: Theme.face(15, 600, 0)
                color: row.ink
            }
            Label {
                id: about
                width: parent.width
                elide: Text.ElideRight
                text: Array.of(
                    row.conversation.unsent ? Tr.assistant.unsent : "",
                    row.conversation.undecided ? Tr.aiActions.title : "",
                    row.conversation.seenCount
                        ? Tr.assistant.sessionMessageCount(row.conversation.seenCount)
                        : "",
                    row.age()
                ).filter(part => part).join(" · ")
                font: Theme.bodySmall
                color: row.soft
            }
        }
        QueltaButton {
            objectName: "assistant-session-rename-" + row.conversation.key
            visible: row.renamable
            anchors { right: parent.right; rightMargin: 10; verticalCenter: parent.verticalCenter }
            kind: QueltaButton.GhostCompact
            size: 36
            text: Tr.assistant.sessionRename
            icon.name: "pencil"
            icon.width: 16
            icon.color: row.soft
            Accessible.name: row.text + ", " + text
            onClicked: row.renaming()
        }
    }
}
