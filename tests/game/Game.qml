pragma ComponentBehavior: Bound
import QtQuick

Window {
    id: game
    property string line
    readonly property var options: Qt.application.arguments
    readonly property bool outlined: options.includes("outlined")
    readonly property bool upright: options.includes("upright")
    readonly property string said: line.split("|")[0]
    readonly property string text: said.replace(/《.*?》/g, "")
    property int letters: 0            // that have appeared so far
    onTextChanged: { letters = options.includes("slowly") ? 0 : text.length }
    Timer {
        running: game.letters < game.text.length
        repeat: true
        interval: 33
        onTriggered: ++game.letters
    }

    title: "小さなゲーム"
    width: 1280; height: 720
    Component.onCompleted: options.includes("full-screen") ? showFullScreen() : show()
    color: "#24365a"

    component Words: Text {
        color: "white"
        style: game.outlined ? Text.Outline : Text.Normal
        styleColor: "black"
        font {
            family: "Noto Sans CJK JP"
            pixelSize: 28
            weight: game.outlined ? Font.Bold : Font.Normal
        }
    }

    Rectangle {
        anchors.fill: parent
        gradient: Gradient {
            GradientStop { position: 0; color: "#24365a" }
            GradientStop { position: 1; color: "#c98a6b" }
        }
    }
    Repeater {      // clouds, behind the text too
        model: game.options.includes("restless") ? 7 : 0
        Rectangle {
            id: cloud
            required property int index
            y: game.height * (0.1 + 0.13 * index)
            width: 240
            height: 60
            radius: 30
            color: index % 2 ? "#40fff3d6" : "#40305070"
            NumberAnimation on x {
                loops: Animation.Infinite
                from: -240
                to: game.width
                duration: 5000 + 1700 * cloud.index
            }
        }
    }
    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        y: parent.height * 0.2; spacing: 20
        Repeater {
            model: game.line.split("|").slice(1)
            Rectangle {
                required property string modelData
                width: 420
                height: 60
                radius: 30
                color: "#d8141a2c"
                border { width: 2; color: "#b8a98c" }
                Words { anchors.centerIn: parent; text: parent.modelData }
            }
        }
    }
    Rectangle {
        id: box
        visible: !game.upright
        x: 120; y: parent.height - 200
        width: 1040; height: 160; radius: 12
        color: game.outlined ? "transparent" : "#d0101828"
        Words {
            id: body
            x: 32
            y: 24
            width: 976
            wrapMode: Text.WrapAnywhere
            lineHeightMode: Text.FixedHeight
            lineHeight: 48
            text: game.text.slice(0, game.letters)
        }
        Repeater {      // how kanji are read, above them
            model: game.said.match(/[一-鿿]+《.*?》/g) ?? []
            Words {
                id: reading
                required property string modelData
                readonly property list<string> parts: modelData.split(/[《》]/)
                TextMetrics {
                    id: before
                    font: body.font
                    text: game.said.slice(
                        0, game.said.indexOf(reading.modelData)
                    ).replace(/《.*?》/g, "")
                }
                TextMetrics { id: below; font: body.font; text: reading.parts[0] }
                x: body.x + before.advanceWidth + (below.advanceWidth - width) / 2; y: body.y - 3
                font.pixelSize: 12
                text: parts[1]
            }
        }
        Words {     // waits for a key
            anchors { right: parent.right; rightMargin: 16 }
            y: 118
            text: "▽"; font.pixelSize: 20
            SequentialAnimation on opacity {
                running: !game.options.includes("still")
                loops: Animation.Infinite
                PauseAnimation { duration: 500 }
                PropertyAction { value: 0 }
                PauseAnimation { duration: 500 }
                PropertyAction { value: 1 }
            }
        }
    }
    Row {
        visible: game.upright
        anchors { right: parent.right; rightMargin: 120; top: parent.top; topMargin: 100 }
        layoutDirection: Qt.RightToLeft
        spacing: 20
        Repeater {
            model: game.text.match(/.{1,14}[、。」！？]*/g) ?? []
            Column {
                required property string modelData
                Repeater {
                    model: [...parent.modelData]
                    Words {
                        required property string modelData
                        width: 32
                        height: 32
                        text: modelData.replace("、", "︑").replace("。", "︒")
                        rotation: text === "ー" ? 90 : 0
                        horizontalAlignment: Text.AlignHCenter
                    }
                }
            }
        }
    }
    Item { focus: true; Keys.onPressed: event => console.log("key", event.text) }
}
