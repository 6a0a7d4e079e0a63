import QtQuick
import Quelta.GameOcr

/// Choice of the source: a region of the screen, or a profile.
Row {
    id: actions
    required property GameProfileController profiles
    property bool live: false
    readonly property bool free: !live && !profiles.state.loading && !profiles.state.isAsking

    spacing: 4
    GameTool {
        objectName: "game-profile-settings-select"
        enabled: actions.free && actions.profiles.state.profiles.length
        text: Tr.gameOcr.profileSelect
        icon.name: "gamepad-2"
        onClicked: choice.open("GameOcr/GameProfileChoiceSheet", { profiles: actions.profiles })
        SheetOpener { id: choice }
    }
    GameTool {
        objectName: "game-profile-settings-create"
        enabled: actions.free
        text: Tr.gameOcr.profileCreate
        icon.name: "square-plus"
        onClicked: actions.profiles.edit()
    }
    GameTool {
        objectName: "game-profile-history-open"
        visible: actions.profiles.state.activeId
        text: Tr.gameOcr.profileHistory
        icon.name: "history"
        onClicked: actions.profiles.showHistory()
    }
}
