import QtQuick
import Quelta.Cards

/// The dictionary's meaning in a single line. A click expands it.
Pressable {
    id: line
    property var meanings: []
    property bool emphasised: false            // shown instead of a meaning by the user
    readonly property bool more: meanings.length > 1

    objectName: "word-detail-dictionary-meaning"
    width: parent ? parent.width : implicitWidth
    readOnly: !more
    text: meanings.join(", ")
    font: emphasised ? Theme.titleSmall : Theme.bodySmall
    ink: emphasised ? Theme.ink : Theme.mutedForeground
    onClicked: sheet.open("Cards/DictionaryMeaningsSheet", { meanings })
    Accessible.name: Tr.wordDetail.dictionaryMeaning + ": " + text
    SheetOpener { id: sheet }

    background: Item { StateTint { control: line; radius: 8 } FocusRing { visible: line.ringed } }
    contentItem: Item {
        implicitHeight: Math.max(24, said.implicitHeight)
        readonly property real start: line.emphasised ? 0 : Math.max(160, name.implicitWidth + 16)
        readonly property real room: width - start - (line.more ? 24 : 0)
        Label {
            id: name
            visible: !line.emphasised
            anchors.baseline: said.baseline
            text: Tr.wordDetail.dictionaryMeaning
            font: Theme.labelLarge
            color: Theme.mutedForeground
        }
        Label {
            id: said
            x: parent.start + (line.emphasised ? Math.round((parent.room - width) / 2) : 0)
            width: Math.min(implicitWidth, parent.room)
            anchors.verticalCenter: parent.verticalCenter
            elide: Text.ElideRight
            text: line.text
            font: line.font
            color: line.ink
        }
        Icon {
            visible: line.more
            x: line.emphasised ? said.x + said.width + 8 : parent.width - width
            anchors.verticalCenter: parent.verticalCenter
            name: "chevron-down"
            size: 16
            color: Theme.mutedForeground
        }
    }
}
