pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Welcome

/// The three pages of the welcome.
FocusScope {
    id: page
    required property Welcome model
    readonly property welcomeState state: model.state
    property sharedWordbookResponse none
    readonly property sharedWordbookResponse starter: state.starter ?? none
    readonly property bool added: state.added
    readonly property bool last: at === slides.length - 1
    readonly property real grown: Math.max(1, Math.min(1.25, height / 680))
    property int at
    // progress of the entrance animation, in which the parts appear one after another
    property real entrance: 1

    readonly property var slides: [
        { title: Tr.onboarding.s1Title, body: Tr.onboarding.s1Body },
        { title: Tr.onboarding.s2Title, body: Tr.onboarding.s2Body },
        { title: Tr.onboarding.s3Title, body: Tr.onboarding.s3Body }
    ]
    function turn(by: int) { at = Math.max(0, Math.min(at + by, slides.length - 1)) }
    function risen(from: real, to: real): real {
        return 1 - Math.pow(1 - Math.max(0, Math.min((entrance - from) / (to - from), 1)), 3)
    }

    onAtChanged: entering.restart()
    onAddedChanged: next.forceActiveFocus()
    NumberAnimation {
        id: entering
        target: page
        property: "entrance"
        from: 0
        to: 1
        duration: Theme.time(620)
        running: view.stage === AsyncArea.Content
    }
    BackHandler { when: page.at > 0; onTaken: page.turn(-1) }
    Keys.onLeftPressed: turn(-1)
    Keys.onRightPressed: turn(1)
    Keys.onReturnPressed: next.clicked()       // also without a focused button

    component Rising: Column {
        id: part
        property real shown
        width: parent.width
        opacity: shown
        transform: Translate { y: (1 - part.shown) * 14 }
    }
    AsyncView {
        id: view
        anchors.fill: parent
        of: page.model
        skeleton: QueltaLoading { anchors.fill: parent }

        Announcement { text: page.slides[page.at].title + "\n" + page.slides[page.at].body }
        ScrollArea {
            id: area
            objectName: "welcome-pager"
            anchors { left: parent.left; right: parent.right; top: parent.top; bottom: dots.top }
            contentHeight: Math.max(height, column.y + column.height + 16)

            // Reserves the maximum height of all pages, so that pictures and titles keep their
            // position.
            Column {
                id: column
                width: Math.min(area.width - 40, Theme.forText(480))
                x: Math.round((area.width - width) / 2)
                y: Math.max(
                    32, Math.round((area.height - picture.height - 236 * Appearance.textScale) / 2)
                )
                Item {
                    id: picture
                    readonly property real shown: page.risen(0, 0.55)
                    // hidden if large text needs the space
                    visible: area.height > height + texts.height + 48
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: 480 * page.grown
                    height: 208 * page.grown
                    opacity: shown
                    scale: 0.82 + 0.18 * shown
                    DeckPicture {
                        visible: page.at === 0
                        grown: page.grown
                        icon: "library-big"
                        level: page.state.level
                    }
                    WordPicture {
                        visible: page.at === 1
                        grown: page.grown
                        icon: "mouse-pointer-click"
                    }
                    QuizPicture {
                        visible: page.at === 2
                        grown: page.grown
                        icon: "gallery-vertical-end"
                    }
                }
                Column {
                    id: texts
                    width: parent.width
                    Gap { height: 28 }
                    Rising {
                        shown: page.risen(0.18, 0.72)
                        Paragraph {
                            objectName: "welcome-title"
                            horizontalAlignment: Text.AlignHCenter
                            text: page.slides[page.at].title
                            font: Theme.headlineLarge
                            Accessible.role: Accessible.Heading
                        }
                    }
                    Gap { height: 12 }
                    Rising {
                        shown: page.risen(0.32, 0.9)
                        Balanced { text: page.slides[page.at].body; font: Theme.bodyLarge }
                    }
                    Gap { height: 24 }
                    Rising {
                        visible: page.at === 0
                        shown: page.risen(0.45, 1)
                        spacing: 8
                        QueltaButton {
                            objectName: "welcome-starter-subscribe"
                            visible: page.starter.id
                            anchors.horizontalCenter: parent.horizontalCenter
                            enabled: !page.added
                            busy: page.model.busy
                            icon.name: page.added ? "check" : "plus"
                            text: page.added
                                ? Tr.onboarding.starterDone
                                : Tr.onboarding.starterAdd(page.starter.name)
                            Accessible.description: note.text
                            onClicked: page.model.addStarter()
                        }
                        Balanced {
                            id: note
                            text: !page.starter.id ? Tr.onboarding.starterManual
                                : page.added ? Tr.onboarding.starterNoteDone
                                : Tr.onboarding.starterNote(page.starter.wordCount)
                            font: Theme.bodySmall
                        }
                    }
                }
            }
        }
        Row {
            id: dots
            anchors { horizontalCenter: parent.horizontalCenter; bottom: bar.top; bottomMargin: 12 }
            spacing: 6
            Repeater {
                model: page.slides.length
                Rectangle {
                    id: dot
                    required property int index
                    readonly property bool current: index === page.at
                    objectName: "welcome-dot-" + index
                    Accessible.role: Accessible.PageTab
                    Accessible.name: page.slides[index].title
                    Accessible.selected: current
                    Accessible.onPressAction: page.at = index
                    MouseArea {
                        anchors { fill: parent; margins: -9; leftMargin: -3; rightMargin: -3 }
                        cursorShape: Qt.PointingHandCursor
                        onClicked: page.at = dot.index
                    }
                    width: current ? 20 : 6
                    height: 6
                    radius: 3
                    color: current ? Theme.primary : Theme.outlineVariant
                    Behavior on width {
                        NumberAnimation { duration: Theme.normal; easing.type: Easing.OutCubic }
                    }
                }
            }
        }
        CtaBar {
            id: bar
            anchors.bottom: parent.bottom
            primary: QueltaButton {
                id: next
                objectName: "welcome-primary"
                focus: true
                text: page.last ? Tr.onboarding.start : Tr.onboarding.next
                onClicked: page.last ? page.model.begin() : page.turn(1)
            }
            secondary: page.last ? null : skip
            QueltaButton {
                id: skip
                objectName: "welcome-secondary"
                visible: !page.last
                kind: QueltaButton.Outline
                text: Tr.onboarding.skip
                onClicked: page.model.skip()
            }
        }
    }
}
