pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Quiz

/// The four rating buttons.
Row {
    id: bar
    property int chosen: QuizRating.None            // current rating, when it is changed
    // re-evaluated when the buttons were created
    readonly property Item main: keys.count ? keys.itemAt((chosen || QuizRating.Good) - 1) : null
    signal rated(int rating)

    /// Handles the keys 1 to 4 anywhere on the page.
    function press(event: var): void {
        const rating = visible ? NumberKeys.chosen(event, 4) : QuizRating.None
        if (rating) rated(rating)
    }
    spacing: 8
    Repeater {
        id: keys
        model: [
            { key: "quiz-rate-again", label: Tr.quiz.again, kind: QueltaButton.Outline },
            { key: "quiz-rate-hard", label: Tr.quiz.hard, kind: QueltaButton.Outline },
            { key: "quiz-rate-good", label: Tr.quiz.good, kind: QueltaButton.Secondary },
            { key: "quiz-rate-easy", label: Tr.quiz.easy, kind: QueltaButton.Primary }
        ]
        QueltaButton {
            id: key
            required property var modelData
            required property int index
            objectName: modelData.key
            width: (bar.width - 24) / 4
            height: bar.height
            horizontalPadding: 8
            kind: modelData.kind
            text: modelData.label
            tip: text + " (" + (index + 1) + ")"
            onClicked: bar.rated(index + 1)
            Binding on ink { when: !key.index; value: Theme.error }
        }
    }
}
