import Quelta.Practice

/// Choice between practice and listening: `choose()` shows the options and opens the page.
OptionPicker {
    // source of the words; empty for all active ones
    property string wordbookId

    title: Tr.words.practiceModeTitle
    options: [
        {
            value: Routes.wordsRandomPracticeFor(wordbookId), label: Tr.words.practiceModeQuiz,
            iconName: "gallery-vertical-end", key: "practice-mode-quiz"
        },
        {
            value: Routes.wordsListenFor(wordbookId), label: Tr.words.practiceModeListen,
            iconName: "headphones", key: "practice-mode-listen"
        }
    ]
    onPicked: location => Nav.push(location)
}
