import QtQuick
import Quelta.Auth

// The address of an account.
AuthTextField {
    label: Tr.auth.email
    hint: "name@example.com"
    inputMethodHints: Qt.ImhEmailCharactersOnly
}
