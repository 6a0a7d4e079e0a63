import QtQuick
import Quelta.Auth

/// Email field. Validated when the focus leaves it.
AuthTextField {
    property bool written: false

    label: Tr.auth.email
    hint: "name@example.com"
    inputMethodHints: Qt.ImhEmailCharactersOnly
    fault: written && typed && !FormRules.isEmail(typed) ? Tr.auth.emailForm : ""
    Component.onCompleted: written = typed !== ""
    onActiveFocusChanged: if (!activeFocus && typed) written = true
    onSubmitted: written = true
}
