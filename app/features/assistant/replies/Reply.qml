pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Text of a reply in a single TextEdit, for continuous selection. Decorations are drawn behind and
/// above it.
ReplyText {
    id: reply
    property real margin: 0   // empty space beside the text, where a selection may begin
    implicitHeight: words.height
    edit: words
    font: Theme.bodyLarge
    muted: Theme.mutedForeground
    accent: Theme.accent

    Repeater {
        model: reply.boxes
        Rectangle {
            required property replyMark row
            x: row.x; y: row.y; width: row.width; height: row.height
            radius: row.number
            color: Theme.cardSurface
            border { width: 1; color: Theme.outline }
        }
    }
    Repeater {
        model: reply.lines
        Rectangle {
            required property replyMark row
            x: row.x; y: Math.round(row.y); width: row.width; height: row.height
            color: row.number ? Theme.outlineVariant : Theme.outline
        }
    }
    TextEdit {
        id: words
        x: -reply.margin
        width: parent.width + 2 * reply.margin
        leftPadding: reply.margin
        rightPadding: reply.margin
        readOnly: true
        selectByMouse: true
        wrapMode: TextEdit.Wrap
        color: Theme.ink
        selectionColor: Theme.fade(Theme.accent, 0.3)
        selectedTextColor: Theme.ink
        Accessible.role: Accessible.StaticText
        Accessible.name: reply.spoken
        onLinkActivated: link => {
            const search = reply.searchAt(link)
            if (String(search)) Qt.openUrlExternally(search)
        }
        WordSelection { of: words }
        HoverHandler { enabled: words.hoveredLink; cursorShape: Qt.PointingHandCursor }
        Keys.onShortcutOverride: event => event.accepted = event.matches(StandardKey.Copy)
        Keys.onPressed: event => {
            event.accepted = event.matches(StandardKey.Copy)
            if (event.accepted) reply.copy()
        }
    }
    Repeater {
        model: reply.above
        Label {
            required property replyMark row
            x: Math.round(row.x + (row.width - width) / 2)
            y: Math.round(row.y)
            text: row.text
            font: Theme.face(row.number / Appearance.textScale, 500, 0)
            color: Theme.mutedForeground
            Accessible.ignored: true
        }
    }
    Repeater {
        model: reply.citations
        Citation {
            required property replyMark row
            x: row.x; y: Math.round(row.y); width: row.width; height: row.height
            number: row.number
            source: reply.sources[row.number - 1]
        }
    }
    Repeater {
        model: reply.formulas
        FormulaPicture {
            required property replyMark row
            x: Math.round(row.x)
            y: Math.round(row.y)
            width: Math.ceil(row.width)
            height: Math.ceil(row.height)
            tex: row.text
            display: row.number
            ink: Theme.ink
        }
    }
}
