import QtQuick
import Quelta.Assistant

/// The assistant in a sheet on another page, of which a strip stays visible.
ModalLayer {
    id: sheet
    required property AssistantScreen model

    arrival: Theme.time(280)
    departure: Theme.normal
    Accessible.role: Accessible.Dialog
    Accessible.name: Tr.assistant.title
    onRejected: Nav.pop()

    BesideTabs { id: room; Component.onCompleted: overTabs = Nav.overTabs }
    FocusScope {
        id: box
        focus: true
        width: Math.min(640, sheet.width)
        height: Math.max(0, sheet.height - 32)
        x: room.x + Math.round((room.width - width) / 2)
        y: Math.round(sheet.height - height * sheet.shown)

        SheetSurface { }
        PointerBlocker { endsTyping: false }    // keeps the focus in the text field
        Item {
            id: head
            width: parent.width
            height: Math.max(76, about.y + about.height + 14)
            Label {
                id: title
                x: 20
                y: 18
                width: parent.width - 80
                elide: Text.ElideRight
                text: Tr.assistant.title
                font: Theme.titleLarge
                Accessible.role: Accessible.Heading
            }
            Label {
                id: about
                x: 20
                y: Math.max(44, title.y + title.height)
                width: parent.width - 80
                elide: Text.ElideRight
                text: sheet.model.state.ready ? sheet.model.conversation.state.title : Tr.quiz.title
                font: Theme.bodySmall
                color: Theme.mutedForeground
            }
            QueltaButton {
                objectName: "assistant-sheet-close"
                anchors { right: parent.right; rightMargin: 10 }
                y: 16
                kind: QueltaButton.Ghost
                text: Tr.common.close
                icon.name: "x"
                icon.width: 20
                onClicked: Nav.pop()
            }
        }
        AsyncView {
            anchors {
                left: parent.left
                right: parent.right
                top: head.bottom
                bottom: parent.bottom
            }
            of: sheet.model
            focus: true
            AssistantConversation {
                anchors.fill: parent
                focus: true
                inSheet: true
                screen: sheet.model
            }
        }
    }
}
