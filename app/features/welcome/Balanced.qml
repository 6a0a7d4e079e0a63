import QtQuick
import Quelta.Welcome

/// A centred text whose lines are about equally long, so that no single word is left for the last
/// one.
Label {
    id: text
    property real most: 480
    readonly property int lines: Math.ceil(measure.advanceWidth / most)
    TextMetrics { id: measure; text: text.text; font: text.font }

    anchors.horizontalCenter: parent?.horizontalCenter
    width: lines > 1 ? Math.min(most, measure.advanceWidth / lines + 44) : most
    wrapMode: Text.Wrap
    horizontalAlignment: Text.AlignHCenter
    leading: 1.5
    color: Theme.mutedForeground
}
