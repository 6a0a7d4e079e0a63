import QtQuick
import Quelta.Shell

// All that the window shows: the open pages, and what lies above every page.
FocusScope {
    id: view
    focus: true

    // A closed window of Qt's own, such as that for files, leaves the keys to nobody.
    Window.onActiveFocusItemChanged: if (
        visible && Window.activeFocusItem === Window.contentItem
    ) lost.start()
    Timer { id: lost; interval: 0; onTriggered: view.forceActiveFocus() }

    // While no control has the focus, Tab goes on from the part of the page that has it. By itself
    // it would begin at the window's first control.
    function step(forward: bool): void {
        Window.activeFocusItem.nextItemInFocusChain(forward).forceActiveFocus(
            forward ? Qt.TabFocusReason : Qt.BacktabFocusReason
        )
    }
    Keys.onTabPressed: step(true)
    Keys.onBacktabPressed: step(false)

    DismissKeyboardOnTap { }
    WindowCloseGuard { }
    Rectangle { anchors.fill: parent; color: Theme.surface }     // the ground of every page
    PageStackView { anchors.fill: parent; stack: Nav.root; focus: true }
    NoticeLayer { }
    TipLayer { anchors.fill: parent }
    BackKey { onPressed: Nav.back() }
    MouseArea { anchors.fill: parent; acceptedButtons: Qt.BackButton; onPressed: Nav.back() }
    ThemeFade { anchors.fill: parent; appearance: Appearance }
}
