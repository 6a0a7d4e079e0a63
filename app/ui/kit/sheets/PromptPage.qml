import Quelta.Kit

PromptDialog {
    onAnswered: text => Nav.pop(text)
    onRejected: Nav.pop()
}
