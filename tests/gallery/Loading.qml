import QtQuick
import Quelta.Gallery

GalleryPage {
    component Frame: Rectangle {
        width: 350
        height: 320
        radius: 12
        color: Theme.surface
        border { width: 1; color: Theme.outline }
    }
    Sample {
        title: "Empty, failed, loading"
        Frame {
            QueltaEmptyState {
                anchors.fill: parent
                iconName: "book-open"
                title: Tr.words.noWordsYet
                message: Tr.words.noWordsYetHint
            }
        }
        Frame {
            QueltaEmptyState {
                anchors.fill: parent
                large: true
                iconName: "library-big"
                title: Tr.words.noWordsYet
                message: Tr.words.noWordsYetHint
                QueltaButton { text: Tr.words.addWord; icon.name: "plus" }
            }
        }
        Frame {
            ErrorState {
                anchors.fill: parent
                detail: "HTTP 503"
                Component.onCompleted: expanded = true
            }
        }
        Frame { SkeletonList { } }
        Frame { QueltaLoading { anchors.fill: parent; label: Tr.common.saving } }
    }
    Sample {
        title: "Spinners"
        Repeater {
            model: [14, 16, 20, 28, 36]
            ButtonSpinner { required property int modelData; size: modelData }
        }
        RefreshAction { }
    }
}
