import QtQuick
import Quelta.Shell

// Root item of the window: the open pages, and the layers above them.
FocusScope {
    id: view
    focus: true

    // after a native dialog has closed, no item has the focus
    Window.onActiveFocusItemChanged: if (
        visible && Window.activeFocusItem === Window.contentItem
    ) lost.start()
    Timer { id: lost; interval: 0; onTriggered: view.forceActiveFocus() }

    // Without a focused control, Tab continues from the focused part of the page. Qt would start at
    // the first control of the window.
    function step(forward: bool): void {
        Window.activeFocusItem.nextItemInFocusChain(forward).forceActiveFocus(
            forward ? Qt.TabFocusReason : Qt.BacktabFocusReason
        )
    }
    Keys.onTabPressed: step(true)
    Keys.onBacktabPressed: step(false)

    DismissKeyboardOnTap { }
    WindowCloseGuard { }
    Rectangle { anchors.fill: parent; color: Theme.surface }     // background of all pages
    PageStackView { anchors.fill: parent; stack: Nav.root; focus: true }
    RenamedButton { }
    NoticeLayer { }
    TipLayer { anchors.fill: parent }
    BackKey { onPressed: Nav.back() }
    MouseArea { anchors.fill: parent; acceptedButtons: Qt.BackButton; onPressed: Nav.back() }
    ThemeFade { anchors.fill: parent; appearance: Appearance }
}
