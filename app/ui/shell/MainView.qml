import QtQuick
import Quelta.Shell

// All that the window shows: the open pages, and what lies above every page.
FocusScope {
    focus: true

    DismissKeyboardOnTap { }
    Rectangle { anchors.fill: parent; color: Theme.surface }     // the ground of every page
    PageStackView { anchors.fill: parent; stack: Nav.root; focus: true }
    NoticeLayer { }
    TipLayer { anchors.fill: parent }
    ThemeFade { anchors.fill: parent; appearance: Appearance }
}
