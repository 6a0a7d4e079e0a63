#include "devserver/text/segments.h"
#include "app/core/japanese.h"
#include "devserver/text/in_kanji.h"
#include "devserver/text/lexicon.h"
#include "devserver/text/names.h"
#include "devserver/text/sentence_morphemes.h"
#include "devserver/text/shouts.h"
#include "devserver/text/word_finder.h"
#include <QRegularExpression>

namespace dev {

QString inFullWidth(QString text) {
    for (auto &letter : text) {
        if (QStringView(u" \t\v").contains(letter)) letter = u'　';
        else if (letter > ' ' && letter <= '~') letter = QChar(letter.unicode() + 0xfee0);
    }
    return text;
}

/// Whether a row only tells how verbs and sentences go on, so that it has no nouns: ～たほうがいい.
static bool isEnding(const QString &row) {
    if (!row.startsWith(u'～') || row.size() < 2) return false;
    const Morpheme first = morphemesOf(row.sliced(1)).front();
    return first.part.startsWith("助") || first.lemma == "為る";
}

/// Whether a text is written for learners, with blanks between its words and kanji only for some of
/// them: 私は　しちじに　おきます, 今、よじです, 日本ごの先生, えきで会う.
static bool isForLearners(const QString &text, const UsualText &usual) {
    if (!hasKanji(text)) return true;
    static const QRegularExpression blank("[ぁ-ゖ]　[\\p{Han}ぁ-ゖァ-ヺ]"),
        hour(
            "(?:今|午[前後])は?[、　]?(?:(?:じゅう)?(?:いち|に)|さん|よ|ご|ろく|しち|はち|く|"
            "じゅう|なん)じ"
            "(?:です|だ|に|から|まで|はん|ごろ|$)"),
        partly(
            "[一二三四五六七八九十百千](?:じ|[ふぷ]ん|[かが]い|さい|ねん|に[んち]|[ほぼぽ]ん|"
            "[ひびぴ]き|まい|さつ|がつ)(?![ぁ-ゖ]{0,1}[っょゃゅ])|よう日|日本ご");
    if (text.contains(blank) || text.contains(hour) || text.contains(partly)) return true;
    const std::vector<Morpheme> words = morphemesOf(text);
    for (size_t i = 0; i < words.size(); ++i) {
        const bool isNoun =
            words[i].part == "名詞" && usual.nouns.value(words[i].start) == words[i].written;
        const bool isPart =  // of a word, as in えび天 and 見たまえ, or a reading: 空そら
            (i && (words[i - 1].part == "助動詞" || hasKanji(words[i - 1].written.right(1)))) ||
            (i + 1 < words.size() && hasKanji(words[i + 1].written.left(1)));
        if (isNoun && !isPart) return true;
    }
    return false;
}

/// What the original has for a part of its usual text.
static QString originalOf(
    const QString &text, const UsualText &usual, qsizetype start, qsizetype size) {
    const qsizetype begin = usual.begins[start];
    return text.sliced(begin, usual.ends[start + size - 1] - begin);
}

/// The words of a text that has kanji, too, of which its usual text may tell those in kana. A verb
/// is only a guess where that has another one, or one that begins before: お風呂はいる has no いる.
static std::vector<FoundWord> wordsBesideKanji(const QString &text, const UsualText &usual) {
    QMap<qsizetype, Morpheme> heard, guessed;
    for (const Morpheme &word : morphemesOf(usual.text)) {
        const QString written = originalOf(text, usual, word.start, word.written.size());
        if (!hasKanji(word.written) || !isKana(written)) continue;
        const bool isGuess = usual.guesses.contains(word.start);
        (isGuess ? guessed : heard)[usual.begins[word.start]] = readAs(word, kataToHira(written));
    }
    QSet<qsizetype> inside;  // kana that one kanji stands for
    for (qsizetype i = 0; i < usual.text.size(); ++i)
        for (qsizetype place = usual.begins[i] + 1; place < usual.ends[i]; ++place) inside += place;
    const std::vector<Morpheme> morphemes = morphemesOfSentence(text, false);
    std::vector<FoundWord> words = wordsOfSentence(text, morphemes, heard);
    for (const Morpheme &word : morphemes) {
        const auto found = std::ranges::find(words, word.start, &FoundWord::start);
        if (word.part != "動詞" || found == words.end()) continue;
        const bool isOther = found->term.term == word.lemma && guessed.contains(word.start) &&
            guessed[word.start].lemma != word.lemma;
        if (isOther || inside.contains(word.start)) found->reading.clear();
    }
    return words;
}

/// The morphemes of a text in kana, read as it is written.
static std::vector<Morpheme> morphemesInKana(const QString &text, const UsualText &usual) {
    std::vector<Morpheme> morphemes = morphemesOfSentence(usual.text, true);
    for (Morpheme &word : morphemes) {
        if (!hasKanji(word.written)) continue;
        const QString said =
            kataToHira(originalOf(text, usual, word.start, word.written.size()).remove(u'　'));
        if (hasKanji(said)) continue;
        word = readAs(word, said);
        word.isInKana = word.reading == said;
    }
    return morphemes;
}

/// The words of a text in kana, which its usual text tells.
static std::vector<FoundWord> wordsInKana(const QString &text, const UsualText &usual) {
    // MeCab only knows what else is written so: じゅうぶん, いちにち and いつ
    static const QRegularExpression time("^(?:じゅ?っぷん|ついたち|なんじ)$"),
        number("^[一二三四五六七八九十百千何]*");
    std::vector<FoundWord> words = wordsOfSentence(usual.text, morphemesInKana(text, usual));
    for (FoundWord &word : words) {
        const qsizetype size = word.end - word.start;
        const QString said = kataToHira(originalOf(text, usual, word.start, size)),
                      meant = usual.text.sliced(word.start, size);
        if (meant == word.term.term && isReadingOf(meant, said)) word.term.reading = said;
        const qsizetype counter =
            word.start + number.match(meant).capturedLength();  // 三回 or 三階
        if (usual.guesses.contains(word.start) || usual.guesses.contains(counter))
            word.reading.clear();
        word.start = usual.begins[word.start];
        word.end = usual.ends[word.end - 1];
        if (said.contains(time)) word.term.reading = word.reading = said;
        else word.term.term = word.term.usual;
    }
    return words;
}

/// A text with signs for the readings behind its words, so that all else keeps its place:
/// 出口（でぐち）.
static QString withoutReadings(QString text) {
    static const QRegularExpression reading("(?<=[\\p{sc:Han}ぁ-ゖ])（[ぁ-ゖァ-ヺー]+）");
    for (const auto &match : reading.globalMatch(QString(text)))
        text.replace(
            match.capturedStart(), match.capturedLength(), QString(match.capturedLength(), u'、'));
    return text;
}

static std::vector<Json> wordsOfRow(const QString &written, size_t line, qsizetype begin) {
    const auto [text, places] = withoutShouts(withoutReadings(inFullWidth(written)));
    const UsualText usual = inKanji(text);
    const bool isInKana = isForLearners(text, usual) && !isEnding(text);
    const bool isAlone = isInKana && std::ranges::count_if(text, isJapanese) == 1;
    if (isAlone && morphemesOf(text).front().part == "助詞") return {};  // ね is no 寝
    const std::vector<FoundWord> found =
        isInKana ? wordsInKana(text, usual) : wordsBesideKanji(text, usual);
    std::vector<Json> words;
    for (const FoundWord &word : found)
        words.push_back({{"base", word.term.term.toStdString()}, {"pos", word.part.toStdString()},
            {"line", line}, {"start", begin + places[word.start]},
            {"end", begin + places[word.end - 1] + 1}, {"covered", word.reading.toStdString()},
            {"reading", word.term.reading.toStdString()}, {"isTerm", !word.isName}});
    return words;
}

/// The cells of a row, where it has any, each with its place: tabs, numbers and signs between words
/// separate them, as in "1. 森" and 内 - 外, so that 森 is no name and 外 no suffix. In kana,
/// さむい tells which あつい is meant behind the sign.
static std::vector<std::pair<qsizetype, QString>> cellsIn(const QString &row) {
    static const QString cell = "\t|^[ 　]*[(（]?[0-9０-９]{1,3}[.)．）][ 　]*",
                         sign = "|[ 　][-－–—~=＝|｜/／:：][ 　]|[ 　]*[⇔↔⇒→←][ 　]*";
    static const QRegularExpression inKana(cell), inKanji(cell + sign);
    static const QRegularExpression number("(?:^|[ 　]+)[0-9０-９]{1,2}[ 　]+"),
        numbered("^[ 　]*[1１][ 　]+[^0-9０-９]+[ 　][2２][ 　]");  // 1 かさ 2 かぎ
    const QRegularExpression &separator = row.contains(numbered) ? number
        : hasKanji(row)                                          ? inKanji
                                                                 : inKana;
    std::vector<std::pair<qsizetype, QString>> cells;
    qsizetype start = 0;
    for (const auto &match : separator.globalMatch(row)) {
        cells.emplace_back(start, row.sliced(start, match.capturedStart() - start));
        start = match.capturedEnd();
    }
    cells.emplace_back(start, row.sliced(start));
    return cells;
}

/// A line may have several rows, such as a list of words.
std::vector<Json> wordsIn(const std::vector<std::string> &lines) {
    std::vector<Json> words;
    QStringList text;
    for (const std::string &line : lines) text += QString::fromStdString(line);
    const QSet<QString> names = namesIn(text.join('\n'));
    const auto add = [&](const QString &row, size_t line, qsizetype begin) {
        for (const auto &[start, cell] : cellsIn(row)) {
            // what somebody says begins like any other sentence
            const qsizetype quoted = cell.startsWith(u'「') || cell.startsWith(u'『'),
                            closed = quoted && (cell.endsWith(u'」') || cell.endsWith(u'』'));
            const QString said = cell.sliced(quoted).chopped(closed);
            for (auto &word : wordsOfRow(said, line, begin + start + quoted)) {
                if (isInName(names, row, word["start"].get<qsizetype>() - begin,
                        word["end"].get<qsizetype>() - begin))
                    word["isTerm"] = false;
                words.push_back(std::move(word));
            }
        }
    };
    for (size_t line = 0; line < lines.size(); ++line) {
        qsizetype begin = 0;
        for (const QString &row : QString::fromStdString(lines[line]).split('\n')) {
            add(row, line, begin);
            begin += row.size() + 1;
        }
    }
    return words;
}

}  // namespace dev
