import Quelta.Kit
import QtQuick

/// Text field with a label above, and an optional message below.
FieldScope {
    id: control
    property string label
    property string message
    property bool messageIsError: false
    /// Why the submitted text was refused. Replaces the message until another text is typed, and
    /// the field takes the keys.
    property string refusal
    property string refusedText
    readonly property bool isRefused: refusal && text === refusedText
    onRefusalChanged: {
        refusedText = text
        if (refusal) askAgain()
    }
    /// Error message next to the label, where it doesn't move anything.
    property string fault
    // reserves space for the message
    property bool steady: false
    property bool obscured: false          // hides the text initially
    property bool toggleable: false        // has a button to show and hide the text
    // secrets bypass input methods, so that the same keys give the same characters whether shown or
    // hidden
    property bool sensitiveInput: false
    property bool movesOn: false           // Enter moves to the next control
    property string fieldKey
    property string toggleKey
    property alias text: field.text
    property alias typed: field.typed
    property alias hint: field.placeholderText
    property alias readOnly: field.readOnly
    property alias maximumLength: field.maximumLength
    property alias inputMethodHints: field.inputMethodHints
    signal submitted()
    /// Takes the keys. The next input replaces a text that nobody can see to correct it.
    function askAgain() {
        field.forceActiveFocus()
        if (hidden) field.selectAll()
    }
    /// Passes the buttons inside of a field, which the next Enter would press.
    function nextControl(): Item {
        let next = field.nextItemInFocusChain()
        while (!(next instanceof QueltaField) && around(next) !== next)
            next = next.nextItemInFocusChain()
        return next
    }

    property bool kept: true               // hidden until the user shows it
    readonly property bool hidden: toggleable ? kept : obscured
    Component.onCompleted: kept = obscured
    width: parent ? parent.width : 320
    implicitHeight: column.height

    Timer { id: typing; interval: 1000 }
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
            onTypedChanged: typing.restart()
            onSelectedTextChanged: if (!selectByMouse) deselect()
            onAccepted: {
                if (control.movesOn) control.nextControl().forceActiveFocus(Qt.TabFocusReason)
                control.submitted()
            }
            KeyNavigation.priority: KeyNavigation.AfterItem  // only when the cursor is at the end
            KeyNavigation.right: toggle
            name: control.label
            note: control.fault || below.text
            QueltaButton {
                id: toggle
                visible: control.toggleable
                // one goes on typing, and Tab leads to the next field
                focusPolicy: Qt.NoFocus
                objectName: control.toggleKey
                kind: QueltaButton.GhostCompact
                text: Tr.auth.showPassword
                tip: ""
                Accessible.checkable: true
                Accessible.checked: !control.hidden
                icon.name: control.hidden ? "eye" : "eye-off"
                icon.color: Theme.mutedForeground
                onClicked: control.kept = !control.kept
            }
        }
        FieldMessage {
            id: below
            objectName: control.fieldKey + "-message"
            visible: text || control.steady
            width: parent.width
            text: control.isRefused ? control.refusal : control.message
            isError: control.isRefused || control.messageIsError
            early: typing.running
        }
    }
}
