import QtQuick
import Quelta.Words

/// Section of the word page with its title in the margin, or above with large text.
Item {
    id: section
    property alias title: title.text
    required property real titleAt         // aligned with the first line of the content
    property alias mark: side.data         // below the title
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
