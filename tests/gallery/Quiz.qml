pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Gallery
import Quelta.Quiz

GalleryPage {
    id: page
    readonly property bool korean: Tr.common.close === "닫기"
    function say(english: string, hangul: string): string { return korean ? hangul : english }
    readonly property var fireworks: ({
        example: {
            sentence: "夜空に大きな花火が上がった。",
            reading: "よぞらにおおきなはなびがあがった。",
            meaning: say(
                "Huge fireworks went up in the night sky.", "밤하늘에 커다란 불꽃이 솟아올랐다."
            )
        },
        maskTarget: "花火",
        answer: { term: "花火", reading: "はなび" },
        choices: [
            { term: "火事", reading: "かじ", meaning: say("fire, blaze", "화재, 불") },
            { term: "花火", reading: "はなび", meaning: say("fireworks", "불꽃놀이, 불꽃") },
            {
                term: "花見", reading: "はなみ",
                meaning: say("cherry blossom viewing", "꽃구경, 벚꽃놀이")
            }
        ]
    })
    readonly property var promise: ({
        id: "1",
        term: "約束",
        reading: "やくそく",
        meaning: say("promise, appointment", "약속"),
        notes: "",
        leech: true
    })
    readonly property var deadline: ({
        sentence: "レポートの締め切りは明日の正午です。",
        maskTarget: "締め切り",
        answer: "締め切り",
        picked: "約束",
        choices: ["締め切り", "約束", "遠慮"]
    })

    component Header: QuizHeader {
        width: 712
        position: 8
        total: 30
        streak: 12
        seconds: 9
        timed: true
        answered: false
    }
    component Frame: StudyFrame { width: 712; height: 606; hasPrevious: true; below: this }
    component Example: QuizExampleCardView { anchors.fill: parent; quiz: page.fireworks }
    component Written: WritingQuizCard {
        anchors.fill: parent
        term: "星空"
        reading: "ほしぞら"
        meaning: page.say("starry sky", "별이 총총한 하늘")
    }
    component Rated: QuizWordSelectionBar { anchors.fill: parent; rating: Tr.quiz.good }

    Sample {
        title: "Header"
        Header { }
        Header { seconds: 5; report: ({}) }
        Header { answered: true; report: ({}) }
    }
    Sample {
        title: "Word"
        Frame {
            StudyCard { anchors.fill: parent; term: "懐かしい" }
            buttons: QuizRatingBar { anchors.fill: parent }
        }
        Frame {
            more: rated.more
            StudyCard {
                anchors.fill: parent
                term: "懐かしい"
                reading: "なつかしい"
                meaning: page.say("dear, bringing back fond memories", "그립다, 정겹다")
                revealed: true
                showWritingPractice: true
            }
            buttons: Rated { id: rated; save: WordReviewSaveState.Conflict }
        }
        Repeater {
            model: [
                WordReviewSaveState.Saving, WordReviewSaveState.Saved, WordReviewSaveState.Failed
            ]
            SessionBottomBar {
                id: bar
                required property int modelData
                width: 352
                Item {
                    width: parent.width
                    height: 68 + one.more
                    Rated { id: one; save: bar.modelData }
                }
            }
        }
    }
    Sample {
        title: "Example"
        Frame { below: null; Example { } }
        Frame { Example { revealed: true; picked: "火事" } }
    }
    Sample {
        title: "Writing"
        Frame { height: 700; Written { } }
        Frame { height: 700; Written { verdict: ({ recognized: "星空", correct: true }) } }
        Frame { height: 700; Written { verdict: ({ recognized: null, correct: false }) } }
    }
    Sample {
        title: "Earlier cards"
        Frame {
            QuizPriorCardBody {
                anchors.fill: parent
                card: ({ word: page.promise, snapshot: null })
            }
        }
        Frame {
            QuizPriorCardBody {
                anchors.fill: parent
                card: ({ word: page.promise, snapshot: { example: page.deadline } })
            }
        }
        Frame {
            QuizPriorCardBody {
                anchors.fill: parent
                card: ({
                    word: page.promise,
                    snapshot: { writing: { recognized: "約束", correct: true } }
                })
            }
        }
        ExampleSnapshotReplay { width: 352; plain: true; snapshot: page.deadline }
        ExampleSnapshotReplay {
            width: 352
            plain: true
            snapshot: page.deadline
            practice: true
            practicePick: "締め切り"
        }
    }
    Sample {
        title: "Report"
        QuizSessionReport {
            width: 712
            failedSaves: 2
            streak: 3
            shortDay: ({ done: 14, target: 30 })
            stats: ({
                reviewCount: 24,
                newCount: 6,
                againCount: 3,
                hardCount: 4,
                goodCount: 14,
                easyCount: 9,
                masteredInSessionCount: 2,
                accuracy: 53
            })
        }
    }
}
