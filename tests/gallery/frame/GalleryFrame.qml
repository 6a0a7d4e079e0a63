pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Quelta.Gallery

/// Shows one page and lets one choose another, the theme and the language.
FocusScope {
    id: frame
    required property Gallery model
    implicitWidth: page.width
    implicitHeight: page.height

    BackHandler { }        // the arrows of its samples lead nowhere
    Rectangle { anchors.fill: parent; color: Theme.surface }
    Flickable {
        anchors { fill: parent; topMargin: bar.visible ? bar.height : 0 }
        contentHeight: page.height
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentHeight > height
        clip: interactive
        T.ScrollBar.vertical: QueltaScrollBar { }
        Loader {
            id: page
            x: Math.max(0, (parent.width - width) / 2)
            focus: true
            source: "../" + frame.model.state.page + ".qml"
        }
    }
    Rectangle {
        id: bar
        visible: !frame.model.state.bare
        width: parent.width
        height: chips.height + 24
        color: Theme.subtleFill
        Flow {
            id: chips
            x: 16
            y: 12
            width: parent.width - 32
            spacing: 8
            Repeater {
                model: frame.model.state.pages
                QueltaButton {
                    required property string modelData
                    kind: QueltaButton.Chip
                    text: modelData
                    selected: modelData === frame.model.state.page
                    onClicked: frame.model.show(modelData)
                }
            }
            Gap { implicitWidth: 24 }
            QueltaButton {
                kind: QueltaButton.Chip
                text: Theme.dark ? "Light" : "Dark"
                onClicked: Appearance.mode = Theme.dark ? Appearance.Light : Appearance.Dark
            }
            QueltaButton {
                kind: QueltaButton.Chip
                text: frame.model.state.english ? "한국어" : "English"
                onClicked: frame.model.speak(!frame.model.state.english)
            }
        }
    }
}
