import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// The one-line text field, outlined or filled.
T.TextField {
    id: control
    property bool filled: false
    property string name: placeholderText      // as a screen reader says it
    property color borderColor: filled ? "transparent" : Theme.outline
    property string iconName
    /// Small buttons at the field's end.
    default property alias tools: tail.data
    /// What the learner sees as typed: the text together with the syllable that is still being
    /// composed.
    readonly property string typed: text.slice(0, cursorPosition)
        + preeditText
        + text.slice(cursorPosition)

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
    // until somebody types, a long text is read from its beginning
    autoScroll: activeFocus
    selectionColor: Theme.fade(Theme.accent, 0.3)
    selectedTextColor: Theme.ink
    passwordCharacter: "•"
    Accessible.name: name
    // A pasted line end could not be seen here. Between words it turns into a space, but addresses
    // and passwords have no words.
    readonly property bool wordless: inputMethodHints & (
        Qt.ImhEmailCharactersOnly | Qt.ImhSensitiveData
    )
    onTextChanged: {
        const ends = /[\n\r\u2028\u2029]/
        const plain = text.replace(/\s+/g, (blank, at) => {
            if (!ends.test(blank)) return blank
            if (wordless) return blank.split(ends).join("")
            return at && at + blank.length < length ? " " : ""
        })
        if (plain === text) return
        const behind = length - cursorPosition
        remove(0, length)
        insert(0, plain)
        cursorPosition = length - behind
    }
    // an input method that finishes its word shows it
    onCursorVisibleChanged: if (!activeFocus) cursorVisible = false
    // Enter ends a word that is still being composed, and no more than that
    Keys.onPressed: event => {
        event.accepted = preeditText !== ""
            && (event.key === Qt.Key_Return || event.key === Qt.Key_Enter)
        if (event.accepted) Qt.inputMethod.commit()
    }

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
        // whoever types on a button doesn't type into the field
        Keys.onPressed: event => event.accepted = event.key !== Qt.Key_Escape
    }
    background: FieldFrame {
        filled: control.filled
        borderColor: control.borderColor
        listening: control.activeFocus
        hovered: control.hovered && control.enabled
        Icon {
            x: 12
            anchors.verticalCenter: parent.verticalCenter
            name: control.iconName
            color: Theme.mutedForeground
        }
    }
}
