import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// Single-line text field, outlined or filled.
T.TextField {
    id: control
    property bool filled: false
    property string name: placeholderText      // accessible name
    property string note                       // accessible description
    property color borderColor: filled ? "transparent" : Theme.outline
    property string iconName
    property bool joinsLines: false            // of Japanese, as a document may have wrapped them
    /// Small buttons at the end of the field.
    default property alias tools: tail.data
    /// The visible text up to the cursor, including the composition of an input method.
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
    // without the focus, a long text shows its beginning
    autoScroll: activeFocus
    selectionColor: Theme.fade(Theme.accent, 0.3)
    selectedTextColor: Theme.ink
    passwordCharacter: "•"
    Accessible.name: name
    Accessible.description: note
    // Pasted line breaks become spaces, or are removed, as in addresses and passwords.
    // Invisible characters, which would keep searches from finding a word, stay only in passwords.
    readonly property bool secret: inputMethodHints & Qt.ImhSensitiveData
    readonly property bool wordless: secret || inputMethodHints & Qt.ImhEmailCharactersOnly
    onTextChanged: if (activeFocus) clean()
    function clean() {
        const ends = /[\n\r\u2028\u2029]/, japanese = /[\u3001-\u30ff\u3400-\u9fff\uff01-\uff9f]/
        const visible = secret ? text : TextEdits.visible(text)
        const plain = visible.replace(/\s+/g, (blank, at) => {
            if (!ends.test(blank)) return blank
            if (wordless) return blank.split(ends).join("")
            const before = visible.charAt(at - 1), after = visible.charAt(at + blank.length)
            const joined = joinsLines && japanese.test(before) && japanese.test(after)
            return before && after && !joined ? " " : ""
        })
        if (plain === text) return
        const behind = length - cursorPosition
        remove(0, length)
        insert(0, plain)
        cursorPosition = length - behind
    }
    // hides the cursor that a committing input method would show again
    onCursorVisibleChanged: if (!activeFocus) cursorVisible = false
    // During a composition, Enter only commits it. A held one must not submit the next form, too.
    Keys.onPressed: event => {
        const enters = event.key === Qt.Key_Return || event.key === Qt.Key_Enter
        event.accepted = enters && (preeditText !== "" || event.isAutoRepeat)
        if (enters && preeditText) Qt.inputMethod.commit()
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
        // of the keys pressed on a tool button, the field only gets those that lead away
        Keys.onPressed: event => {
            event.accepted = event.key !== Qt.Key_Escape
                && event.key !== Qt.Key_Tab
                && event.key !== Qt.Key_Backtab
        }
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
