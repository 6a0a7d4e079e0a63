import Quelta.Kit
import QtQuick

/// Every text of the interface. It is never read as markup.
EvenText {
    /// Line height of running text, as a multiple of the font's size; 0 is the font's own height.
    property real leading: 0
    readonly property real line: Math.round(font.pixelSize * leading)
    readonly property real above: leading ? Math.round((line - font.pixelSize * 1.193) / 2) : 0

    textFormat: Text.PlainText
    color: Theme.ink
    font: Theme.bodyMedium
    lineHeightMode: leading ? Text.FixedHeight : Text.ProportionalHeight
    lineHeight: leading ? line : 1
    topPadding: above          // all of the extra height would stand below the line: share it out
    bottomPadding: -above
    Accessible.role: Accessible.StaticText
    Accessible.name: text
}
