import QtQuick
import Quelta.Shell

FocusScope {
    id: page
    required property Later model

    Rectangle { anchors.fill: parent; color: Theme.surface }
    Label {
        x: (page.width - width) / 2; y: 20
        width: Math.min(page.width, 760) - 40
        text: page.model.title
        font: Theme.headlineLarge
    }
}
