import Quelta.Kit
import QtQuick

/// The centred column of a page, which scrolls when it is taller than its room.
ScrollArea {
    id: view
    property real measure: Theme.measure      // forms are narrower
    property alias spacing: column.spacing
    property alias topPadding: column.topPadding
    property alias bottomPadding: column.bottomPadding
    default property alias content: column.data

    leads: true
    implicitHeight: column.height
    contentHeight: column.height

    Column {
        id: column
        x: Math.round((view.width - width) / 2)
        width: Math.min(view.width, view.measure) - 40
    }
}
