import QtQuick
import Quelta.Shell

// All that the window shows: the open pages, and what lies above every page.
FocusScope {
    focus: true

    // A press that no control takes ends the typing.
    TapHandler { onTapped: parent.forceActiveFocus() }
    PageStackView { anchors.fill: parent; stack: Nav.root; focus: true }
    NoticeLayer { anchors.fill: parent }
    TipLayer { anchors.fill: parent }
    ThemeFade { anchors.fill: parent; appearance: Appearance }
}
