import QtQuick
import Quelta.Welcome

/// Centred text with balanced line lengths.
Label {
    id: text
    readonly property real most: parent?.width ?? 480
    readonly property int lines: Math.ceil(measure.advanceWidth / most)
    TextMetrics { id: measure; text: text.text; font: text.font }

    anchors.horizontalCenter: parent?.horizontalCenter
    width: lines > 1 ? Math.min(most, measure.advanceWidth / lines + 44) : most
    wrapMode: Text.Wrap
    horizontalAlignment: Text.AlignHCenter
    leading: 1.5
    color: Theme.mutedForeground
}
