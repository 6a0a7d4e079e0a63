import Quelta.Kit
import QtQuick

/// A text field with its name above it and, when there is something to say, a message below it.
FocusScope {
    id: control
    property string label
    property string message
    property bool messageIsError: false
    /// What is wrong with the text, said beside the label: nothing moves when it comes and goes.
    property string fault
    // keeps the room of a message that comes and goes while one types
    property bool steady: false
    property bool obscured: false          // hides the text at first
    property bool toggleable: false        // lets the learner show and hide it
    // a secret that no input method may learn: the keys give the same letters whether it is shown
    // or not
    property bool sensitiveInput: false
    property bool movesOn: false           // Enter goes to the next field
    property string fieldKey
    property string toggleKey
    property alias text: field.text
    property alias typed: field.typed
    property alias hint: field.placeholderText
    property alias readOnly: field.readOnly
    property alias maximumLength: field.maximumLength
    property alias inputMethodHints: field.inputMethodHints
    signal submitted()
    /// What is typed or pasted next takes the place of what is there.
    function askAgain() {
        field.forceActiveFocus()
        field.selectAll()
    }

    property bool kept: true               // until the learner shows it
    readonly property bool hidden: toggleable ? kept : obscured
    Component.onCompleted: kept = obscured
    width: parent ? parent.width : 320
    implicitHeight: column.height

    Column {
        id: column
        width: parent.width
        spacing: 8
        Paragraph {
            text: control.label
            font: Theme.bodySmall
            Accessible.ignored: true
            FieldMessage {
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                width: Math.min(implicitWidth, parent.width * 0.75)
                maximumLineCount: 1
                text: control.fault
                isError: true
            }
        }
        QueltaField {
            id: field
            objectName: control.fieldKey
            focus: true
            width: parent.width
            echoMode: control.hidden ? TextInput.Password : TextInput.Normal
            inputMethodHints: control.sensitiveInput
                ? Qt.ImhHiddenText | Qt.ImhSensitiveData | Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
                : Qt.ImhNone
            selectByMouse: !(readOnly && control.hidden)
            onSelectedTextChanged: if (!selectByMouse) deselect()
            onAccepted: {
                if (control.movesOn) nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
                control.submitted()
            }
            KeyNavigation.priority: KeyNavigation.AfterItem     // behind the last letter
            KeyNavigation.right: toggle
            name: control.label
            Accessible.description: control.fault || control.message
            QueltaButton {
                id: toggle
                visible: control.toggleable
                focusPolicy: Qt.ClickFocus       // whoever goes on to the next field types there
                objectName: control.toggleKey
                kind: QueltaButton.GhostCompact
                text: control.label
                tip: ""
                Accessible.checkable: true
                Accessible.checked: !control.hidden
                icon.name: control.hidden ? "eye" : "eye-off"
                icon.color: Theme.mutedForeground
                onClicked: control.kept = !control.kept
            }
        }
        FieldMessage {
            objectName: control.fieldKey + "-message"
            visible: text || control.steady
            width: parent.width
            text: control.message
            isError: control.messageIsError
        }
    }
}
