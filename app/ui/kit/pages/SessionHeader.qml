import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Header of a study session with title and progress.
Item {
    id: header
    property string title
    property int position: -1          // negative: no progress is shown
    property int total: 0
    property bool back: false
    default property alias actions: row.data

    readonly property bool counts: position >= 0
    width: parent ? parent.width : implicitWidth
    implicitHeight: 12 + title.height + 16 + 2

    Item {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width, Theme.measure)
        height: parent.height
        QueltaButton {
            visible: header.back
            objectName: "session-header-back"
            x: 8
            y: 12 + Math.round((title.height - height) / 2)
            kind: QueltaButton.GhostCompact
            size: 44
            text: Tr.common.prev
            Accessible.name: header.title + ", " + text
            icon.name: "chevron-left"
            icon.width: 20
            onClicked: Nav.back()
        }
        Label {
            id: title
            x: header.back ? 56 : 20
            y: 12
            width: end.x - x - 12
            height: Math.max(44, implicitHeight)
            verticalAlignment: Text.AlignVCenter
            elide: Text.ElideRight
            text: header.title
            font: header.back ? Theme.titleLarge : Theme.headlineLarge
            Accessible.role: Accessible.Heading
        }
        Row {
            id: end
            anchors { right: parent.right; rightMargin: 20 }
            y: 12 + Math.round((title.height - height) / 2)
            spacing: 8
            Row { id: row; anchors.verticalCenter: parent.verticalCenter; spacing: 8 }
            Rectangle {
                objectName: "session-header-progress-chip"
                anchors.verticalCenter: parent.verticalCenter
                visible: header.counts
                width: widest.advanceWidth + 24
                height: count.implicitHeight + 8
                radius: Math.min(20, height / 2)
                color: Theme.subtleFill
                // constant width during the session
                TextMetrics {
                    id: widest
                    font: count.font
                    text: (header.total + " / " + header.total).replace(/\d/g, "0")
                }
                Label {
                    id: count
                    anchors { centerIn: parent; horizontalCenterOffset: 1 }
                    text: header.position + " / " + header.total
                    font: Theme.labelMedium
                    color: Theme.mutedForeground
                }
            }
        }
    }
    QueltaProgressBar {
        objectName: "session-header-progress-bar"
        anchors.bottom: parent.bottom
        height: 2
        value: header.counts && header.total > 0 ? header.position / header.total : 0
    }
}
