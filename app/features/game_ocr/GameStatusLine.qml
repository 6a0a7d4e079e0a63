import QtQuick
import Quelta.GameOcr

/// What the reading has to say, as long as there is something to do or to know.
Rectangle {
    id: line
    property string code
    property bool ofProfile: false
    readonly property bool helpful: /permission_required|^region_|^wayland$|target|^profile_capture/i.test(code)
    readonly property bool calm: /^(busy|cancelled|ai_reading)$/.test(code)

    visible: GameMessages.isNews(code) && (code !== "busy" || patience.lost)
    width: parent ? parent.width : implicitWidth
    implicitHeight: Math.max(44, label.height + 22)
    radius: 8
    color: Theme.subtleFill
    Accessible.role: Accessible.AlertMessage
    Accessible.name: label.text
    Patience { id: patience; waiting: line.code === "busy" }
    Icon {
        x: 14
        anchors.verticalCenter: parent.verticalCenter
        name: line.helpful ? "triangle-alert" : line.calm ? "info" : "circle-alert"
        color: line.helpful ? Theme.warning : line.calm ? Theme.mutedForeground : Theme.error
    }
    Label {
        id: label
        x: 42
        width: parent.width - 14 - x
        anchors.verticalCenter: parent.verticalCenter
        wrapMode: Text.Wrap
        leading: 1.4
        text: line.ofProfile ? GameMessages.ofProfile(line.code) : GameMessages.of(line.code)
        font: Theme.bodySmall
        color: Theme.mutedForeground
    }
}
