import Quelta.Kit
import QtQuick

/// Signs in with an account of somebody else. Where that can't work, a press says why.
QueltaButton {
    property bool available: true
    property string unavailableText
    signal signIn()

    kind: QueltaButton.Outline
    font: Theme.titleSmall
    width: parent ? parent.width : implicitWidth
    onClicked: available ? signIn() : Notices.show(unavailableText)
}
