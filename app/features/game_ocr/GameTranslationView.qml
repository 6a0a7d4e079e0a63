import QtQuick
import Quelta.GameOcr

/// The text in Korean, or what became of that.
Column {
    id: view
    required property GameVocabulary vocabulary
    property string placeholder
    property bool titled: false        // where nothing else names it
    readonly property string standing: vocabulary.state.translationStatus ?? ""

    visible: standing || placeholder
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
        text: view.standing === "ready" ? view.vocabulary.state.translation
            : view.standing === "loading" ? Tr.gameOcr.translationLoading
            : view.standing === "error" ? Tr.gameOcr.translationFailed
            : view.placeholder
        color: view.standing === "ready" ? Theme.ink : Theme.mutedForeground
    }
    AuthTextLink {
        visible: view.standing === "error"
        implicitHeight: 24
        text: Tr.gameOcr.translationRetry
        underlined: false
        onClicked: view.vocabulary.act("retryTranslation")
    }
}
