pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Basics

/// Layout of a kana drill with a summary of mistakes. The subclass provides the form of the
/// answers.
QueltaPage {
    id: page
    required property KanaDrill model
    property string keys                   // prefix of the object names
    property string prompt
    property string solution               // accessible text of the right answer
    property font promptFont: Theme.face(42, 500, 0)
    property bool speaks: false            // reads the kana aloud after the answer
    property string draft                  // typed text that isn't submitted
    property int checked                   // the last question that "Next" has submitted
    default property alias body: column.data

    readonly property kanaDrillState drill: model.state
    readonly property bool answered: drill.answer
    readonly property bool done: drill.number > drill.total
    /// Moves the focus to the next control.
    function lead() {
        if (done) again.forceActiveFocus()
        else if (answered) next.forceActiveFocus()
        else answers.forceActiveFocus()
    }

    title: Tr.basics[model.name]
    subtitle: done ? "" : Tr.basics.quizProgress(drill.number, drill.total)

    Announcement {
        text: page.done ? Tr.basics.quizScore(page.drill.score, page.drill.total) : page.prompt
    }
    ScrollColumn {
        id: question
        anchors.fill: parent
        measure: Theme.forText(560)
        topPadding: 8
        bottomPadding: 24
        visible: !page.done
        Rectangle {
            width: parent.width
            height: Math.max(
                asked.height + 24, Math.min(320, question.height - answers.height - 52)
            )
            radius: 16
            color: Theme.cardSurface
            border { width: 1; color: Theme.outline }
            Shadow { radius: 16; blur: 16; strength: 0.08 }
            Label {
                id: asked
                objectName: page.keys + "-prompt"
                anchors.centerIn: parent
                text: page.prompt
                font: page.promptFont
            }
            ReadAloudButton {
                objectName: page.keys + "-read-aloud"
                visible: page.speaks && page.answered
                anchors { left: asked.right; leftMargin: 12; verticalCenter: parent.verticalCenter }
                spoken: page.drill.question.kana.text
            }
        }
        Gap { height: 20 }
        FocusScope {
            id: answers
            width: parent.width
            height: column.height
            focus: true
            Column { id: column; width: parent.width }
        }
    }
    ScrollColumn {
        anchors.fill: parent
        measure: Theme.forText(560)
        topPadding: 48
        bottomPadding: 24
        visible: page.done
        Paragraph {
            objectName: page.keys + "-score"
            horizontalAlignment: Text.AlignHCenter
            text: Tr.basics.quizScore(page.drill.score, page.drill.total)
            font: Theme.headlineLarge
        }
        Gap { height: 40 }
        SectionOverline { visible: page.drill.missed.length; text: Tr.basics.quizMissed }
        Gap { height: 12 }
        Flow {
            width: parent.width
            spacing: 16
            Repeater {
                model: page.drill.missed
                Label {
                    required property string modelData
                    objectName: page.keys + "-missed-" + modelData
                    text: modelData
                    font: Theme.titleLarge
                    color: Theme.mutedForeground
                }
            }
        }
    }
    footer: [
        CtaBar {
            visible: !page.done
            primary: QueltaButton {
                id: next
                objectName: page.keys + "-next"
                subject: `${page.checked}`
                repeats: true
                text: page.drill.number === page.drill.total ? Tr.common.done : Tr.common.next
                enabled: page.answered || page.draft
                // focused after the answer, so screen readers announce it
                Accessible.description: !page.answered ? ""
                    : page.drill.right ? Tr.quizHistory.replayCorrect
                    : Tr.quizHistory.replayWrong + ": " + page.solution
                onClicked: {
                    if (page.answered) {
                        page.model.next()
                    } else {
                        page.checked = page.drill.number
                        page.model.answer(page.draft)
                    }
                    page.lead()
                }
            }
            secondary: QueltaButton {
                objectName: page.keys + "-prev"
                repeats: true
                kind: QueltaButton.Outline
                text: Tr.common.prev
                Accessible.name: text + ", " + (page.drill.number - 1) + " / " + page.drill.total
                enabled: page.drill.number > 1
                onClicked: {
                    page.model.previous()
                    if (!enabled) page.lead()
                }
            }
        },
        EndBar {
            due: page.done
            primary: QueltaButton {
                id: again
                objectName: page.keys + "-retry"
                text: Tr.basics.quizRetry
                onClicked: {
                    page.model.retry()
                    page.lead()
                }
            }
        }
    ]
}
