import QtQuick
import Quelta.Progress

/// Placeholder of a chart without data.
Item {
    width: parent ? parent.width : implicitWidth
    implicitHeight: 96
    Label { anchors.centerIn: parent; text: Tr.stats.noData; color: Theme.mutedForeground }
}
