import Quelta.Listen

/// Starts listening to the cards of a quiz.
QueltaButton {
    property var replay                // a `ListenReplay`
    property bool compact: false
    property bool primary: false

    readonly property int count: replay?.length ?? 0
    objectName: "quiz-listen-replay"
    kind: primary ? QueltaButton.Primary : QueltaButton.Outline
    icon.name: "headphones"
    text: primary ? Tr.listen.sessionListen
        : compact ? Tr.listen.replayQuizShort(count)
        : Tr.listen.replayQuiz(count)
    enabled: count > 0
    onClicked: Nav.push("/quiz/listen", replay)
}
