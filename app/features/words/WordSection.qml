import QtQuick
import Quelta.Words

/// A part of the word's page: its name stands in the margin, what it holds beside it. Large text
/// has no room for a margin.
Item {
    id: section
    property alias title: title.text
    property real titleAt: 11              // on the line of the first thing beside it
    property alias mark: side.data         // below the name
    property alias spacing: body.spacing
    default property alias content: body.data

    readonly property bool above: Appearance.textScale >= 1.3
    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(side.y + side.height, body.y + body.height)

    Column {
        id: side
        y: section.above ? 0 : section.titleAt
        width: section.above ? section.width : 164
        spacing: 8
        SectionOverline { id: title; width: parent.width; wrapMode: Text.Wrap }
    }
    Column {
        id: body
        x: section.above ? 0 : 180
        y: section.above ? side.height + 8 : 0
        width: section.width - x
        spacing: 8
    }
}
