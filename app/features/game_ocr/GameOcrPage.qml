import QtQuick
import Quelta.GameOcr

/// Page for reading Japanese text on the screen, with its words.
QueltaPage {
    id: page
    required property GameOcrScreen model
    readonly property GameOcrController scan: model.scan
    readonly property GameVocabularyController vocabulary: model.vocabulary
    readonly property string sourceText: vocabulary.state.sourceText
    readonly property GameProfileController profiles: model.profiles
    readonly property bool hasProfile: profiles.state.activeId !== ""
    readonly property bool live: model.state.isLive
    readonly property bool locked: model.state.isLocked
    readonly property bool wide: width - 40 >= Theme.forText(880)
    readonly property real half: (column.width - 16) / 2

    // Shows each new text, once the user isn't editing. An edit stays until the next line.
    property string taken
    function take(): void {
        if (sourceText === taken || (writing && sourceText)) return
        taken = sourceText
        input.text = sourceText
    }
    onSourceTextChanged: take()
    Component.onCompleted: take()
    readonly property bool writing: input.activeFocus || apply.activeFocus
    readonly property bool edited: input.activeFocus && input.text !== taken
    onEditedChanged: if (edited) model.keepEdit()
    // debounced: between the field and its button, no item has the focus
    onWritingChanged: settling.restart()
    Timer { id: settling; interval: 0; onTriggered: { page.model.hold(page.writing); page.take() } }

    title: Tr.gameOcr.title
    back: false
    actions: QueltaButton {
        objectName: "game-ocr-options-toggle"
        kind: QueltaButton.Chip
        text: Tr.gameOcr.captureSettings
        icon.name: "sliders-horizontal"
        // aligned with the column, not with the icons of the header
        rightInset: 12
        rightPadding: horizontalPadding + rightInset
        onClicked: settings.open("GameOcr/GameOcrSettingsSheet", { model: page.model })
    }
    SheetOpener { id: settings }
    SheetOpener { id: picture; onAnswered: file => page.scan.readImage(file) }

    component Heading: Label { font: Theme.titleSmall; Accessible.role: Accessible.Heading }

    ScrollArea {        // as a whole, only in the smallest windows with large text
        id: whole
        anchors.fill: parent
        contentHeight: Math.max(height, Theme.forText(240))
        Item {
            width: whole.width
            height: whole.contentHeight
            ScrollArea {        // keeps space for the words in small windows and with large text
                id: upper
                width: parent.width
                height: Math.min(
                    column.height,
                    Math.max(parent.height / 2, parent.height - 120 * Appearance.textScale)
                )
                contentHeight: column.height
                Column {
                    id: column
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: Math.min(parent.width, Theme.measure) - 40

                    GameStatusLine {
                        id: status
                        objectName: page.profiles.state.note
                            ? "game-profile-status-message"
                            : "game-ocr-status"
                        note: page.model.state.note
                    }
                    Gap { visible: status.visible; height: 8 }
                    Item {
                        width: parent.width; height: Theme.forText(40)
                        Heading {
                            id: heading
                            anchors {
                                verticalCenter: parent.verticalCenter
                                verticalCenterOffset: page.hasProfile ? -8 : 0
                            }
                            text: Tr.gameOcr.ocrText
                        }
                        Label {
                            id: profileName
                            visible: page.hasProfile
                            anchors.top: heading.bottom
                            width: Math.min(implicitWidth, tools.x - 12)
                            elide: Text.ElideRight
                            text: page.profiles.state.name
                            font: Theme.labelLarge
                            color: Theme.mutedForeground
                            HoverHandler {
                                onHoveredChanged: hovered
                                    ? Tips.enter(profileName, assistant.profile.target.label)
                                    : Tips.leave(profileName)
                            }
                        }
                        ReadingSign {
                            visible: page.live
                            anchors {
                                left: heading.right
                                leftMargin: 8
                                verticalCenter: heading.verticalCenter
                            }
                        }
                        Row {
                            id: tools
                            x: (page.wide ? page.half : parent.width) - width + 9
                            anchors.verticalCenter: parent.verticalCenter
                            spacing: 4
                            GameProfileActions { profiles: page.profiles; live: page.live }
                            GameTool {
                                objectName: "game-ocr-image-import"
                                visible: !page.hasProfile
                                enabled: !page.locked && !page.model.state.isRecognizing
                                text: Tr.gameOcr.importImage
                                icon.name: "image-plus"
                                onClicked: picture.open("Kit/FileChooser")
                            }
                            GameTool {
                                objectName: "game-ocr-text-clear"
                                visible: !page.hasProfile
                                enabled: !page.locked
                                text: Tr.gameOcr.clear
                                icon.name: "eraser"
                                onClicked: { page.model.clear(); input.text = "" }
                            }
                        }
                        Heading {
                            visible: page.wide
                            x: page.half + 16
                            anchors.verticalCenter: parent.verticalCenter
                            text: Tr.gameOcr.translationTitle
                        }
                    }
                    Gap { height: 4 }
                    Row {
                        width: parent.width
                        spacing: 16
                        QueltaTextArea {
                            id: input
                            objectName: "game-ocr-text-input"
                            enabled: !page.model.state.isAsked
                            width: page.wide ? page.half : parent.width
                            minimumLines: page.wide ? 4 : 3
                            maximumLines: minimumLines
                            leading: 1.47
                            maximumLength: 5000
                            counted: false
                            hint: Tr.gameOcr.ocrTextHint
                        }
                        GameTranslationBox {
                            visible: page.wide
                            width: page.half
                            height: input.height
                            vocabulary: page.vocabulary
                            on: page.model.state.translates
                        }
                    }
                    Item {
                        width: input.width; height: Theme.forText(28)
                        Label {
                            anchors.verticalCenter: parent.verticalCenter
                            text: page.model.lettersIn(input.text) + "/5000"
                            font: Theme.labelLarge
                            color: Theme.mutedForeground
                        }
                        QueltaButton {
                            id: apply
                            visible: input.text.trim()
                                && input.text.trim() !== page.sourceText.trim()
                            objectName: "game-ocr-text-analyze"
                            enabled: !page.locked
                            kind: QueltaButton.FilledIcon
                            size: 26
                            anchors { right: parent.right; top: parent.top; topMargin: 6 }
                            text: Tr.gameOcr.applyEdits
                            icon { name: "search"; width: 16 }
                            onClicked: {
                                page.model.correct(input.text)
                                // focuses the first word
                                found.nextItemInFocusChain().forceActiveFocus(Qt.TabFocusReason)
                            }
                        }
                    }
                    Column {
                        visible: !page.wide
                        width: parent.width
                        topPadding: 4
                        spacing: 8
                        Heading { text: Tr.gameOcr.translationTitle }
                        GameTranslationBox {
                            height: input.height
                            vocabulary: page.vocabulary
                            on: page.model.state.translates
                        }
                    }
                    Gap { visible: results.visible; height: 12 }
                    GameProfileResults {
                        id: results
                        visible: page.model.state.showsRegions && page.profiles.state.results.length
                        model: page.model
                        // keeps the first words visible
                        most: Math.max(64, Math.min(220, found.parent.height - y - 44 - 120))
                    }
                }
            }
            GameFoundWords {
                id: found
                objectName: "game-ocr-found-words"
                anchors {
                    top: upper.bottom
                    topMargin: 12
                    bottom: parent.bottom
                    horizontalCenter: parent.horizontalCenter
                }
                width: column.width
                model: page.model
                start: toggle
            }
        }
    }
    footer: CtaBar {
        objectName: "game-ocr-capture-bar"
        secondary: GameAiButton { id: assistant; model: page.model }
        primary: QueltaButton {
            id: toggle
            objectName: page.hasProfile ? "game-profile-capture-toggle" : "game-ocr-scan-toggle"
            enabled: !page.locked && !page.profiles.state.loading
            text: page.live ? Tr.gameOcr.stop : Tr.gameOcr.start
            icon.name: page.live ? "square" : "play"
            onClicked: page.model.toggleRecognition()
        }
    }
}
