import Quelta.Practice

/// Lets the learner practise words or listen to them, as they like: `choose()` asks and opens the
/// page.
OptionPicker {
    // whose words are taken; empty for all that are still being learnt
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
