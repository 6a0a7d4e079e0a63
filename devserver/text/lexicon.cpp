#include "devserver/text/lexicon.h"
#include "app/core/japanese.h"
#include "devserver/core/edict.h"
#include <QFile>
#include <QRegularExpression>

namespace dev {

struct Entry {
    QString term, reading, usual;  // the last as it is usually written
};

/// The rows of the file, which are sorted by their keys. Reading them all would take 0.3 s.
static std::string_view rowsOfLexicon() {
    static QFile file(QString::fromStdString(dictionaryFile("lexicon.tsv")));
    static const uchar *const rows =
        file.open(QFile::ReadOnly) ? file.map(0, file.size()) : nullptr;
    if (!rows) throw std::runtime_error("No lexicon");
    return {reinterpret_cast<const char *>(rows), size_t(file.size())};
}

/// The words by the keys that lexicon.py gives them, the most usual first.
static std::vector<Entry> entriesOf(const QString &key) {
    const std::string_view rows = rowsOfLexicon();
    const std::string begin = key.toStdString() + '\t';
    const auto isBefore = [&](size_t place) {
        const size_t row = place ? rows.rfind('\n', place - 1) + 1 : 0;
        return rows.substr(row, begin.size()) < begin;
    };
    size_t place =
        *std::ranges::partition_point(std::views::iota(size_t(0), rows.size()), isBefore);
    std::vector<Entry> entries;
    while (rows.substr(place).starts_with(begin)) {
        const size_t end = rows.find('\n', place);
        const QStringList row =
            QString::fromUtf8(rows.data() + place, qsizetype(end - place)).split('\t');
        entries.push_back({row[1], row[2], row[3]});
        place = end + 1;
    }
    return entries;
}

/// Some morphemes: as they are written, or with the last of them in its base form.
struct Run {
    QString written, reading;
    size_t size;
    bool inflects = false, isInKana = false;
};

/// Whether somebody who writes a word so in kana may mean an entry: いちに is no 一に [いつに], but
/// しつもんする is 質問をする, なんも 何も, and うごかせる from 動かす.
static bool isReadSo(const Entry &entry, const Run &kana) {
    static const QRegularExpression particles("[をが]");
    const auto plain = [](const QString &reading) {
        return kataToHira(reading).remove(particles).replace("なん", "なに");
    };
    return kana.inflects ? plain(kana.reading).startsWith(plain(entry.reading).chopped(1))
                         : plain(kana.reading) == plain(entry.reading);
}

/// The entry that is written and read so, or else the most usual one.
static std::optional<Term> termFor(const QString &key, const Run &run) {
    const bool isHiragana = isKana(run.written) && !isKatakana(run.written[0]);
    const auto likeness = [&](const Entry &entry) {
        const bool isUsual = !run.inflects && entry.usual == run.written;  // なし is no 梨
        const bool isWritten = entry.term == run.written && !isHiragana;   // いえ is rather 家
        return 2 * (isWritten || isUsual) + (entry.reading == run.reading);
    };
    std::vector<Entry> entries = entriesOf(key);
    // 目合う is no まぐわう
    if (run.size == 2 && key.startsWith('~') && hasKanji(run.written))
        std::erase_if(entries,
            [&](const Entry &entry) { return !entry.reading.startsWith(run.reading.left(1)); });
    if (run.size > 1 && run.isInKana)
        std::erase_if(entries,
            [&](const Entry &entry) { return !entry.term.isEmpty() && !isReadSo(entry, run); });
    if (entries.empty()) return {};
    if (entries.front().term.isEmpty()) return Term{.size = run.size};  // only grammar
    const Entry &entry = *std::ranges::max_element(entries, {}, likeness);
    return Term{
        hasKanji(run.written) ? entry.term : entry.usual, entry.reading, run.size, entry.usual};
}

QString usualReading(const QString &term, const QString &reading) {
    const auto usual = entriesOf('=' + term);
    const bool isUsual = usual.empty() || std::ranges::count(usual, reading, &Entry::reading);
    return isUsual ? reading : usual.front().reading;
}

bool isReadingOf(const QString &term, const QString &reading) {
    return std::ranges::count(entriesOf(term), reading, &Entry::reading);
}

/// Whether what looks like a form of a verb is rather a word of its own here: 歩き in 歩きで帰る,
/// お願い and ください.
static bool isOwnWord(const Morpheme &word, const Morpheme *before, const Morpheme *next) {
    static const QStringList behindNouns{"が", "を", "の", "で", "は", "だ", "です", "って"},
        polite{"下さる", "為さる"};
    const bool isAsked = word.part == "助動詞" && word.inflection.startsWith("下一段") && next &&
        (next->part == "助動詞" || next->kind == "接続助詞");  // 知らせ in 知らせて
    if ((word.part != "動詞" && word.part != "形容詞" && !isAsked) || polite.contains(word.lemma))
        return true;
    if (before && word.written == word.base) return true;  // そういう
    if (!word.form.startsWith("連用形")) return false;
    if (before && before->written == "に" && next && next->part == "補助記号")
        return true;                                             // につき、
    static const QStringList nouns{"名詞", "代名詞", "感動詞"};  // 迎えありがとう
    const bool isNoTe = next && next->written == "で" && word.form == "連用形-一般";  // はさみで
    return (before && before->part == "接頭辞") || (next && nouns.contains(next->part)) ||
        (next && next->part == "動詞" && next->kind == "一般") || isNoTe ||  // 答え写して
        (next && next->lemma == "為る" && next->part == "動詞") ||           // 割り込みする
        (next && behindNouns.contains(next->base) && next->kind != "接続助詞") ||
        (before && next && next->written == "に");  // 通行止めになる
}

Term termAt(std::span<const Morpheme> morphemes) {
    static const size_t longest = 8;
    static const QStringList marks{"補助記号", "空白"};
    Term found;
    QString written, reading;
    bool isInKana = morphemes[0].isInKana;
    for (size_t size = 1; size <= std::min(morphemes.size(), longest); ++size) {
        const Morpheme &last = morphemes[size - 1];
        // 気を　つけて, but 森　林
        const bool isBesideParticle = size > 1 &&
            (morphemes[size - 2].part == "助詞" ||
                (size < morphemes.size() && morphemes[size].part == "助詞"));
        if (last.part == "空白" && isBesideParticle) continue;
        if (size > 1 && last.written == "お") continue;  // ご迷惑をおかけします
        if (marks.contains(last.part)) break;
        isInKana = isInKana && (last.isInKana || !hasKanji(last.written));
        const Run base{
            written + last.base, reading + last.baseReading, size, last.part == "動詞", isInKana};
        written += last.written;
        reading += last.reading;
        std::optional<Term> term;
        if (isOwnWord(last, size > 1 ? &morphemes[size - 2] : nullptr,
                size < morphemes.size() ? &morphemes[size] : nullptr)) {
            const Run run{written, reading, size, false, isInKana};
            const bool isNoun = size == 1 && last.part == "動詞";
            if (isNoun) term = termFor(written + '/' + reading, run);
            if (!term && (size > 1 || last.part == "動詞")) term = termFor(written, run);
        }
        if (!term && size == 1) {
            term = termFor(last.lemma + '/' + last.lemmaReading, base);
            if (!term && last.detail == "人名") term = termFor(written + '/' + reading, base);
            const bool isOther =
                term && term->term != base.written && hasKanji(written) && !isAbleTo(last);
            if (isOther) {  // 各自 is no てんでん
                auto own = termFor('~' + base.written, base);
                if (!own) own = termFor(written, {written, reading, 1});
                if (own) term = own;
            }
        }
        if (!term) term = termFor('~' + base.written, base);
        if (term) found = *term;
    }
    if (hasKanji(morphemes[0].written) && !morphemes[0].isInKana && morphemes[0].part != "接尾辞" &&
        morphemes[0].part != "形容詞")
        found.reading = usualReading(found.term, found.reading);
    return found;
}

Term saidOf(const QString &thing, const QString &reading) {
    const auto entries = entriesOf(thing + '>' + reading);
    if (entries.empty()) return {};
    return {entries.front().term, entries.front().reading, 1, entries.front().term};
}

QString meantBetween(const QString &before, const Morpheme &word, const QString &next) {
    const auto fits = [](const QString &words, const QString &one) {
        return words == "-" || words.split('/').contains(one);
    };
    for (const Entry &entry : entriesOf(word.written + '!' + word.part))
        if (fits(entry.term, before) && fits(entry.reading, next)) return entry.usual;
    return {};
}

}  // namespace dev
