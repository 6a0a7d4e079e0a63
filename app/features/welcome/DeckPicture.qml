import QtQuick
import Quelta.Welcome

/// Illustration: word cards of the learner's level as a wordbook.
Scene {
    id: scene
    property int level: 5           // 0 if none was chosen
    readonly property var hands: [
        ["言葉", "ことば", "花", "はな", "道", "みち", "水", "みず", "空", "そら"],
        ["絆", "きずな", "礎", "いしずえ", "趣", "おもむき", "掟", "おきて", "兆し", "きざし"],
        ["泉", "いずみ", "霧", "きり", "滝", "たき", "粒", "つぶ", "炎", "ほのお"],
        ["旅", "たび", "波", "なみ", "涙", "なみだ", "谷", "たに", "宝", "たから"],
        ["森", "もり", "星", "ほし", "島", "しま", "夢", "ゆめ", "糸", "いと"],
        ["駅", "えき", "山", "やま", "花", "はな", "水", "みず", "雨", "あめ"]
    ]
    readonly property list<string> hand: hands[level]

    Leaf {
        grown: scene.grown
        x: -2 * grown
        y: 48 * grown
        rotation: -16
        term: scene.hand[6]
        reading: scene.hand[7]
    }
    Leaf {
        grown: scene.grown
        x: 362 * grown
        y: 48 * grown
        rotation: 16
        term: scene.hand[8]
        reading: scene.hand[9]
    }
    Leaf {
        grown: scene.grown
        x: 80 * grown
        y: 28 * grown
        rotation: -8
        term: scene.hand[2]
        reading: scene.hand[3]
    }
    Leaf {
        grown: scene.grown
        x: 280 * grown
        y: 28 * grown
        rotation: 8
        term: scene.hand[4]
        reading: scene.hand[5]
    }
    Leaf {
        grown: scene.grown
        x: Math.round(168 * grown)
        y: Math.round(8 * grown)
        wide: 144
        tall: 176
        term: scene.hand[0]
        reading: scene.hand[1]
        Tag { visible: scene.level; x: 12; y: 12; text: "N" + scene.level; ink: Theme.accent }
    }
}
