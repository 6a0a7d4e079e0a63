pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Survey

/// Rating from 1 to 5. Selecting the same number again removes it.
Column {
    id: row
    property string label
    property string description
    property int rating
    signal rated(int rating)

    width: parent ? parent.width : implicitWidth
    spacing: 2
    Accessible.role: Accessible.Grouping
    Accessible.name: label
    Paragraph { text: row.label; font: Theme.face(15, 600, 0) }
    Paragraph {
        text: row.description
        leading: 1.4
        font: Theme.labelLarge
        color: Theme.mutedForeground
    }
    Row {
        width: parent.width
        topPadding: 4
        Repeater {
            id: buttons
            model: 5
            Pressable {
                id: button
                required property int index
                readonly property bool chosen: index + 1 === row.rating
                objectName: "survey-rating-" + row.label + "-" + (index + 1)
                width: row.width / 5
                implicitHeight: 56
                text: index + 1
                ink: chosen ? Theme.accent : Theme.mutedForeground
                onClicked: row.rated(index + 1)
                KeyNavigation.left: buttons.itemAt(index - 1)
                KeyNavigation.right: buttons.itemAt(index + 1)
                Accessible.role: Accessible.RadioButton
                Accessible.checked: chosen
                background: Rectangle {
                    radius: 8
                    color: "transparent"
                    StateTint { control: button; radius: 8 }
                    FocusRing { visible: button.ringed }
                }
                contentItem: Item {
                    Rectangle {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 8
                        width: 20
                        height: 20
                        radius: 10
                        color: button.chosen ? Theme.primary : "transparent"
                        border { width: button.chosen ? 0 : 2; color: Theme.strongBorder }
                        Rectangle {
                            visible: button.chosen
                            anchors.centerIn: parent
                            width: 8
                            height: 8
                            radius: 4
                            color: Theme.primaryInk
                        }
                    }
                    Label {
                        anchors.horizontalCenter: parent.horizontalCenter
                        y: 32
                        text: button.text
                        font: Theme.face(12, button.chosen ? 700 : 500, 0)
                        color: button.ink
                    }
                }
            }
        }
    }
}
