import Quelta.Kit
import QtQuick

/// Row of a settings list: title, value and chevron.
Pressable {
    id: row
    property string value
    property color valueColor: Theme.mutedForeground
    property bool last: false              // without a separator
    property bool destructive: false
    // false for a read-only value
    property bool leads: true
    property bool outside: false           // opens in the browser

    ink: destructive ? Theme.error : Theme.ink
    width: parent ? parent.width : implicitWidth
    implicitWidth: 320
    implicitHeight: Math.max(52, label.implicitHeight + 16, shown.implicitHeight + 16)
    readOnly: !leads
    opacity: enabled ? 1 : 0.5
    font: Theme.face(14, 500, 0)
    Accessible.name: value ? text + ", " + value : text

    background: Item {
        Divider { visible: !row.last; anchors.bottom: parent.bottom }
        Item {
            anchors { fill: parent; leftMargin: -12; rightMargin: -12 }
            StateTint { control: row; radius: 8 }
            FocusRing { visible: row.ringed; anchors.margins: 0 }
        }
    }
    contentItem: Item {
        id: line
        readonly property real start: row.icon.name ? 30 : 0
        readonly property real room: width - start - 22
        Icon {
            anchors.verticalCenter: parent.verticalCenter
            name: row.icon.name
            color: row.destructive ? Theme.error : Theme.mutedForeground
        }
        Label {
            id: label
            x: line.start
            width: row.value ? line.room / 2 : line.room
            anchors.verticalCenter: parent.verticalCenter
            wrapMode: Text.Wrap
            maximumLineCount: row.value ? 2 : 1000
            elide: row.value ? Text.ElideRight : Text.ElideNone
            text: row.text
            font: row.font
            color: row.ink
        }
        Label {
            id: shown
            x: line.start + line.room / 2
            width: line.room / 2
            leftPadding: 8
            anchors.verticalCenter: parent.verticalCenter
            horizontalAlignment: Text.AlignRight
            wrapMode: Text.Wrap
            maximumLineCount: 2
            elide: Text.ElideRight
            text: row.value
            color: row.valueColor
        }
        Icon {
            visible: row.leads
            x: parent.width - (row.outside ? 16 : 11)
            anchors.verticalCenter: parent.verticalCenter
            name: row.outside ? "external-link" : "chevron-right"
            size: 16
            color: Theme.mutedForeground
        }
    }
}
