import QtQuick
import Quelta.Progress

/// Row of a distribution: label, relative bar and numbers.
Item {
    id: row
    property alias text: label.text
    property color color
    property int count
    property real part                     // relative to the longest bar
    property string share                  // percentage of the total, if shown
    property bool dotted: false            // dotted, if the colour belongs to another chart

    readonly property real unit: Theme.bodySmall.pixelSize
    width: parent ? parent.width : implicitWidth
    implicitHeight: Math.max(20, label.implicitHeight)
    Accessible.role: Accessible.StaticText
    Accessible.name: text + " " + figure.text + " " + share

    Rectangle {
        visible: row.dotted
        anchors.verticalCenter: parent.verticalCenter
        width: 8
        height: 8
        radius: 4
        color: row.color
    }
    Label {
        id: label
        x: row.dotted ? 14 : 0
        width: row.unit * 5
        anchors.verticalCenter: parent.verticalCenter
        elide: Text.ElideRight
        font: Theme.bodySmall
        color: Theme.mutedForeground
        Accessible.ignored: true
    }
    QueltaProgressBar {
        anchors { left: label.right; right: figure.left; verticalCenter: parent.verticalCenter }
        height: 8
        value: row.part > 0 ? Math.max(row.part, 8 / width) : 0
        fill: row.color
    }
    Label {
        id: figure
        anchors { right: percent.left; verticalCenter: parent.verticalCenter }
        width: row.unit * 4
        horizontalAlignment: Text.AlignRight
        text: row.count
        font: Theme.face(14, 600, 0)
        Accessible.ignored: true
    }
    Label {
        id: percent
        anchors { right: parent.right; verticalCenter: parent.verticalCenter }
        width: text ? row.unit * 3.4 : 0
        horizontalAlignment: Text.AlignRight
        text: row.share
        font: Theme.bodySmall
        color: Theme.mutedForeground
        Accessible.ignored: true
    }
}
