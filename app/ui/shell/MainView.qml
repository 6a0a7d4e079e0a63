import QtQuick
import Quelta.Shell

// All that the window shows: the open pages, and what lies above every page.
FocusScope {
    id: view
    focus: true

    // A press that no control takes ends the typing.
    TapHandler {
        onTapped: {
            const holder = view.Window.activeFocusItem
            if (holder.activeFocusOnTab) holder.focus = false
        }
    }
    Rectangle { anchors.fill: parent; color: Theme.surface }
    PageStackView { anchors.fill: parent; stack: Nav.root; focus: true }
    NoticeLayer { }
    TipLayer { anchors.fill: parent }
    ThemeFade { anchors.fill: parent; appearance: Appearance }
}
