import QtQuick
import Quelta.Auth

/// The address of an account. What is wrong with it is said once the learner has gone on.
AuthTextField {
    property bool written: false

    label: Tr.auth.email
    hint: "name@example.com"
    inputMethodHints: Qt.ImhEmailCharactersOnly
    fault: written && typed && !FormRules.isEmail(typed) ? Tr.auth.emailForm : ""
    onActiveFocusChanged: if (!activeFocus && typed) written = true
    onSubmitted: written = true
}
