import QtQuick
import Quelta.Tour

/// Card of a tour step with its navigation.
FocusScope {
    id: card
    required property Tour model
    readonly property tourState state: model.state

    focus: true
    readonly property real frame: title.height + next.height + 60   // everything but the text
    implicitHeight: frame + body.height
    Keys.onPressed: event => text.turn(event)

    Rectangle {
        anchors.fill: parent
        radius: 12
        color: Theme.cardSurface
        border { width: 1; color: Theme.strongBorder }
    }
    Column {
        x: 20
        y: 20
        width: parent.width - 40
        Item {
            width: parent.width
            height: title.height
            Paragraph {
                id: title
                objectName: "tour-title"
                width: parent.width - counter.width - 16
                text: card.state.title
                font: Theme.titleMedium
                Accessible.role: Accessible.Heading
            }
            Label {
                id: counter
                anchors { right: parent.right; baseline: title.baseline }
                text: (card.state.index + 1) + "/" + card.state.count
                font: Theme.labelLarge
                color: Theme.mutedForeground
            }
        }
        Gap { height: 8 }
        ScrollArea {
            id: text
            width: parent.width
            height: Math.min(body.height, card.height - card.frame)
            contentHeight: body.height
            Paragraph {
                id: body
                leading: 1.5
                text: card.state.body
                color: Theme.mutedForeground
            }
        }
        Gap { height: 16 }
        Item {
            width: parent.width
            height: next.height
            // aligns the text, not the button, with the rest
            TextButton {
                objectName: "tour-skip"
                x: -12
                text: Tr.tour.skip
                onClicked: card.model.stop()
            }
            Row {
                anchors.right: parent.right
                spacing: 8
                QueltaButton {
                    objectName: "tour-prev"
                    visible: card.state.index > 0
                    kind: QueltaButton.Outline
                    text: Tr.tour.prev
                    onClicked: card.model.prev()
                }
                QueltaButton {
                    id: next
                    objectName: "tour-next"
                    focus: true
                    text: card.state.index + 1 === card.state.count ? Tr.tour.done : Tr.tour.next
                    onClicked: card.model.next()
                }
            }
        }
    }
}
