import QtQuick
import Quelta.Words

/// Wordbooks that contain the word.
WordSection {
    id: section
    required property MemberWordbooks model
    readonly property var wordbooks: model.state.wordbooks

    title: Tr.wordDetail.memberWordbooks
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
        none: section.model.status === ViewModel.Loading || section.model.outdated
            ? Tr.wordDetail.memberWordbooksLoading
            : Tr.wordDetail.noMemberWordbooks
        chips: section.wordbooks.map(wordbook => ({
            text: wordbook.name,
            key: "word-detail-wordbook-" + wordbook.id
        }))
        onPicked: place => Nav.push(
            Routes.wordbookDetail(section.wordbooks[place].id), section.wordbooks[place]
        )
    }
}
