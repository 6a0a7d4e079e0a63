import QtQuick
import Quelta.Listen

FocusScope {
    id: page
    required property ListenSession model
    readonly property listenSessionState session: model.state
    readonly property bool low: Theme.isLow(height)

    SessionHeader {
        id: header
        title: Tr.listen.title
        back: true
        position: page.session.total ? page.session.position : -1
        total: page.session.total
    }
    AsyncView {
        anchors {
            left: parent.left
            right: parent.right
            top: header.bottom
            bottom: parent.bottom
        }
        focus: true
        of: page.model
        empty: !page.session.current || page.session.completed
        emptyState: Item {
            anchors.fill: parent
            QueltaEmptyState {
                objectName: page.session.completed ? "listen-complete" : "listen-empty"
                anchors { fill: parent; bottomMargin: end.due ? end.height : 0 }
                large: true
                iconName: "headphones"
                title: page.session.completed ? Tr.listen.complete : Tr.listen.empty
            }
            EndBar {
                id: end
                due: page.session.completed
                anchors.bottom: parent.bottom
                primary: QueltaButton {
                    objectName: "listen-close"
                    text: Tr.common.close
                    focus: true
                    onClicked: Nav.back()
                }
            }
        }
        ListenCardView {
            id: card
            anchors {
                top: parent.top
                topMargin: page.low ? 8 : 24
                bottom: bar.top
                bottomMargin: page.low ? 8 : 24
                horizontalCenter: parent.horizontalCenter
            }
            width: Math.min(parent.width, Theme.measure) - 40
            model: page.model
            lead: play
        }
        SessionBottomBar {
            id: bar
            low: page.low
            anchors.bottom: parent.bottom
            QueltaButton {
                id: play
                objectName: "listen-play-pause"
                focus: true
                Keys.forwardTo: [card]
                anchors.horizontalCenter: parent.horizontalCenter
                width: Math.min(parent.width, 440)
                icon.name: page.session.playing ? "pause" : "play"
                text: page.session.playing ? Tr.listen.pause : Tr.listen.resume
                onClicked: page.session.playing ? page.model.pause() : page.model.play()
            }
        }
    }
}
