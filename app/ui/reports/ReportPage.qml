import QtQuick
import Quelta.Reports

ReportSheet {
    id: page
    required property ReportForm model
    question: model.state.question
    saving: model.busy
    onSubmitted: (choice, text) => model.submit(choice, text)
    onRejected: Nav.pop(false)
    Connections {
        target: page.model
        enabled: !page.leaving         // ignored after the page was closed
        function onSent() { Nav.close(page.model, true) }
        function onRefused(reason: string, missing: int) {
            Notices.show(reason)
            page.ask(missing)
        }
    }
}
