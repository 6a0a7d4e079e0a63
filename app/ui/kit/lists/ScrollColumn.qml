import Quelta.Kit
import QtQuick

/// Centred column of a page, which scrolls if it doesn't fit.
ScrollArea {
    id: view
    property real measure: Theme.measure      // maximum width; smaller for forms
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
