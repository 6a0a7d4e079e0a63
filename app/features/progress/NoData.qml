import QtQuick
import Quelta.Progress

/// Stands in the place of a chart.
Item {
    width: parent ? parent.width : implicitWidth
    implicitHeight: 96
    Label { anchors.centerIn: parent; text: Tr.stats.noData; color: Theme.mutedForeground }
}
