import QtQuick
import Quelta.Words

/// Wordbooks that contain the word.
WordSection {
    id: section
    required property MemberWordbooks model
    readonly property list<wordbookResponse> wordbooks: model.state.wordbooks

    function chipOf(wordbook: wordbookResponse): var {
        return { text: wordbook.name, key: "word-detail-wordbook-" + wordbook.id }
    }
    function open(wordbook: wordbookResponse): void {
        Nav.push(Routes.wordbookDetail(wordbook.id), wordbook)
    }

    title: Tr.wordDetail.memberWordbooks
    titleAt: 11
    AsyncArea { of: section.model }
    MissingRow {
        visible: section.model.status === ViewModel.Failed
        text: Tr.wordDetail.memberWordbooksFailed
        QueltaButton {
            objectName: "word-detail-wordbooks-retry"
            kind: QueltaButton.Chip
            text: Tr.common.tryAgain
            onClicked: section.model.refresh()
        }
    }
    WordChips {
        visible: section.model.status !== ViewModel.Failed
        none: section.model.status === ViewModel.Loading || section.model.beingReplaced
            ? Tr.wordDetail.memberWordbooksLoading
            : Tr.wordDetail.noMemberWordbooks
        chips: Array.from(section.wordbooks, section.chipOf)
        onPicked: place => section.open(section.wordbooks[place])
    }
}
