import QtQuick
import Quelta.Cards

/// Japanese text whose kanji are underlined with dots. Clicking one opens its card.
Item {
    id: control
    property string text
    property font font: Theme.bodyLarge
    property color color: Theme.ink
    // line height relative to the font size; 0 is the font's default
    property real leading
    property int horizontalAlignment: Text.AlignLeft
    /// Character sequence that `gap` replaces in the text.
    property string placeholder
    property Component gap

    implicitWidth: edit.implicitWidth
    implicitHeight: edit.implicitHeight
    baselineOffset: edit.baselineOffset

    TextEdit {
        id: edit
        width: control.width
        enabled: false
        readOnly: true
        textFormat: TextEdit.PlainText
        wrapMode: TextEdit.Wrap
        font: control.font
        color: control.color
        horizontalAlignment: control.horizontalAlignment
        Accessible.ignored: true
    }
    KanjiMarks {
        id: marks
        anchors { fill: edit; bottomMargin: -4 }
        document: edit.textDocument
        text: control.text
        placeholder: control.placeholder
        gap: control.gap
        lineHeight: Math.round(control.font.pixelSize * control.leading)
        color: Theme.fade(Theme.mutedForeground, 0.4)
        litColor: Theme.accent
        onChosen: (kanji, x, top, bottom) => KanjiCards.show(
            kanji, mapToItem(null, x, bottom), bottom - top
        )
        Accessible.role: activeFocusOnTab ? Accessible.Link : Accessible.StaticText
        Accessible.name: control.text
        Accessible.onPressAction: open()

        Announcement {
            text: marks.reached
            x: marks.reachedAt.x
            y: marks.reachedAt.y
            width: marks.reachedAt.width
            height: marks.reachedAt.height
            FocusRing { corner: 1 }
        }
    }
}
