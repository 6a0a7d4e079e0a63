import QtQuick
import Quelta.Writing

/// Opens a sheet for tracing a word. As `QueltaButton.FramedIcon` it shows only its icon.
QueltaButton {
    property string term
    property string reading

    kind: QueltaButton.Outline
    text: Tr.handwriting.title
    icon.name: "pen-line"
    onClicked: WritingPractice.open(term, reading)
}
