import QtQuick
import Quelta.Basics

/// Drill for typing kana in romaji.
DrillPage {
    id: page
    readonly property int number: drill.number
    onNumberChanged: field.text = drill.answer

    keys: "romaji-quiz"
    prompt: drill.question.kana.text
    solution: drill.question.keys
    speaks: true
    draft: field.text

    QueltaField {
        id: field
        objectName: "romaji-quiz-field"
        width: parent.width
        focus: true
        enabled: !page.answered
        opacity: 1
        filled: true
        borderColor: !page.answered ? Theme.outline : page.drill.right ? Theme.primary : Theme.error
        placeholderText: Tr.basics.quizRomajiHint
        inputMethodHints: Qt.ImhNoPredictiveText | Qt.ImhNoAutoUppercase
        onTextChanged: {
            if (page.answered) return
            page.model.type(text)
            if (page.answered) page.lead()
        }
        onAccepted: {
            page.model.answer(text)
            page.lead()
        }
        RomajiKanaFormatter { field: field }
    }
    Gap { height: 12 }
    Paragraph {
        objectName: "romaji-quiz-wrong"
        visible: page.answered && !page.drill.right
        text: Tr.basics.quizWrong(page.drill.question.keys)
        color: Theme.error
    }
}
