import Quelta.Kit
import QtQuick

/// Base of all texts. Always plain text, never markup.
EvenText {
    /// Line height of running text relative to the font size; 0 is the font's default.
    property real leading: 0
    readonly property real line: Math.round(font.pixelSize * leading)
    readonly property real above: leading ? Math.round((line - font.pixelSize * 1.193) / 2) : 0

    textFormat: Text.PlainText
    horizontalAlignment: Text.AlignLeft  // also of Hebrew, which would be right-aligned by default
    color: Theme.ink
    font: Theme.bodyMedium
    lineHeightMode: leading ? Text.FixedHeight : Text.ProportionalHeight
    lineHeight: leading ? line : 1
    topPadding: above          // distributes the extra line height, which Qt puts below the line
    bottomPadding: -above
    Accessible.role: Accessible.StaticText
    Accessible.name: text
}
