import QtQuick
import Quelta.Shell

FocusScope {
    id: page
    required property Later model

    Rectangle { anchors.fill: parent; color: Theme.surface }
    QueltaHeader { title: page.model.title; back: !page.model.first; onBackClicked: Nav.pop() }
}
