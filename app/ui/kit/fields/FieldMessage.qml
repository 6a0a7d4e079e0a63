import Quelta.Kit
import QtQuick

/// Message below a field.
Item {
    id: control
    property bool isError: false
    property bool early: false         // the error may vanish while the user types on
    property alias text: label.text
    property alias maximumLineCount: label.maximumLineCount

    visible: text
    implicitWidth: label.x + Math.ceil(measure.advanceWidth) + 1
    implicitHeight: label.height

    TextMetrics { id: measure; text: label.text; font: label.font }
    Icon {
        id: sign
        visible: control.isError && control.text
        y: Math.round((label.height / label.lineCount - height) / 2)  // aligned with the first line
        name: "circle-alert"
        size: 16
        color: Theme.error
    }
    Label {
        id: label
        x: sign.visible ? sign.width + 4 : 0
        width: parent.width - x
        font: Theme.labelLarge
        color: control.isError ? Theme.ink : Theme.mutedForeground
        wrapMode: Text.Wrap
        elide: Text.ElideRight
    }
    Announcement { text: control.isError && !control.early ? label.text : "" }
}
