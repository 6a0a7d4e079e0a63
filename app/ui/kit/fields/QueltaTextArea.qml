import Quelta.Kit
import QtQuick
import QtQuick.Templates as T

/// Multi-line text field. It grows with the text and then scrolls; Tab moves to the next control.
FieldScope {
    id: control
    property bool framed: true                 // false inside another frame
    property real leading: 1.4
    property alias listening: edit.activeFocus
    property string hint
    property string name: hint                 // accessible name
    property string note                       // accessible description
    property int minimumLines: 3
    property int maximumLines: 5
    property int maximumLength: 0              // 0: unlimited
    // hard limit, if the user may exceed `maximumLength` and shorten the text later
    property int room: maximumLength
    property int reserve: 0                    // what a long paste leaves of it for typing
    property bool counted: maximumLength       // shows the length
    property alias text: edit.text
    property alias cursorPosition: edit.cursorPosition
    property bool submits: false               // Enter does, and Shift+Enter begins a new line
    signal accepted()
    signal shortened()                         // the text was truncated
    /// Overridden by fields that take more than text. Returns true if it handled the clipboard.
    function takes(): bool { return false }
    function paste() {
        if (takes()) return
        const kept = edit.length - (edit.selectionEnd - edit.selectionStart)
        // one more than allowed, so that it is truncated between two characters, and told
        const length = reserve ? Math.max(reserve, room - reserve - kept) : room + 1
        TextEdits.paste(edit.textDocument, edit.selectionStart, edit.selectionEnd, length)
    }
    function insert(text: string) { edit.insert(edit.cursorPosition, text) }

    readonly property real line: Math.round(edit.font.pixelSize * leading)
    onLineChanged: TextEdits.setLineHeight(edit.textDocument, line)
    width: parent ? parent.width : 320
    implicitHeight: frame.height + (counter.visible ? 4 + counter.height : 0)
    opacity: enabled ? 1 : 0.4

    FieldFrame {
        id: frame
        width: parent.width
        height: Math.max(
            control.minimumLines * control.line + 22,
            Math.min(control.maximumLines * control.line + 22, edit.implicitHeight)
        )
        borderColor: control.framed ? Theme.outline : "transparent"
        listening: edit.activeFocus && control.framed
        hovered: pointer.hovered && control.enabled
        HoverHandler { id: pointer }
        Flickable {
            id: view
            anchors.fill: parent
            contentHeight: edit.height
            interactive: contentHeight > height
            clip: interactive
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: QueltaScrollBar { }
            onHeightChanged: follow()
            function follow() {
                const caret = edit.cursorRectangle
                contentY = Math.max(
                    0, Math.min(contentY, caret.y - edit.topPadding),
                    caret.y + caret.height + edit.bottomPadding - height
                )
            }
            TextEdit {
                id: edit
                focus: true
                activeFocusOnTab: true
                width: view.width
                height: Math.max(view.height, implicitHeight)
                // distributes the extra line height, which Qt puts above the text
                topPadding: 11 - placeholder.above
                bottomPadding: 11 + placeholder.above
                leftPadding: 14
                rightPadding: 14
                wrapMode: TextEdit.Wrap
                textFormat: TextEdit.PlainText
                renderType: Theme.renderingOf(length)
                font: Theme.bodyLarge
                color: Theme.ink
                selectByMouse: true
                selectionColor: Theme.fade(Theme.accent, 0.3)
                selectedTextColor: Theme.ink
                Accessible.role: Accessible.EditableText
                Accessible.name: control.name
                Accessible.description: control.note
                Accessible.multiLine: true
                Keys.onPressed: event => {
                    const pastes = control.room > 0 && event.matches(StandardKey.Paste)
                    const enters = control.submits
                        && (event.key === Qt.Key_Return || event.key === Qt.Key_Enter)
                        && !(event.modifiers & Qt.ShiftModifier)
                    event.accepted = pastes || enters
                    if (pastes) control.paste()
                    else if (enters && preeditText) Qt.inputMethod.commit()
                    else if (enters && !event.isAutoRepeat) control.accepted()
                }
                Keys.onTabPressed: nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
                Keys.onBacktabPressed: nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)

                WordSelection { of: edit }
                onCursorRectangleChanged: view.follow()
                Component.onCompleted: TextEdits.setLineHeight(textDocument, control.line)
                onTextChanged: {
                    TextEdits.setLineHeight(textDocument, control.line)
                    // not during a composition, which a change would interrupt
                    if (control.room && !preeditText && length > control.room) {
                        TextEdits.truncate(textDocument, cursorPosition, control.room)
                        control.shortened()
                    }
                }
            }
            Label {
                id: placeholder
                x: 14
                y: 11
                width: view.width - 28
                wrapMode: Text.Wrap
                leading: control.leading
                text: control.hint
                font: edit.font
                color: Theme.mutedForeground
                visible: !edit.length && !edit.preeditText
                Accessible.ignored: true
            }
        }
    }
    Label {
        id: counter
        visible: control.counted
        anchors { right: parent.right; bottom: parent.bottom }
        readonly property int length: edit.length + edit.preeditText.length
        text: length + "/" + control.maximumLength
        font: Theme.labelLarge
        color: length > control.maximumLength ? Theme.error : Theme.mutedForeground
    }
}
