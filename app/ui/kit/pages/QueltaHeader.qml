import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Page header: back button, title, and actions for the whole page.
Item {
    id: header
    property string title
    property string subtitle
    property bool back: false
    default property alias actions: row.data

    // moves the subtitle closer to the title
    readonly property real tucked: Math.min(
        9, 2 + Math.round((title.height - title.implicitHeight) / 2)
    )
    width: parent ? parent.width : implicitWidth
    implicitHeight: 12 + title.height + (subtitle ? under.height + 5 - tucked : 0) + 8

    Item {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width, Theme.measure)
        height: parent.height
        QueltaButton {
            // read by the `StalePressFilter`: quick clicks close several pages
            readonly property bool leadsBack: true
            visible: header.back
            objectName: "quelta-header-back"
            x: 8
            y: 12 + Math.round((title.height - height) / 2)
            kind: QueltaButton.Ghost
            text: Tr.common.prev
            Accessible.name: header.title + ", " + text
            icon.name: "chevron-left"
            icon.width: 20
            onClicked: Nav.back()
        }
        TextMetrics { id: whole; text: header.title; font: title.font }
        Label {
            id: title
            x: header.back ? 52 : 20
            y: 12
            width: row.x - x - 12
            height: Math.max(48, implicitHeight)
            verticalAlignment: Text.AlignVCenter
            // shrinks slightly, or back to its usual size if letters are large, before it is elided
            readonly property real least: Math.min(0.8, 1 / Appearance.textScale)
            fontSizeMode: whole.advanceWidth * least <= width ? Text.HorizontalFit : Text.FixedSize
            minimumPixelSize: 8
            elide: Text.ElideRight
            text: header.title
            font: header.back ? Theme.titleLarge : Theme.headlineLarge
            Accessible.role: Accessible.Heading
        }
        Label {
            id: under
            visible: header.subtitle
            x: title.x
            y: 12 + title.height - header.tucked
            width: parent.width - x - 20
            elide: Text.ElideRight
            text: header.subtitle
            font: Theme.bodySmall
            color: Theme.mutedForeground
        }
        Row {
            id: row
            anchors { right: parent.right; rightMargin: 8 }
            y: 12 + Math.round((title.height - height) / 2)
            spacing: 4
        }
    }
}
