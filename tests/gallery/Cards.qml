import QtQuick
import Quelta.Cards
import Quelta.Gallery

GalleryPage {
    id: page
    readonly property bool korean: Tr.common.close === "닫기"
    function word(
        term: string, reading: string, english: string, hangul: string, leech: bool
    ): var {
        return { term: term, reading: reading, meaning: korean ? hangul : english, leech: leech }
    }
    readonly property var study: word("勉強する", "べんきょうする", "to study", "공부하다", false)
    readonly property var leech: word("曖昧", "あいまい", "vague; ambiguous", "애매함", true)
    readonly property var proverb: word(
        "猫の手も借りたいほど忙しい", "ねこのてもかりたいほどいそがしい",
                                        "so busy that one would even borrow the paws of a cat, that is, in need of any help there is, however small and however clumsy",
                                        "고양이 손이라도 빌리고 싶을 만큼 바쁘다, 아무리 서툰 도움이라도 아쉬울 정도로 일이 몰려 정신이 없다",
                                        true)
    readonly property var sentences: [
        { sentence: "試験に受かるために、毎日図書館で勉強しています。", reading: "しけんにうかるために、まいにちとしょかんでべんきょうしています。",
          meaning: korean
              ? "시험에 붙으려고 매일 도서관에서 공부하고 있어요."
              : "I study at the library every day to pass the exam." },
        {
            sentence: "もっと勉強しておけばよかった。",
            reading: "もっとべんきょうしておけばよかった。",
            meaning: korean ? "더 공부해 둘걸 그랬어." : "I should have studied more."
        }
    ]
    readonly property var kanji: ({
        kanji: "勉", status: KanjiCardStatus.Loaded, jlptLevel: 3, strokeCount: 10,
        onReadings: [{ reading: "べん", meaning: korean ? "힘쓸 면" : "exertion, effort" }],
        kunReadings: [{
            reading: "つと.める",
            meaning: korean ? "힘쓰다, 애쓰다" : "to endeavor, to work hard, to make an effort"
        }]
    })
    function without(status: int): var {
        return {
            kanji: "勉",
            status: status,
            jlptLevel: null,
            strokeCount: null,
            onReadings: [],
            kunReadings: []
        }
    }

    component Sheet: Rectangle {
        radius: 16
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        Shadow { radius: 16; blur: 16; strength: 0.08 }
    }
    component Popover: Rectangle {
        default property alias card: holder.data
        width: holder.width
        height: holder.height
        radius: 8
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        Shadow { }
        Item { id: holder; width: childrenRect.width; height: childrenRect.height }
    }

    Sample {
        title: "Kanji text"
        KanjiText { text: "日本語を勉強する々"; font: Theme.face(42, 500, 0) }
        KanjiText {
            width: 300
            leading: 1.5
            text: "試験に受かるために、毎日図書館で勉強しています。한국어 and English stand beside 漢字 in one line."
        }
        KanjiText {
            width: 380
            font: Theme.titleLarge
            leading: 1.6
            horizontalAlignment: Text.AlignHCenter
            text: "もっと____しておけば、試験に受かった。"
            placeholder: "____"
            gap: Rectangle {
                width: 72
                height: 2
                baselineOffset: -4
                color: Theme.mutedForeground
            }
        }
    }
    Sample {
        title: "Kanji card"
        Popover { KanjiCard { card: page.kanji } }
        Popover { KanjiCard { card: page.without(KanjiCardStatus.NoData) } }
    }
    Sample {
        title: "Words of a list"
        gap: 8
        WordCard { width: parent.width; word: page.study; showMeaning: true }
        WordCard { width: parent.width; word: page.leech; revealed: true }
        WordCard { width: parent.width; word: page.study }
        WordCard { width: parent.width; word: page.leech; showReading: true; showMeaning: true }
        WordCard { width: parent.width; word: page.proverb; showMeaning: true }
    }
    Sample {
        title: "Study card"
        Sheet {
            width: 712
            height: 320
            StudyCard { anchors.fill: parent; term: page.study.term }
        }
        Sheet {
            width: 712
            height: 616
            StudyCard {
                anchors.fill: parent
                term: page.study.term
                reading: page.study.reading
                meaning: page.study.meaning
                examples: page.sentences
                revealed: true
                examplesOpen: true
                showWritingPractice: true
            }
        }
        Sheet {
            width: 712
            height: 460
            StudyCard {
                anchors.fill: parent
                term: page.proverb.term
                reading: page.proverb.reading
                meaning: page.proverb.meaning
                notes: "猫 = 고양이, cat"
                revealed: true
                leech: true
                showWritingPractice: true
            }
        }
    }
    Sample {
        title: "Read aloud, ask the AI"
        ReadAloudButton { spoken: page.study.term }
        ReadAloudButton { spoken: page.study.term; busy: true }
        AskAiButton { handoff: page.study }
        AskAiButton { notReadyText: Tr.wordDetail.askAiNotReady }
    }
}
