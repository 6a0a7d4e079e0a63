pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// List of conversations, grouped by subject. Returns the key of the selected one.
QueltaSheet {
    id: sheet
    required property ChatSessions model
    property string current            // key of the open conversation
    property string kind               // selected group; empty for the overview
    readonly property list<chatSessionMeta> sessions: model.state.sessions
    readonly property var kinds: [
        { name: "general", label: Tr.assistant.sessionTitleGeneral },
        { name: "word", label: Tr.words.title },
        { name: "wordbook", label: Tr.wordbooks.title }, { name: "quiz", label: Tr.quiz.title }
    ]
    function those(kind: string): var {
        return Array.from(sessions).filter(session => isAbout(session, kind))
    }
    function isAbout(session: chatSessionMeta, kind: string): bool {
        return session.scopeKind === kind
    }
    function isOpen(session: chatSessionMeta): bool { return session.key === current }

    tall: true
    spacing: 8
    title: kind ? "" : Tr.assistant.sessionListTitle
    Accessible.name: Tr.assistant.sessionListTitle
    onRejected: Nav.pop()
    BackHandler { when: sheet.kind; onTaken: sheet.kind = "" }

    Row {
        visible: sheet.kind
        x: -10
        bottomPadding: 8
        spacing: 2
        QueltaButton {
            objectName: "assistant-session-back"
            kind: QueltaButton.Ghost
            text: Tr.common.prev
            icon.name: "chevron-left"
            icon.width: 20
            Accessible.name: name.text + ", " + text
            onClicked: sheet.kind = ""
        }
        Label {
            id: name
            height: 40
            verticalAlignment: Text.AlignVCenter
            text: sheet.kinds.find(each => each.name === sheet.kind)?.label ?? ""
            font: Theme.titleLarge
            Accessible.role: Accessible.Heading
        }
    }
    QueltaEmptyState {
        objectName: "assistant-session-empty"
        visible: !sheet.sessions.length
        width: parent.width
        iconName: "history"
        title: Tr.assistant.sessionListEmpty
    }
    Repeater {
        model: sheet.kind ? [] : sheet.kinds.filter(kind => sheet.those(kind.name).length)
        PickerSheetRow {
            id: row
            required property var modelData
            readonly property var inside: sheet.those(modelData.name)
            objectName: "assistant-session-category-" + modelData.name
            implicitHeight: 52
            rightPadding: 38
            text: modelData.label
            note: inside.length
            onClicked: sheet.kind = modelData.name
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
                visible: row.inside.some(sheet.isOpen)
                anchors.fill: parent
                radius: 12
                color: "transparent"
                border { width: 2; color: Theme.primary }
            }
        }
    }
    Repeater {
        model: sheet.kind ? sheet.those(sheet.kind) : []
        SessionRow {
            required property chatSessionMeta modelData
            session: modelData
            current: sheet.isOpen(session)
            renamable: true
            onClicked: Nav.pop(session.key)
            onRenaming: sheet.model.rename(session.key)
        }
    }
}
