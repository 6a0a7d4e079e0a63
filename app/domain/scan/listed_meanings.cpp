#include "listed_meanings.h"
#include "core/japanese.h"
#include "entries_in_text.h"
#include "entry_texts.h"
#include <QRegularExpression>

namespace {

/// A meaning, and the remark in brackets with it: "to take (a photo)".
struct Meaning {
    QString words, remark;
};

Meaning meaningOf(const QString &text) {
    Meaning meaning{.words = text.toLower()};
    const qsizetype open = text.indexOf('('), close = text.lastIndexOf(')');
    if (open >= 0 && close > open) {
        meaning.remark = meaning.words.sliced(open + 1, close - open - 1);
        meaning.words.remove(open, close - open + 1);
    }
    for (const char *article : {"to ", "a ", "an ", "the "})
        if (meaning.words.startsWith(QLatin1String(article)))
            meaning.words.remove(0, qsizetype(qstrlen(article)));
    while (!meaning.words.isEmpty() && !meaning.words.back().isLetterOrNumber())
        meaning.words.chop(1);
    return meaning;
}

/// The meanings in what stands beside a word, such as " - fire, flame".
QList<Meaning> meaningsIn(const QString &text) {
    static const QRegularExpression pattern("\\p{L}[^,;:/=|·、()]*(\\([^)]*\\))?");
    QList<Meaning> meanings;
    for (const auto &match : pattern.globalMatch(text)) meanings += meaningOf(match.captured());
    return meanings;
}

/// Whether the text has these words, and not only as a part of others.
bool hasWords(const QString &text, const QString &words) {
    const auto isLetterAt = [&](qsizetype at) {
        return at >= 0 && at < text.size() && text[at].isLetter();
    };
    for (qsizetype at = -1; (at = text.indexOf(words, at + 1)) >= 0;)
        if (!isLetterAt(at - 1) && !isLetterAt(at + words.size())) return true;
    return false;
}

/// Whether the text speaks of what the remark is about: "(things)" of "(thing)".
bool hasRemark(const Meaning &text, const QString &remark) {
    static const QRegularExpression pattern("\\p{L}{4,}");
    for (const auto &match : pattern.globalMatch(remark)) {
        const QString word = match.captured();
        for (const QString &same : {word, word == "photo" ? "picture" : word})
            if (text.words.contains(same) || text.remark.contains(same)) return true;
    }
    return false;
}

/// Whether one includes the other, and 要る, "to be needed", what one needs.
bool isLike(const QString &meaning, const QString &wanted) {
    return hasWords(wanted, meaning) || hasWords(meaning, wanted) ||
        hasWords(meaning, wanted + "ed");
}

/// How far an entry is from meaning this in the first place. None if it doesn't mean it. The order
/// of further synonyms doesn't count: かえる, "to go back", is 帰る rather than the rarer 返る.
std::optional<int> distance(const DictionaryResult &entry, const Meaning &wanted) {
    std::optional<int> least;
    const auto compare = [&](const QStringList &definitions, int sense) {
        for (int place = 0; place < definitions.size(); ++place) {
            const Meaning meaning = meaningOf(definitions[place]);
            const bool isSame = meaning.words == wanted.words;
            if (meaning.words.isEmpty() || (!isSame && !isLike(meaning.words, wanted.words)))
                continue;
            const int remark = meaning.remark.isEmpty() ? 0
                : hasRemark(wanted, meaning.remark)     ? -5
                                                        : 5;
            const int found = 10 * sense + (place > 0) + remark + (isSame ? 0 : 30);
            least = std::min(least.value_or(found), found);
        }
    };
    for (int sense = 0; sense < entry.senses.size(); ++sense) {
        compare(entry.senses[sense].englishDefinitions, sense);
        compare(entry.senses[sense].koreanDefinitions.value_or(QStringList()), sense);
    }
    if (least && !isUsual(entry)) *least += 40;
    return least;
}

/// The entry that means what the text says.
std::optional<DictionaryResult> entryMeaning(
    const QString &text, const QList<DictionaryResult> &entries) {
    std::optional<DictionaryResult> nearest;
    std::optional<int> least;
    for (const Meaning &meaning : meaningsIn(text)) {
        for (const DictionaryResult &entry : entries) {
            const auto found = distance(entry, meaning);
            if (!found || (least && *found >= *least)) continue;
            least = found;
            nearest = entry;
        }
    }
    return nearest;
}

/// A spelling that only this entry has, if there is one: 点く for つく.
QString ownTerm(const DictionaryResult &entry) {
    for (const JapaneseForm &form : entry.japanese)
        if (form.word) return *form.word;
    return entryTerm(entry);
}

/// What stands beside an item in its row or, if that has nothing else, in the next one.
QStringList textsBeside(const TermSpan &item, const QString &line) {
    const QString below = line.sliced(item.end), after = below.section('\n', 0, 0),
                  before = line.first(item.start).section('\n', -1);
    const auto isLetter = [](QChar c) { return c.isLetter(); };
    if (std::ranges::any_of(after + before, isLetter)) return {after, before};
    return {below.section('\n', 1, 1)};
}

}  // namespace

ListedWords asTranslated(
    ListedWords listed, const EntriesByItem &entries, const QStringList &lines) {
    for (ListedItem &item : listed.items) {
        if (!item.isListed || item.term.isEmpty() || hasKanji(item.term)) continue;
        const QString kana = item.term;
        auto sounding = entries.value(kana);
        sounding.removeIf([&](const DictionaryResult &entry) {
            return searchKey(entry.japanese[0].reading) != searchKey(kana);
        });
        const auto usual = entriesInText({.base = kana, .reading = kana}, sounding);
        for (const QString &beside : textsBeside(item, lines[item.line])) {
            const auto meant = entryMeaning(beside, usual + sounding);
            if (!meant) continue;
            if (kana.size() == 1 || meant->id != usual.value(0).id) {
                item.reading = kana;
                item.term = ownTerm(*meant);
            }
            break;
        }
    }
    // a single kana without its meaning is hardly a word
    listed.items.removeIf(
        [](const ListedItem &item) { return item.term.size() == 1 && !hasKanji(item.term); });
    return listed;
}
