import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Search field. Searches on Enter, not while typing. Erasing the text also ends the search, so
/// that an empty field never hides a filter.
FieldScope {
    id: control
    property alias text: field.text
    property alias hint: field.placeholderText
    property string fieldKey
    property string errorText
    property bool hasButton: true      // to search without the keyboard, and to say that one has to
    property real minimumHeight: 44    // height of the field without its error message
    signal submitted(string text)
    signal cleared()

    width: parent ? parent.width : 320
    implicitHeight: column.height
    function empty() {
        field.forceActiveFocus()
        field.clear()
        cleared()
    }
    Keys.onEscapePressed: event => {
        event.accepted = field.typed !== ""
        if (event.accepted) empty()
    }

    Column {
        id: column
        width: parent.width
        spacing: 8
        QueltaField {
            id: field
            objectName: control.fieldKey
            focus: true
            width: parent.width
            maximumLength: 200             // servers refuse very long addresses
            implicitHeight: Math.max(control.minimumHeight, contentHeight + 12)
            filled: true
            joinsLines: true
            borderColor: control.errorText ? Theme.error : "transparent"
            iconName: "search"
            onAccepted: control.submitted(text)
            onTextEdited: if (!text && !preeditText) control.cleared()
            note: control.errorText
            AuthTextLink {
                objectName: "search-submit"
                visible: control.hasButton && field.typed.trim()
                height: 28
                underlined: false
                text: Tr.common.search
                Accessible.role: Accessible.Button
                onClicked: {
                    field.forceActiveFocus()
                    control.submitted(field.text)
                }
            }
            QueltaButton {
                objectName: "search-clear"
                visible: field.typed
                kind: QueltaButton.GhostCompact
                size: 28
                text: Tr.handwriting.clear
                tip: ""
                icon.name: "x"
                icon.color: Theme.mutedForeground
                onClicked: control.empty()
            }
        }
        FieldMessage {
            width: parent.width
            text: control.errorText
            isError: true
            maximumLineCount: 2
        }
    }
}
