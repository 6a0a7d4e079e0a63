pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Shell

FocusScope {
    id: page
    required property Shell model
    readonly property bool wide: width >= 900
    readonly property var tabs: [...everywhere.items, {
        icon: "scan-text",
        label: Tr.gameOcr.title,
        key: "desktop-game-open"
    }]
    LeaveConfirmation { when: page.model.unwritten; message: Tr.common.nothingStored }
    QueltaNavItems { id: everywhere; quizDueCount: page.model.dueCount.state.count }

    Sidebar {
        id: sidebar
        visible: page.wide
        width: 224
        height: parent.height
        tabs: page.tabs
        current: page.model.router.tab
        onPressed: tab => page.model.press(tab)
    }

    Repeater {
        model: page.model.router.tabs
        PageStackView {
            required property PageStack modelData
            required property int index
            x: banner.x
            y: banner.height
            width: banner.width
            height: page.height - y - (page.wide ? 0 : bar.height)
            stack: modelData
            visible: index === page.model.router.tab
            focus: visible
        }
    }

    // Reserves its own space, since pages have controls at the top.
    EmailVerificationBanner {
        id: banner
        x: page.wide ? sidebar.width : 0
        width: page.width - x
        needed: page.model.emailUnverified
    }

    QueltaBottomNav {
        id: bar
        visible: !page.wide
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        tabs: page.tabs
        current: page.model.router.tab
        onPressed: tab => page.model.press(tab)
    }
}
