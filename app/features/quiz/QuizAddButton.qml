import QtQuick
import Quelta.Quiz

/// Leads to the form for a new word.
QueltaButton {
    property var wordbookIds: []       // to which the quiz is limited
    icon.name: "plus"
    text: Tr.quiz.report.shortDayAction
    onClicked: {
        // keeps the state of that tab, such as a running scan or a half-written word
        Nav.selectTab(0)
        if (Nav.location !== "/words/create") Nav.push("/words/create", wordbookIds)
    }
}
