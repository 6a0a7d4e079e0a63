import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// The one-line text field, outlined or filled.
T.TextField {
    id: control
    property bool filled: false
    property color borderColor: filled ? "transparent" : Theme.outline
    property string iconName
    /// Small buttons at the field's end.
    default property alias tools: tail.data
    /// What the learner sees as typed: the text together with the syllable that is still being composed.
    readonly property string typed: text.slice(0, cursorPosition) + preeditText + text.slice(cursorPosition)

    implicitWidth: 200
    implicitHeight: Math.max(44, contentHeight + 16)
    leftPadding: iconName ? 38 : 14
    rightPadding: tail.children.length ? tail.width + 12 : 14
    verticalAlignment: TextInput.AlignVCenter
    font: Theme.bodyLarge
    color: Theme.ink
    opacity: enabled ? 1 : 0.4
    hoverEnabled: true
    selectByMouse: true
    selectionColor: Theme.fade(Theme.accent, 0.3)
    selectedTextColor: Theme.ink
    passwordCharacter: "•"
    Accessible.name: placeholderText

    Label {
        x: control.leftPadding
        anchors.verticalCenter: parent.verticalCenter
        width: control.width - x - control.rightPadding
        elide: Text.ElideRight
        text: control.placeholderText
        font: control.font
        color: Theme.mutedForeground
        visible: !control.length && !control.preeditText
        Accessible.ignored: true
    }
    Row {
        id: tail
        spacing: 4
        anchors { right: parent.right; rightMargin: 6; verticalCenter: parent.verticalCenter }
    }
    background: Rectangle {
        radius: 8
        color: control.filled ? Theme.subtleFill : "transparent"
        border {
            width: control.activeFocus || control.borderColor.a ? 1 : 0
            color: control.borderColor.a && control.filled ? control.borderColor : control.activeFocus ? Theme.primary
                 : control.hovered && control.enabled ? Theme.outlineVariant : control.borderColor
        }
        // the halo tells the field that listens from one that is merely framed
        Rectangle {
            anchors { fill: parent; margins: -3 }
            radius: 11
            color: "transparent"
            border { width: 3; color: Theme.fade(Theme.accent, Theme.dark ? 0.45 : 0.2) }
            visible: control.activeFocus
        }
        Icon { x: 12; anchors.verticalCenter: parent.verticalCenter; name: control.iconName; color: Theme.mutedForeground }
    }
}
