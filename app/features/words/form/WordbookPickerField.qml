pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Words.Form

/// Selection of wordbooks in a sheet. Only signals the new selection: the owner keeps it.
Pressable {
    id: field
    required property WordbookOffer offer
    property var selectedWordbookIds: []
    property var unavailableIds: []            // selected, but no longer available
    property string placeholder: Tr.wordForm.selectWordbooksPlaceholder
    // label for an empty selection, if that is allowed
    property string allLabel
    signal edited(var wordbookIds)

    function nameOf(id: string): string {
        if (offer.status !== ViewModel.Ready) return ""
        const isSubscribed = Array.from(offer.state.subscribed).includes(id)
        return offer.nameOf(id) + (isSubscribed ? " " + Tr.wordbooks.subscribed : "")
    }
    function labelOf(id: string): string {
        return unavailableIds.includes(id)
            ? (nameOf(id) + " " + Tr.wordbooks.unavailable).trim()
            : nameOf(id) || id
    }

    objectName: "wordbook-picker-field"
    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(44, chips.height + 16)
    text: Tr.wordForm.selectWordbooks
    Accessible.name: [
        text, ...(selectedWordbookIds.length ? selectedWordbookIds.map(labelOf) : [placeholder])
    ].join(", ")
    onClicked: sheet.open("Words/Form/WordbookPickerSheet", {
        offer, chosen: selectedWordbookIds, allLabel
    })
    SheetOpener { id: sheet; onAnswered: chosen => field.edited(chosen) }

    AsyncArea { of: field.selectedWordbookIds.length ? field.offer : null }
    background: FieldFrame {
        StateTint { control: field; radius: 8 }
        FocusRing { visible: field.ringed }
    }
    contentItem: Item {
        Label {
            x: 14
            width: parent.width - 54
            anchors.verticalCenter: parent.verticalCenter
            visible: !field.selectedWordbookIds.length
            elide: Text.ElideRight
            text: field.placeholder
            font: Theme.bodyLarge
            color: Theme.mutedForeground
        }
        Flow {
            id: chips
            x: 12
            width: parent.width - 52
            anchors.verticalCenter: parent.verticalCenter
            spacing: 4
            Repeater {
                model: field.selectedWordbookIds
                TagInputChip {
                    required property string modelData
                    objectName: field.unavailableIds.includes(modelData)
                        ? "wordbook-picker-unavailable-" + modelData
                        : ""
                    removeKey: "wordbook-picker-remove-" + modelData
                    width: Math.min(implicitWidth, chips.width)
                    height: Theme.forText(24)
                    tag: field.labelOf(modelData)
                    removeLabel: Tr.common.remove(tag)
                    onRemoved: {
                        field.forceActiveFocus()       // this chip disappears
                        field.edited(field.selectedWordbookIds.filter(id => id !== modelData))
                    }
                }
            }
        }
        Icon {
            anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter }
            name: "chevron-down"
            size: 16
            color: Theme.mutedForeground
        }
    }
}
