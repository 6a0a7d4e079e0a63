import QtQuick
import Quelta.Words

/// Study progress of a word.
WordSection {
    id: study
    required property WordDetail model
    readonly property wordDetailState detail: model.state
    readonly property var days: detail.daysToReview

    TourAnchor.identifier: "word-detail.progress"
    title: Tr.wordDetail.studyProgress
    titleAt: study.model.progressFailed ? 18 : 12
    mark: LeechBadge { visible: study.detail.word.leech }

    component Stat: Rectangle {
        property alias title: title.text
        property alias value: value.text
        property alias valueKey: value.objectName
        width: (parent.width - 8) / 2
        height: numbers.height + 24
        radius: 8
        color: Theme.subtleFill
        Column {
            id: numbers
            x: 16
            y: 12
            width: parent.width - 32
            spacing: 4
            SectionOverline { id: title; width: parent.width; elide: Text.ElideRight }
            Label {
                id: value
                width: parent.width
                elide: Text.ElideRight
                font: Theme.titleMedium
            }
        }
    }
    MissingRow {
        visible: study.model.progressFailed
        text: Tr.wordDetail.contentLoadFailed
        QueltaButton {
            objectName: "word-detail-progress-retry"
            kind: QueltaButton.Chip
            text: Tr.wordDetail.contentLoadRetry
            onClicked: study.model.refresh()
        }
    }
    Row {
        visible: !study.model.progressFailed
        width: parent.width
        spacing: 8
        // hidden while loading, with its space reserved
        opacity: study.detail.reviewCount === null ? 0 : 1
        Stat {
            valueKey: "word-detail-review-count"
            title: Tr.wordDetail.reviewCount
            value: study.detail.reviewCount ?? 0
        }
        Stat {
            valueKey: "word-detail-next-review"
            title: Tr.wordDetail.nextReview
            value: study.detail.word.mastered ? Tr.wordDetail.noReview
                : study.days === null ? Tr.wordDetail.notStarted
                : study.detail.leftOut ? Tr.wordDetail.due
                : study.detail.isDue ? Tr.wordDetail.now
                : study.days <= 0 ? Tr.wordDetail.today
                : study.days === 1 ? Tr.wordDetail.tomorrow
                : Tr.wordDetail.days(study.days)
        }
    }
}
