import QtQuick
import Quelta.Wordbooks

QueltaPage {
    id: page
    required property WordbookImport model
    readonly property sharedWordbookResponse book: model.state.wordbook
    readonly property int action: model.busy ? model.state.action : WordbookImport.None
    function isFree(own: int): bool { return !action || action === own }

    title: Tr.wordbooks.importTitle
    actions: [
        QueltaButton {
            objectName: "import-report-button"
            visible: !page.book.system
            enabled: !page.model.busy
            kind: QueltaButton.Ghost
            icon.name: "flag"
            text: Tr.report.action
            onClicked: page.model.report()
        },
        QueltaButton {
            objectName: "import-block-button"
            visible: !page.book.system
            enabled: page.isFree(WordbookImport.Block)
            busy: page.action === WordbookImport.Block
            kind: QueltaButton.Ghost
            icon.name: "ban"
            text: Tr.report.blockAction
            onClicked: page.model.block()
        }
    ]
    footer: CtaBar {
        primary: QueltaButton {
            objectName: page.model.state.subscribed
                ? "import-unsubscribe-button"
                : "import-subscribe-button"
            subject: `${page.model.state.subscribed}`
            text: page.model.state.subscribed ? Tr.wordbooks.unsubscribe : Tr.wordbooks.subscribe
            enabled: page.isFree(WordbookImport.Subscribe)
            busy: page.action === WordbookImport.Subscribe
            onClicked: page.model.state.subscribed
                ? page.model.unsubscribe()
                : page.model.subscribe()
        }
        secondary: QueltaButton {
            objectName: "import-copy-button"
            kind: QueltaButton.Outline
            text: Tr.wordbooks.copyToMine
            enabled: page.isFree(WordbookImport.Copy)
            busy: page.action === WordbookImport.Copy
            onClicked: page.model.copy()
        }
    }
    AsyncArea { of: page.model }
    ScrollList {
        objectName: "import-preview-list"
        anchors.fill: parent
        focus: true
        source: page.model
        header: WordbookFront { }
        delegate: PreviewRow { }
    }
}
