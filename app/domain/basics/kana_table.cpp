#include "kana_table.h"
#include "core/japanese.h"

constexpr int vowels = 5;

// Kana with romaji and Hangul. A dash is an empty cell.
constexpr char seion[] = R"(
    あ a 아    い i 이    う u 우    え e 에   お o 오
    か ka 카   き ki 키   く ku 쿠   け ke 케  こ ko 코
    さ sa 사   し shi 시  す su 스   せ se 세  そ so 소
    た ta 타   ち chi 치  つ tsu 츠  て te 테  と to 토
    な na 나   に ni 니   ぬ nu 누   ね ne 네  の no 노
    は ha 하   ひ hi 히   ふ fu 후   へ he 헤  ほ ho 호
    ま ma 마   み mi 미   む mu 무   め me 메  も mo 모
    や ya 야   -          ゆ yu 유   -         よ yo 요
    ら ra 라   り ri 리   る ru 루   れ re 레  ろ ro 로
    わ wa 와   -          -          -         を wo 오
    ん n 응    -          -          -         -)";

constexpr char dakuten[] = R"(
    が ga 가  ぎ gi 기  ぐ gu 구  げ ge 게  ご go 고
    ざ za 자  じ ji 지  ず zu 즈  ぜ ze 제  ぞ zo 조
    だ da 다  ぢ ji 지  づ zu 즈  で de 데  ど do 도
    ば ba 바  び bi 비  ぶ bu 부  べ be 베  ぼ bo 보
    ぱ pa 파  ぴ pi 피  ぷ pu 푸  ぺ pe 페  ぽ po 포)";

constexpr char youon[] = R"(
    きゃ kya 캬  きゅ kyu 큐  きょ kyo 쿄
    しゃ sha 샤  しゅ shu 슈  しょ sho 쇼
    ちゃ cha 차  ちゅ chu 추  ちょ cho 초
    にゃ nya 냐  にゅ nyu 뉴  にょ nyo 뇨
    ひゃ hya 햐  ひゅ hyu 휴  ひょ hyo 효
    みゃ mya 먀  みゅ myu 뮤  みょ myo 묘
    りゃ rya 랴  りゅ ryu 류  りょ ryo 료
    ぎゃ gya 갸  ぎゅ gyu 규  ぎょ gyo 교
    じゃ ja 자   じゅ ju 주   じょ jo 조
    びゃ bya 뱌  びゅ byu 뷰  びょ byo 뵤
    ぴゃ pya 퍄  ぴゅ pyu 퓨  ぴょ pyo 표)";

constexpr char extensions[] = R"(
    ウィ wi 위   ウェ we 웨   ウォ wo 워   -
    ヴァ va 바   ヴィ vi 비   ヴェ ve 베   ヴォ vo 보
    シェ she 셰  ジェ je 제   チェ che 체  -
    ツァ tsa 차  ツィ tsi 치  ツェ tse 체  ツォ tso 초
    ティ ti 티   トゥ tu 투   ディ di 디   ドゥ du 두
    ファ fa 파   フィ fi 피   フェ fe 페   フォ fo 포
    デュ dyu 듀  イェ ye 예   -            -)";

constexpr const char *confusables[] = {"シツ", "ソン", "クワ", "ノメヌ", "フラ", "テデ"};

/// The group of similar-looking kana that contains this one, or empty.
static QString confusableGroup(const QString &kana) {
    const auto found = std::ranges::find_if(
        confusables, [&](const QString &group) { return group.contains(kana); });
    return found == std::end(confusables) ? QString() : *found;
}

static KanaGrid read(KanaScript script, int columns, const char *table) {
    KanaGrid grid{columns, {}};
    const QStringList words = QString(table).simplified().split(' ');
    for (auto word = words.begin(); word != words.end(); ++word) {
        grid.cells.append(Kana());
        if (*word == "-") continue;
        Kana &kana = grid.cells.back();
        kana.text = script == KanaScript::katakana ? hiraToKata(*word) : *word;
        kana.romaji = *++word;
        kana.hangul = *++word;
        if (table == seion)
            kana.strokes =
                "kanjivg/" + QString::number(kana.text[0].unicode(), 16).rightJustified(5, '0');
        if (!confusableGroup(kana.text).isEmpty()) kana.advice = kana.romaji;
    }
    return grid;
}

QList<Kana> KanaGrid::kana() const {
    QList<Kana> kana = cells;
    kana.removeIf([](const Kana &each) { return each.text.isEmpty(); });
    return kana;
}

QList<Kana> KanaGrid::neighbours(const Kana &kana) const {
    const qsizetype place = cells.indexOf(kana);
    if (place < 0) return {};
    KanaGrid row{columns, cells.mid(place - place % columns, columns)};
    row.cells.removeOne(kana);
    return row.kana();
}

std::optional<KanaScript> kanaScriptFromParam(const QString &text) {
    if (text == "hiragana") return KanaScript::hiragana;
    if (text == "katakana") return KanaScript::katakana;
    return {};
}

const KanaTable &KanaTable::of(KanaScript script) {
    const auto make = [](KanaScript script) {
        return KanaTable{.seion = read(script, vowels, ::seion),
            .dakuten = read(script, vowels, ::dakuten),
            .youon = read(script, 3, ::youon),
            .extensions =
                script == KanaScript::katakana ? read(script, 4, ::extensions) : KanaGrid()};
    };
    static const KanaTable hiragana = make(KanaScript::hiragana),
                           katakana = make(KanaScript::katakana);
    return script == KanaScript::hiragana ? hiragana : katakana;
}

QList<Kana> KanaTable::all() const {
    return seion.kana() + dakuten.kana() + youon.kana() + extensions.kana();
}

static QList<Kana> katakana(const QString &letters) {
    QList<Kana> found;
    for (const QChar letter : letters)
        for (const Kana &kana : KanaTable::of(KanaScript::katakana).all())
            if (kana.text == letter) found += kana;
    return found;
}

QList<Kana> confusableKana() {
    QList<Kana> all;
    for (const char *group : confusables) all += katakana(group);
    return all;
}

QList<Kana> confusablePartners(const Kana &kana) {
    return katakana(confusableGroup(kana.text).remove(kana.text));
}
