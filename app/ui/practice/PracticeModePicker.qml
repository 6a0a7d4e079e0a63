import Quelta.Practice

/// Lets the learner practise words or listen to them, as they like: `choose()` asks and opens the page.
OptionPicker {
    property string wordbookId         // whose words are taken; empty for all that are still being learnt

    title: Tr.words.practiceModeTitle
    options: [
        { value: "/words/random-practice", label: Tr.words.practiceModeQuiz, iconName: "gallery-vertical-end", key: "practice-mode-quiz" },
        { value: "/words/listen", label: Tr.words.practiceModeListen, iconName: "headphones", key: "practice-mode-listen" }
    ]
    onPicked: page => Nav.push(wordbookId ? page + "?wordbookId=" + encodeURIComponent(wordbookId) : page)
}
