pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Proposed changes of the assistant, for selection and confirmation.
Item {
    id: card
    required property AssistantViewModel conversation
    readonly property assistantState state: conversation.state
    readonly property list<proposedChange> changes: state.changes
    property proposedChange none
    readonly property int chosen: Array.from(changes).filter(isSelected).length

    function isSelected(change: proposedChange): bool { return change.selected }
    function value(change: proposedChange, key: string): string {
        return change.values[Array.from(change.keys).indexOf(key)] ?? ""
    }
    function title(change: proposedChange): string {
        const subject = Array.from(change.about, key => value(change, key)).filter(text => text)
        return Tr.aiActions[change.textKey] + " · " + subject.join(" → ")
    }
    function field(key: string, value: string): string {
        const texts = Tr.aiActions
        if (key === "jlptLevel")
            return texts.jlpt + " " + (/^\d+$/.test(value) ? "N" + value : texts.jlptNone)
        const flag = texts[key + (value === "true" ? "Yes" : "No")]
        return (texts[key] ?? key) + " " + (flag ?? value)
    }
    function detail(change: proposedChange, key: string): string {
        return Array.from(change.about).includes(key) ? "" : field(key, value(change, key))
    }
    function details(change: proposedChange): string {
        return Array.from(change.keys, key => detail(change, key)).filter(text => text).join(" · ")
    }

    component Remark: Row {
        property alias text: label.text
        visible: text
        topPadding: 12
        spacing: 8
        Icon { y: 1; name: "info"; size: 16; color: Theme.mutedForeground }
        Label {
            id: label
            width: column.width - 24
            wrapMode: Text.Wrap
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
    }

    implicitHeight: column.height + 40
    Rectangle {
        id: frame
        width: Math.min(parent.width, 640)
        height: parent.height
        radius: 12
        color: Theme.cardSurface
        border { width: 1; color: Theme.strongBorder }
    }
    Column {
        id: column
        x: 20
        y: 20
        width: frame.width - 40
        Paragraph {
            text: Tr.aiActions.title
            font: Theme.titleSmall
            Accessible.role: Accessible.Heading
        }
        Gap { height: 4 }
        Paragraph {
            leading: 1.4
            text: Tr.aiActions.descriptionText
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Gap { height: 12 }
        Repeater {
            model: card.changes.length         // keeps the delegates when a selection changes
            Item {
                id: row
                required property int index
                readonly property proposedChange change: card.changes[index] ?? card.none
                readonly property string title: card.title(change)
                width: column.width
                height: texts.height + 20
                Divider { visible: row.index }
                AuthCheckboxRow {
                    objectName: "ai-action-" + row.index
                    // a click doesn't take the focus from the text field
                    focusPolicy: Qt.TabFocus
                    anchors.fill: parent
                    enabled: !card.state.running
                    opacity: 1
                    checked: row.change.selected
                    Accessible.name: row.title
                    Accessible.description: card.details(row.change)
                    onClicked: card.conversation.selectChange(row.index, !row.change.selected)
                }
                Column {
                    id: texts
                    x: 30
                    y: 10
                    width: parent.width - x
                    spacing: 4
                    opacity: row.change.selected ? 1 : 0.5
                    Paragraph { leading: 1.4; text: row.title; font: Theme.face(14, 500, 0) }
                    Paragraph {
                        visible: text
                        text: card.details(row.change)
                        font: Theme.bodySmall
                        color: Theme.mutedForeground
                    }
                }
            }
        }
        Gap { height: 4 }
        Divider { }
        Label {
            objectName: "ai-actions-progress"
            visible: card.state.running
            topPadding: 12
            text: Tr.aiActions.runningProgress(card.state.settled, card.chosen)
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Remark { text: card.state.running ? "" : Tr.aiActions.discardedByQuestion }
        Remark { text: card.state.incomplete ? Tr.aiActions.incompleteNote : "" }
        Remark { objectName: "ai-actions-postponed"; text: card.state.outcome }
        Gap { height: 16 }
        ActionPair {
            primary: QueltaButton {
                objectName: "ai-actions-confirm"
                text: Tr.aiActions.applySelected(card.chosen)
                busy: card.state.running
                enabled: card.chosen
                onClicked: card.conversation.confirmChanges()
            }
            secondary: QueltaButton {
                objectName: "ai-actions-cancel"
                kind: QueltaButton.Outline
                text: Tr.aiActions.discardAll
                enabled: !card.state.running
                onClicked: card.conversation.discardChanges()
            }
        }
    }
}
