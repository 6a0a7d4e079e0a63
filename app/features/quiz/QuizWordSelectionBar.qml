import QtQuick
import Quelta.Quiz

/// The selected rating with its saving state, and the button for the next card.
Item {
    id: bar
    property string rating
    property int save: WordReviewSaveState.Idle
    property bool unwritten: false      // nor does the disk take it
    property string answer              // accessible text of the answer
    readonly property Item main: on
    readonly property bool failed: save === WordReviewSaveState.Failed
    readonly property bool conflict: save >= WordReviewSaveState.Conflict
    readonly property real more: failed || conflict ? message.implicitHeight + 6 : 0
    signal again()
    signal confirmed()
    signal retried()
    signal reloaded()

    Paragraph {
        id: chosen
        objectName: "quiz-word-selected-rating"
        horizontalAlignment: Text.AlignHCenter
        text: Tr.quiz.selectedRating(bar.rating)
        font: Theme.bodySmall
    }
    Paragraph {
        id: message
        objectName: "quiz-word-save-error"
        visible: bar.more
        anchors { top: chosen.bottom; topMargin: 6 }
        horizontalAlignment: Text.AlignHCenter
        text: bar.save === WordReviewSaveState.RatedElsewhere ? Tr.quiz.ratedElsewhere
            : bar.conflict ? Tr.quiz.reviewSaveConflict
            : bar.unwritten ? Tr.common.nothingStored
            : Tr.quiz.savedForLater
        font: Theme.bodySmall
        color: bar.conflict ? Theme.error : Theme.mutedForeground
    }
    ActionPair {
        anchors.bottom: parent.bottom
        gap: 8
        secondary: QueltaButton {
            objectName: "quiz-word-choose-again"
            kind: QueltaButton.Outline
            text: bar.failed ? Tr.quiz.retrySaves : Tr.quiz.chooseAgain
            enabled: bar.failed || bar.save === WordReviewSaveState.Saved
            onClicked: bar.failed ? bar.retried() : bar.again()
        }
        primary: QueltaButton {
            id: on
            objectName: "quiz-word-confirm-next"
            text: bar.conflict ? Tr.quiz.reloadReview : Tr.common.next
            enabled: bar.save !== WordReviewSaveState.Idle
            Accessible.description: bar.failed || bar.conflict
                ? message.text
                : chosen.text + ", " + bar.answer
            onClicked: bar.conflict ? bar.reloaded() : bar.confirmed()
        }
    }
}
