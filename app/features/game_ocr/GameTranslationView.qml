import QtQuick
import Quelta.GameOcr

/// Korean translation, or its state.
Column {
    id: view
    required property GameVocabulary vocabulary
    property string placeholder
    property bool titled: false        // shows its own title
    readonly property int standing: vocabulary.translationPhase

    visible: standing !== GamePhase.Idle || placeholder
    width: parent ? parent.width : implicitWidth
    spacing: 4
    bottomPadding: titled ? 6 : 0
    Label {
        visible: view.titled
        text: Tr.gameOcr.translationTitle
        font: Theme.bodySmall
        color: Theme.mutedForeground
        Accessible.role: Accessible.Heading
    }
    GameText {
        latest: view.standing === GamePhase.Ready ? view.vocabulary.state.translation
            : view.standing === GamePhase.Loading ? Tr.gameOcr.translationLoading
            : view.standing === GamePhase.Error ? Tr.gameOcr.translationFailed
            : view.placeholder
        color: view.standing === GamePhase.Ready ? Theme.ink : Theme.mutedForeground
        Announcement {
            text: Window.active && view.standing === GamePhase.Ready
                ? view.vocabulary.state.translation : ""
        }
    }
    AuthTextLink {
        visible: view.standing === GamePhase.Error
        implicitHeight: Theme.forText(24)
        text: Tr.gameOcr.translationRetry
        underlined: false
        onClicked: view.vocabulary.act("retryTranslation")
    }
}
