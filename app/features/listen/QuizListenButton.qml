import Quelta.Listen

/// Starts listening to the cards of a quiz.
QueltaButton {
    required property listenReplay replay
    property bool compact: false
    property bool primary: false

    readonly property int count: replay.length
    objectName: "quiz-listen-replay"
    kind: primary ? QueltaButton.Primary : QueltaButton.Outline
    icon.name: "headphones"
    text: primary ? Tr.listen.sessionListen
        : compact ? Tr.listen.replayQuizShort(count)
        : Tr.listen.replayQuiz(count)
    enabled: count > 0
    onClicked: Nav.push("/quiz/listen", replay)
}
