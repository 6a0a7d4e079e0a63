import QtQuick
import Quelta.Writing

/// Opens a sheet on which the learner traces a word. As `QueltaButton.FramedIcon` it shows only its
/// icon.
QueltaButton {
    property string term
    property string reading

    kind: QueltaButton.Outline
    text: Tr.handwriting.title
    icon.name: "pen-line"
    onClicked: WritingPractice.open(term, reading)
}
