pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// Web sources of a reply: images and cited pages.
Column {
    id: view
    property alias commons: pictures.commons
    property alias sources: pictures.sources
    property alias text: pictures.text
    spacing: 16

    WebPictures { id: pictures }
    component Note: Paragraph { font: Theme.bodySmall; color: Theme.mutedForeground }
    Repeater {
        model: pictures.names
        Column {
            id: item
            required property string modelData
            required property int index
            width: view.width
            spacing: 8
            CommonsPicture {
                id: picture
                visible: !failed
                width: Math.min(parent.width, 132 * proportion)
                height: 132
                radius: 8
                commons: view.commons
                name: item.modelData
                Accessible.role: Accessible.Graphic
                Accessible.name: item.modelData.replace(/_/g, " ")
                QueltaLoading {
                    anchors.fill: parent
                    visible: !picture.there
                    label: Tr.assistant.webImageLoading
                }
            }
            Note { visible: picture.failed; text: Tr.assistant.webImageFailed }
            Note { visible: text; text: picture.attribution; font: Theme.labelSmall }
            SourceChip {
                objectName: "assistant-image-open-" + item.index
                text: Tr.assistant.webImageOpen
                onClicked: Qt.openUrlExternally(picture.page)
            }
        }
    }
    QueltaLoading {
        visible: pictures.search === WebPictures.Running
        width: parent.width
        label: Tr.assistant.webImageLoading
    }
    Note { visible: pictures.search === WebPictures.Failed; text: Tr.assistant.webImageFailed }
    Note {
        visible: pictures.search === WebPictures.Empty
        text: Tr.assistant.webImageSearchEmpty(pictures.query)
    }
    SourceChip {
        objectName: "assistant-image-search-open"
        enabled: pictures.search !== WebPictures.Running
        text: Tr.assistant.webImageSearch
        onClicked: asking.open("Kit/PromptPage", {
            title: text, hint: Tr.assistant.webImageSearchHint,
            initialValue: pictures.query || pictures.suggestion, confirmLabel: Tr.common.search,
            maximumLength: 80, fieldKey: "assistant-image-search-input",
            confirmKey: "assistant-image-search-submit"
        })
        SheetOpener { id: asking; onAnswered: query => pictures.find(query) }
    }
    SourceChip {
        objectName: "assistant-image-google-open"
        visible: pictures.search >= WebPictures.Failed
        text: Tr.assistant.webImageSearchGoogle(pictures.query)
        onClicked: Qt.openUrlExternally(pictures.moreAt)
    }
    Column {
        visible: view.sources.length
        width: parent.width
        topPadding: 4
        spacing: 8
        Label {
            text: Tr.assistant.webSources
            font: Theme.labelLarge
            color: Theme.mutedForeground
        }
        Repeater {
            model: view.sources
            SourceChip {
                required property webSource modelData
                required property int index
                objectName: "assistant-websource-open-" + index
                lines: 2
                text: "[" + (index + 1) + "] " + modelData.title
                tip: modelData.title + "\n" + modelData.host
                onClicked: Qt.openUrlExternally(modelData.url)
            }
        }
    }
}
