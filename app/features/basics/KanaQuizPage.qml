pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Basics

/// Multiple-choice drill for the reading or the shape of kana.
DrillPage {
    id: page
    readonly property kanaQuestion question: drill.question
    function reading(kana: kana): string { return Tr.korean ? kana.hangul : kana.romaji }

    function answer(kana: kana): void {
        model.answer(kana.text)
        lead()
    }
    Keys.onPressed: event => {
        const place = answered || done ? 0 : NumberKeys.chosen(event, question.choices.length)
        if (place) answer(question.choices[place - 1])
    }

    keys: "quiz"
    prompt: question.asksReading ? question.kana.text : reading(question.kana)
    solution: question.asksReading ? reading(question.kana) : question.kana.text
    promptFont: question.asksReading ? Theme.face(42, 500, 0) : Theme.headlineLarge

    // has the focus during mouse use, so that Enter doesn't select an answer by accident
    Item { id: rest }
    Grid {
        id: grid
        width: parent.width
        columns: 2
        spacing: 12
        Repeater {
            model: page.question.choices.length
            Item {
                id: place
                required property int index
                readonly property kana shown: page.question.choices[index]
                readonly property bool fits: page.answered
                    && shown.text === page.question.kana.text
                readonly property bool missed: page.answered
                    && !fits
                    && shown.text === page.drill.answer

                width: (grid.width - 12) / 2
                height: Math.max(64, choice.implicitHeight)
                opacity: page.answered && !fits && !missed ? 0.6 : 1
                Pressable {
                    id: choice
                    objectName: "quiz-choice-" + place.index
                    anchors.fill: parent
                    padding: 12
                    focus: place.index === 0
                    onActiveFocusChanged: if (
                        activeFocus && focusReason === Qt.OtherFocusReason
                    ) rest.forceActiveFocus()
                    enabled: !page.answered
                    text: page.question.asksReading
                        ? page.reading(place.shown)
                        : place.shown.text
                    ink: place.fits ? Theme.accent : place.missed ? Theme.error : Theme.ink
                    Accessible.description: place.fits ? Tr.quizHistory.replayCorrect
                        : place.missed ? Tr.quizHistory.replayWrong
                        : ""
                    onClicked: page.answer(place.shown)
                    background: Rectangle {
                        radius: 8
                        color: "transparent"
                        border {
                            width: 1
                            color: place.fits ? Theme.primary
                                : place.missed ? Theme.error
                                : Theme.outline
                        }
                        StateTint { control: choice; radius: 8 }
                        FocusRing { visible: choice.ringed }
                    }
                    contentItem: Label {
                        horizontalAlignment: Text.AlignHCenter
                        verticalAlignment: Text.AlignVCenter
                        text: choice.text
                        font: Theme.titleMedium
                        color: choice.ink
                    }
                }
                ReadAloudButton {
                    objectName: "quiz-choice-read-aloud-" + place.index
                    visible: page.answered
                    anchors {
                        right: parent.right
                        rightMargin: 8
                        verticalCenter: parent.verticalCenter
                    }
                    spoken: place.shown.text
                }
            }
        }
    }
}
