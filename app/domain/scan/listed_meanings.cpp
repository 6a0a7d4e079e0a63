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
    Meaning meaning{.words = text.toLower().replace('-', ' ').trimmed()};  // "-years-old"
    const qsizetype open = meaning.words.indexOf('('), close = meaning.words.lastIndexOf(')');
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
    static const QRegularExpression pattern("\\p{L}[^,;:/=|·、()]*(\\([^)]*\\))?"),
        japanese(QString("[") + readableRange + "]+");
    QList<Meaning> meanings;
    for (const auto &match : pattern.globalMatch(QString(text).replace(japanese, ";")))
        meanings += meaningOf(match.captured());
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

/// Whether the text speaks of what the remark is about: "(things)" or "(to touch)" of "(thing)".
bool hasRemark(const Meaning &text, const QString &remark) {
    static const QRegularExpression pattern("\\p{L}{4,}");
    static const QHash<QString, QString> synonyms{{"photo", "picture"}, {"thing", "touch"}};
    for (const auto &match : pattern.globalMatch(remark)) {
        const QString word = match.captured();
        for (const QString &same : {word, synonyms.value(word, word)})
            if (text.words.contains(same) || text.remark.contains(same)) return true;
    }
    return false;
}

/// Whether one includes the other, 要る, "to be needed", what one needs, and 洗濯, "washing", what
/// one washes.
bool isLike(const QString &meaning, const QString &wanted) {
    return hasWords(wanted, meaning) || hasWords(meaning, wanted) ||
        hasWords(meaning, wanted + "ed") || hasWords(meaning, wanted + "ing");
}

/// How far an entry is from meaning this in the first place. None if it doesn't mean it. The order
/// of further synonyms doesn't count: かえる, "to go back", is 帰る rather than the rarer 返る. In
/// Korean, it has few, and their number tells: 울다 alone is 泣く rather than 鳴く, 울다 or 짖다.
std::optional<int> distance(const DictionaryResult &entry, const Meaning &wanted, qsizetype count) {
    std::optional<int> least;
    const auto compare = [&](const QStringList &definitions, int sense, bool isOther) {
        for (int place = 0; place < definitions.size(); ++place) {
            const Meaning meaning = meaningOf(definitions[place]);
            const bool isSame = meaning.words == wanted.words;
            if (meaning.words.isEmpty() ||
                (!isSame && !isLike(meaning.words, wanted.words) &&
                    !hasWords(meaning.remark, wanted.words)))  // 降る, "to fall (e.g. rain)"
                continue;
            const int remark = meaning.remark.isEmpty() ? 0
                : hasRemark(wanted, meaning.remark)     ? -5
                                                        : 5;
            const int found = 10 * sense + (place > 0) + isOther + remark + (isSame ? 0 : 30);
            least = std::min(least.value_or(found), found);
        }
    };
    for (int sense = 0; sense < entry.senses.size(); ++sense) {
        const QStringList korean = entry.senses[sense].koreanDefinitions.value_or(QStringList());
        compare(entry.senses[sense].englishDefinitions, sense, false);
        compare(korean, sense, korean.size() != count);
    }
    if (least && !isUsual(entry)) *least += 40;
    return least;
}

/// The entry that means what the text says. Many have no Korean meaning, but the dictionary finds
/// them by it: 過程 by 과정.
std::optional<DictionaryResult> entryMeaning(
    const QString &text, const QList<DictionaryResult> &entries, const EntriesByItem &known) {
    constexpr int ofFoundWord = 25;
    std::optional<DictionaryResult> nearest;
    std::optional<int> least;
    const auto meanings = meaningsIn(text);
    for (const Meaning &meaning : meanings) {
        const auto meant = known.value(meaning.words);
        for (const DictionaryResult &entry : entries) {
            auto found = distance(entry, meaning, meanings.size());
            if (!found && std::ranges::find(meant, entry.id, &DictionaryResult::id) != meant.end())
                found = ofFoundWord;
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

/// Whether the list writes it as the end of other words, as in ～さい.
bool isSuffixIn(const QString &line, const TermSpan &item) {
    return item.start > 0 && QString("～〜~").contains(line[item.start - 1]);
}

bool canBeSuffix(const DictionaryResult &entry) {
    return std::ranges::any_of(entry.senses, [](const DictionarySense &sense) {
        return sense.partsOfSpeech.contains("suffix") || sense.partsOfSpeech.contains("counter");
    });
}

/// The entries that sound like a word in kana or, for one of `verbsOfPoliteForm`, are such a verb.
QList<DictionaryResult> soundingLike(const SegmentedTerm &word, const EntriesByItem &entries) {
    auto sounding = entries.value(word.base);
    sounding.removeIf([&](const DictionaryResult &entry) {
        return searchKey(entry.japanese[0].reading) != searchKey(word.base) ||
            (!word.pos.isEmpty() && !isSaidAs(entry, word.pos));
    });
    return sounding;
}

/// The entry that means what stands beside the item.
std::optional<DictionaryResult> meantBeside(const TermSpan &item, const QString &line,
    const QList<DictionaryResult> &candidates, const EntriesByItem &entries) {
    for (const QString &beside : textsBeside(item, line))
        if (const auto meant = entryMeaning(beside, candidates, entries)) return meant;
    return std::nullopt;
}

/// Writes an item in kana as the word that is meant, unless its kana are enough to find that.
void writeAs(const DictionaryResult &meant, ListedItem &item, const EntriesByItem &entries) {
    const QString &reading = meant.japanese[0].reading;
    const bool isSame = searchKey(reading) == searchKey(item.term);  // and no polite form
    const QString kana = isSame ? item.term : reading;
    const SegmentedTerm word{.base = kana, .reading = kana};
    const auto likeliest = entriesInText(word, soundingLike(word, entries));
    item.reading = item.term = kana;
    if (kana.size() > 1 && meant.id == likeliest.value(0).id) return;
    item.term = ownTerm(meant);
    // without kanji, it would be taken for the usual word: ～さん for 三
    if (item.term == kana && kana.size() > 1) item.term.clear();
}

/// Takes the word that is meant from those that sound like the item. Returns whether there is one.
bool translate(ListedItem &item, const EntriesByItem &entries, const QString &line) {
    const QString kana = item.term;
    const bool isSuffix = isSuffixIn(line, item);
    QList<DictionaryResult> usual, sounding;
    for (const SegmentedTerm &word :
        QList<SegmentedTerm>{{.base = kana, .reading = kana}} + verbsOfPoliteForm(kana)) {
        const auto found = soundingLike(word, entries);
        usual += entriesInText(word, found);
        sounding += found;
    }
    auto candidates = isSuffix ? sounding : usual + sounding;
    if (isSuffix) candidates.removeIf(std::not_fn(canBeSuffix));
    auto meant = meantBeside(item, line, candidates, entries);
    if (!meant && isSuffix) {
        candidates.removeIf(std::not_fn(isUsual));
        if (candidates.size() == 1) meant = candidates[0];
        else item.term.clear();
    }
    if (!meant && usual.size() == 1 && isPoliteVerb(kana, entries)) meant = usual[0];
    const bool isInKana = !usual.isEmpty() && !usual[0].japanese[0].word;  // きれい
    if (isInKana) item.reading = kana;
    if (meant) writeAs(*meant, item, entries);
    return meant.has_value();
}

/// Finds the verb of a polite form in kanji, if its reading or meaning tells it: 降ります is from
/// 降る or 降りる.
void findVerb(
    ListedItem &item, const QString &reading, const EntriesByItem &entries, const QString &line) {
    const auto verbs = verbsOfPoliteForm(item.term), heard = verbsOfPoliteForm(reading);
    QList<DictionaryResult> candidates;
    for (qsizetype i = 0; i < verbs.size(); ++i)
        for (const auto &entry : entriesInText(verbs[i], entries.value(verbs[i].base)))
            if (isSaidAs(entry, verbs[i].pos) &&
                (heard.size() != verbs.size() || entry.japanese[0].reading == heard[i].base))
                candidates += entry;
    const auto meant =
        candidates.size() == 1 ? candidates[0] : meantBeside(item, line, candidates, entries);
    if (!meant) return;
    item.term = entryTerm(*meant);
    item.reading = meant->japanese[0].reading;
}

/// Whether no other word is in its row, so that the server could only guess this one. Some have a
/// single kana, as in きらい[な].
bool isAlone(const TermSpan &item, const ItemRows &rows) {
    const auto isKana = [](const TermSpan &other) { return other.term.size() == 1; };
    return std::ranges::any_of(rows, [&](const auto &row) {
        return !row.isEmpty() && row[0].line == item.line && row[0].start == item.start &&
            std::ranges::all_of(row.sliced(1), isKana);
    });
}

/// The number that a single kana stands for behind its digit, as in "2 に".
QString numberOf(const QString &line, const TermSpan &item) {
    static const QHash<QString, QString> numbers{
        {"2に", "二"}, {"4し", "四"}, {"5ご", "五"}, {"9く", "九"}};
    static const QRegularExpression digit("(?<![0-9])([0-9])[ 　.:)]+$");
    const qsizetype near = std::min(item.start, 4);
    const auto before = digit.match(nfkc(line.sliced(item.start - near, near)));
    return numbers.value(before.captured(1) + item.term);
}

}  // namespace

QStringList koreanMeanings(const ItemRows &rows, const QStringList &lines) {
    constexpr qsizetype longest = 12;
    static const QRegularExpression hangul("\\p{Hangul}");
    QStringList found;
    if (lines.filter(hangul).isEmpty()) return found;
    for (const TermSpan &item : rows | std::views::join) {
        if (hasKanji(item.term)) continue;
        for (const QString &beside : textsBeside(item, lines[item.line]))
            for (const Meaning &meaning : meaningsIn(beside))
                if (meaning.words.size() <= longest && meaning.words.contains(hangul))
                    found += meaning.words;
    }
    return found;
}

ListedWords asTranslated(ListedWords listed, const ItemRows &rows, const EntriesByItem &entries,
    const QStringList &lines) {
    for (ListedItem &item : listed.items) {
        if (!item.isListed || item.term.isEmpty()) continue;
        if (hasKanji(item.term)) findVerb(item, listed.readingOf(item), entries, lines[item.line]);
        else if (!translate(item, entries, lines[item.line]) && isAlone(item, rows))
            item.reading = item.term;
    }
    // without a meaning, the server is as good at choosing from several verbs
    listed.items.removeIf([&](const ListedItem &item) { return isPoliteVerb(item.term, entries); });
    for (const TermSpan &item : rows | std::views::join) {
        const QString number = numberOf(lines[item.line], item);
        const auto isKnown = [&](const ListedItem &known) {
            return known.line == item.line && known.start == item.start && known.term != item.term;
        };
        if (number.isEmpty() || std::ranges::any_of(listed.items, isKnown)) continue;
        listed.items += {item, true};
        listed.items.last().term = number;
        listed.items.last().reading = item.term;
    }
    // a meaning also shows that a rare word is one, such as ぎんこういん
    for (const auto &row : rows) {
        if (row.size() != 1 || row[0].term.size() == 1 || hasKanji(row[0].term)) continue;
        ListedItem item{row[0], true};
        if (std::ranges::none_of(listed.items,
                [&](const ListedItem &known) {
                    return known.line == item.line && known.start == item.start;
                }) &&
            translate(item, entries, lines[item.line]))
            listed.items += item;
    }
    // a single kana without its meaning is hardly a word
    listed.items.removeIf(
        [](const ListedItem &item) { return item.term.size() == 1 && !hasKanji(item.term); });
    return listed;
}
