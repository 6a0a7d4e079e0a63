pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// List of conversations, grouped by subject unless there is a search. Returns the key of the
/// selected one.
QueltaSheet {
    id: sheet
    required property ConversationsViewModel model
    readonly property conversationsState state: model.state
    property conversationGroup noGroup
    readonly property bool inGroup: state.kind
    readonly property bool listed: inGroup || search.text
    readonly property int currentGroup:
        Math.max(0, Array.from(state.groups).findIndex(group => group.current))
    function labelOf(kind: string): string {
        switch (kind) {
        case "general": return Tr.assistant.sessionTitleGeneral
        case "word": return Tr.words.title
        case "wordbook": return Tr.wordbooks.title
        case "quiz": return Tr.quiz.title
        default: return ""
        }
    }

    tall: true
    spacing: 8
    bottomPadding: listed ? 0 : 24
    title: state.kind ? "" : Tr.assistant.sessionListTitle
    Accessible.name: Tr.assistant.sessionListTitle
    onRejected: Nav.pop()
    BackHandler { when: sheet.inGroup; onTaken: sheet.model.select("") }

    Row {
        visible: sheet.inGroup
        x: -10
        bottomPadding: 8
        spacing: 2
        QueltaButton {
            objectName: "assistant-session-back"
            y: Math.round((name.height - height) / 2)
            kind: QueltaButton.Ghost
            text: Tr.common.prev
            icon.name: "chevron-left"
            icon.width: 20
            Accessible.name: name.text + ", " + text
            onClicked: sheet.model.select("")
        }
        Label {
            id: name
            height: Theme.forText(40)
            verticalAlignment: Text.AlignVCenter
            text: sheet.labelOf(sheet.state.kind)
            font: Theme.titleLarge
            Accessible.role: Accessible.Heading
        }
    }
    SheetSearch {
        id: search
        count: sheet.state.count
        noResults: sheet.state.syncing ? Tr.aiSetup.syncing : Tr.assistant.sessionNoResults
        hint: Tr.assistant.sessionSearchHint
        onTextChanged: sheet.model.search(text)
    }
    QueltaEmptyState {
        objectName: "assistant-session-empty"
        visible: !sheet.state.groups.length
        width: parent.width
        iconName: "history"
        title: Tr.assistant.sessionListEmpty
    }
    Repeater {
        model: sheet.listed ? 0 : sheet.state.groups.length   // rows stay while only counts change
        PickerSheetRow {
            id: row
            required property int index
            readonly property conversationGroup group: sheet.state.groups[index] ?? sheet.noGroup
            objectName: "assistant-session-category-" + group.kind
            focus: index === sheet.currentGroup
            implicitHeight: Theme.forText(52)
            rightPadding: 38
            text: sheet.labelOf(group.kind)
            note: Array.of(
                group.count, group.unsent ? Tr.assistant.unsent : "",
                group.undecided ? Tr.aiActions.title : ""
            ).filter(part => part).join(" · ")
            onClicked: {
                sheet.model.select(group.kind)
                list.enter(sheet.state.place)
            }
            Icon {
                anchors {
                    right: parent.right
                    rightMargin: 12
                    verticalCenter: parent.verticalCenter
                }
                name: "chevron-right"
                color: Theme.mutedForeground
            }
            Rectangle {
                visible: row.group.current
                anchors.fill: parent
                radius: 12
                color: "transparent"
                border { width: 2; color: Theme.primary }
            }
        }
    }
    PickerSheetRow {
        objectName: "assistant-session-restore"
        visible: sheet.state.backedUp && !sheet.listed
        text: Tr.assistant.sessionListBackup(sheet.state.backedUp)
        note: Tr.aiSetup.restore
        onClicked: { Nav.pop(); Nav.push("/settings/ai-model?backup") }
    }
    ConversationList {
        id: list
        visible: sheet.listed
        focus: sheet.inGroup           // the row that opened it is gone
        search: search
        sheet: sheet
        model: sheet.model.rows
        current: sheet.state.current
        renamable: true
        onRenaming: key => sheet.model.rename(key)
        onContentYChanged: sheet.model.showArrivals()
        WheelHandler { blocking: false; onWheel: sheet.model.showArrivals() }   // also at the top
    }
}
