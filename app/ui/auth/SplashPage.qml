import QtQuick
import Quelta.Auth

Rectangle {
    id: page
    required property QtObject model
    color: "#0A0A0A"
    Text { anchors.centerIn: parent; text: Nav.location; color: "white"; textFormat: Text.PlainText }
}
