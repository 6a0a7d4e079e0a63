#include "listed_meanings.h"
#include "core/japanese.h"
#include "domain/text/hangul_reading.h"
#include "annotations.h"
#include "entry_by_meaning.h"
#include "matching_entries.h"
#include "listed_numbers.h"
#include "meaning_beside.h"
#include "entry_texts.h"
#include "terms_in_text.h"
#include <QRegularExpression>

namespace {

/// Whether the list writes it as the end of other words, as in ～さい.
bool isSuffixIn(const QString &line, const TermSpan &item) {
    return item.start > 0 && QString("～〜~").contains(line[item.start - 1]);
}

bool canBeSuffix(const DictionaryResult &entry) {
    return std::ranges::any_of(entry.senses, [](const DictionarySense &sense) {
        return sense.partsOfSpeech.contains("suffix") || sense.partsOfSpeech.contains("counter");
    });
}

/// The entry that means what stands beside a misspelt item: 学校 for がっこ 학교.
std::optional<DictionaryResult> misspeltBeside(
    const TermSpan &item, const QString &line, const EntriesByItem &entries) {
    for (const QString &meaning : meaningsBeside(item, line))
        for (const DictionaryResult &entry : entries.value(meaning))
            if (isUsual(entry) && soundAlikeInKorean(entry.japanese[0].reading, item.term))
                return entry;
    return std::nullopt;
}

/// Whether a polite form is an expression of its own, which rarely means what its verb does:
/// いただきます, "let's eat".
bool isPoliteExpression(const QString &kana, const EntriesByItem &entries) {
    return (kana.endsWith("ます") || kana.endsWith("ません")) &&
        std::ranges::any_of(entries.value(kana), [&](const DictionaryResult &entry) {
            return isUsual(entry) && soundsLike(entry, kana) &&
                entry.senses.value(0).partsOfSpeech.contains("expression");
        });
}

/// Writes an item in kana as the word that is meant, unless its kana are enough to find that.
void writeAs(const DictionaryResult &meant, ListedItem &item, const EntriesByItem &entries) {
    const bool isSame = soundsLike(meant, item.term);  // and no polite form
    const QString kana = isSame ? item.term : meant.japanese[0].reading;
    const SegmentedTerm word{.base = kana, .reading = kana};
    const auto likeliest = matchingEntries(word, soundingLike(word, entries));
    item.reading = item.term = kana;
    const bool isInKana =
        likeliest.isEmpty() && !meant.japanese[0].word;  // ありがとう for ありがと
    if (kana.size() > 1 && (isInKana || meant.id == likeliest.value(0).id)) return;
    item.term = ownTerm(meant);
    // without kanji, it would be taken for the usual word: ～さん for 三
    if (item.term == kana && kana.size() > 1 && !likeliest.isEmpty()) item.term.clear();
}

/// Whether three days of the week follow each other in a row or column: 月・水・金.
bool hasWeek(const ItemRows &rows) {
    const auto daysBetween = [](const TermSpan &from, const TermSpan &to) {
        static const QString week = "月火水木金土日";
        if (from.term.size() + to.term.size() > 2) return week.size();
        const auto first = week.indexOf(from.term), second = week.indexOf(to.term);
        return first < 0 || second < 0 || first == second
            ? week.size()
            : (second - first + week.size()) % week.size();
    };
    const auto isWeek = [&](const QList<TermSpan> &items) {
        for (qsizetype i = 2; i < items.size(); ++i)
            if (daysBetween(items[i - 2], items[i - 1]) + daysBetween(items[i - 1], items[i]) < 7)
                return true;
        return false;
    };
    QList<TermSpan> column;
    for (const auto &row : rows) column += row.mid(0, 1);
    return isWeek(column) || std::ranges::any_of(rows, isWeek);
}

/// Whether another word that is written like the usual one hardly differs from it, so that nobody
/// thinks of it: 入る is はいる, not いる, and 上る not あがる, which is seldom written so. Those
/// that learners know have a Korean meaning: 辛い is also つらい.
bool isRarerReading(const DictionaryResult &other, const DictionaryResult &usual) {
    const DictionarySense &main = other.senses.value(0);
    const bool isKnown =
        main.koreanDefinitions.has_value() && other.tags.value_or(QStringList()).contains("common");
    return other.id != usual.id && !isKnown && haveSameMeaning(usual, main);
}

/// Tells the words of a list apart.
class MeaningReader {
public:
    MeaningReader(ListedWords &listed, const ItemRows &rows, const EntriesByItem &entries,
        const Furigana &furigana)
        : listed_(listed),
          rows_(rows),
          entries_(entries),
          furigana_(furigana),
          usualCounter_(counterOf(listed, entries)),
          isWeek_(hasWeek(rows) &&
              std::ranges::none_of(listed.items, [&](const auto &item) { return isNoDay(item); })) {
    }
    void tellApart(ListedItem &item) const;
    void addRareWords() const;
    /// Whether the list tells that an item isn't the dictionary's word: 彼の（かれの） isn't あの.
    bool isOther(const ListedItem &item) const;

private:
    const QString &lineOf(const TermSpan &item) const { return furigana_.lines[item.line]; }
    QString readingOf(const ListedItem &item) const;
    std::optional<DictionaryResult> meant(
        const ListedItem &item, const QList<DictionaryResult> &candidates) const {
        return meantBeside(item, lineOf(item), candidates, entries_);
    }
    bool isNoDay(const ListedItem &item) const;
    void findWholeWord(ListedItem &item, const QString &reading) const;
    void findReading(ListedItem &item, const QString &reading) const;
    bool findWord(ListedItem &item) const;
    std::optional<DictionaryResult> suffixMeant(
        const ListedItem &item, const QList<DictionaryResult> &sounding) const;
    std::optional<DictionaryResult> numberMeant(ListedItem &item,
        const QList<DictionaryResult> &usual, QList<DictionaryResult> candidates) const;
    bool isAlone(const TermSpan &item) const;
    bool isHeading(const TermSpan &item) const;

    ListedWords &listed_;
    const ItemRows &rows_;
    const EntriesByItem &entries_;
    const Furigana &furigana_;
    const QString usualCounter_;
    const bool isWeek_;
};

void MeaningReader::tellApart(ListedItem &item) const {
    const QString counter =
        isSuffixIn(lineOf(item), item) ? readingOfCounter(item.term) : QString();
    if (!counter.isEmpty()) {  // ～本 is no book
        item.reading = counter;
        if (!meant(item, entries_.value(item.term))) item.pos = "助数詞";
    } else if (hasKanji(item.term)) {
        const QString reading = readingOf(item);
        findWholeWord(item, reading);
        if (!item.reading) findReading(item, reading);
    } else if (!findWord(item)) {
        if (isHeading(item)) item.isListed = false;
        else if (isAlone(item)) item.reading = item.term;
    }
}

QString MeaningReader::readingOf(const ListedItem &item) const {
    const QString beside = listed_.readingOf(item);
    return beside.isEmpty() ? furigana_.of(item) : beside;
}

bool MeaningReader::isOther(const ListedItem &item) const {
    const QString reading = readingOf(item);
    const auto found = hasKanji(item.term) ? entries_.value(item.term) : QList<DictionaryResult>();
    return !reading.isEmpty() && !found.isEmpty() &&
        std::ranges::all_of(found, [&](const DictionaryResult &entry) {
            return isReadOtherwise(reading, entry.japanese[0].reading);
        });
}

/// Whether the list says that a letter is no day there: 月 つき, or 火 불.
bool MeaningReader::isNoDay(const ListedItem &item) const {
    const QString day = readingOfWeekday(item.term), reading = readingOf(item);
    if (day.isEmpty()) return false;
    if (!reading.isEmpty()) return !reading.startsWith(day);
    const auto words = matchingEntries({.base = item.term}, entries_.value(item.term));
    const auto entry = meant(item, words);  // 월 is no counter there
    return entry && !soundsLike(*entry, day);
}

/// Finds the word that kanji are a form of, if its reading or meaning tells it: 降ります is from
/// 降る or 降りる, and 月, Monday, is short for 月曜日.
void MeaningReader::findWholeWord(ListedItem &item, const QString &reading) const {
    const auto words = possibleWords(item.term), heard = possibleWords(reading);
    QList<DictionaryResult> candidates;
    for (qsizetype i = 0; i < words.size(); ++i) {
        SegmentedTerm word = words[i];
        word.isReadingGiven = heard.size() == words.size();
        if (word.isReadingGiven) word.reading = heard[i].base;
        for (const auto &entry : matchingEntries(word, entries_.value(word.base)))
            if ((word.pos.isEmpty() || hasPartOfSpeech(entry, word.pos)) &&
                (!word.isReadingGiven || entry.japanese[0].reading == word.reading))
                candidates += entry;
    }
    const bool isDay = isWeek_ && !readingOfWeekday(item.term).isEmpty(),
               isSure = candidates.size() == 1 && (isDay || isPoliteVerb(item.term, entries_));
    const auto entry = isSure ? candidates[0] : meant(item, candidates);
    if (!entry) return;
    item.term = entryTerm(*entry);
    item.reading = entry->japanese[0].reading;
}

/// Finds how kanji with several readings are read, if the list or their meaning tells it: 開く,
/// 열리다, is あく. The first entry has the usual reading: 私, 나, is わたし rather than あたし.
void MeaningReader::findReading(ListedItem &item, const QString &reading) const {
    const SegmentedTerm word{
        .base = item.term, .reading = reading, .isReadingGiven = !reading.isEmpty()};
    auto candidates = matchingEntries(word, entries_.value(item.term));
    if (candidates.isEmpty()) return;
    const DictionaryResult usual = candidates[0];
    if (word.isReadingGiven) {
        if (soundsLike(usual, reading)) item.reading = usual.japanese[0].reading;
        return;
    }
    DictionaryResult main = usual;
    main.senses.resize(1);
    auto entry = meant(item, {main});
    if (!entry) {
        candidates.removeIf([&](const auto &other) { return isRarerReading(other, usual); });
        entry = meant(item, candidates);
    }
    if (entry) item.reading = entry->japanese[0].reading;
}

/// Takes the word that is meant from those that sound like the item. Returns whether there is one.
bool MeaningReader::findWord(ListedItem &item) const {
    const QString kana = item.term;
    QList<DictionaryResult> usual, sounding;
    QList<SegmentedTerm> words{{.base = kana, .reading = kana}};
    if (!isPoliteExpression(kana, entries_)) words += possibleWords(kana);
    for (const SegmentedTerm &word : words) {
        const auto found = soundingLike(word, entries_);
        usual += matchingEntries(word, found);
        sounding += found;
    }
    const bool isSuffix = isSuffixIn(lineOf(item), item);
    auto entry = isSuffix ? suffixMeant(item, sounding) : meant(item, usual + sounding);
    if (!entry) entry = misspeltBeside(item, lineOf(item), entries_);
    if (!entry && isSuffix) item.term.clear();
    else if (!entry) entry = numberMeant(item, usual, usual + sounding);
    if (!entry && usual.size() == 1 && isPoliteVerb(kana, entries_)) entry = usual[0];
    const bool isInKana =
        !usual.isEmpty() && !usual[0].japanese[0].word && soundsLike(usual[0], kana);  // きれい
    if (isInKana) item.reading = kana;
    if (entry) writeAs(*entry, item, entries_);
    item.isMeant |= entry.has_value();
    return entry.has_value();
}

/// The suffix with the meaning beside it. Without one, the only usual suffix.
std::optional<DictionaryResult> MeaningReader::suffixMeant(
    const ListedItem &item, const QList<DictionaryResult> &sounding) const {
    auto suffixes = sounding;
    suffixes.removeIf(std::not_fn(canBeSuffix));
    if (const auto suffix = meant(item, suffixes)) return suffix;
    if (const auto word = meant(item, sounding)) return word;  // ～えん: yen
    suffixes.removeIf(std::not_fn(isUsual));
    return suffixes.size() == 1 ? std::optional(suffixes[0]) : std::nullopt;
}

/// The number that is meant where the list counts something, unless it is found anyway. ごにん
/// isn't 誤認 there.
std::optional<DictionaryResult> MeaningReader::numberMeant(ListedItem &item,
    const QList<DictionaryResult> &usual, QList<DictionaryResult> candidates) const {
    const QString &line = lineOf(item);
    const QString counter =
        meaningsBeside(item, line).isEmpty() ? usualCounter_ : counterBeside(item, line);
    if (counter.isEmpty()) return std::nullopt;
    candidates.removeIf([&](const auto &entry) { return !isCounted(entry, counter); });
    item.isMeant = !candidates.isEmpty();
    if (item.isMeant && candidates[0].id != usual.value(0).id) return candidates[0];
    const bool isOther = canBeCounted(item.term) && std::ranges::none_of(usual, isTaught);
    if (!item.isMeant && (isOther || isLargeNumber(item.term, counter))) item.term.clear();
    return std::nullopt;
}

/// Whether no other word is in its row, so that the server could only guess this one. Some have a
/// single kana, as in きらい[な], or their forms, かく → かいて.
bool MeaningReader::isAlone(const TermSpan &item) const {
    const auto isNoWord = [&](const TermSpan &other) {
        return other.term.size() == 1 ||
            std::ranges::any_of(listed_.items, [&](const ListedItem &known) {
                return known.term.isEmpty() && isSamePlace(known, other);
            });
    };
    return std::ranges::any_of(rows_, [&](const auto &row) {
        return !row.isEmpty() && isSamePlace(row[0], item) &&
            std::ranges::all_of(row.sliced(1), isNoWord);
    });
}

/// Whether it only announces the row below, as れい: does in a textbook. Where each row ends with a
/// colon, it is a list to be filled in.
bool MeaningReader::isHeading(const TermSpan &item) const {
    static const QRegularExpression end("^ *[:：]\\s*\\n.*[^:：\\s]\\s*(\\n|$)");
    const QString here = furigana_.lines.mid(item.line, 2).join('\n');
    return here.sliced(item.end).contains(end);
}

/// Adds rare words in kana, such as ぎんこういん, if a meaning shows that they are words.
void MeaningReader::addRareWords() const {
    for (const auto &row : rows_) {
        if (row.size() != 1 || row[0].term.size() == 1 || hasKanji(row[0].term)) continue;
        ListedItem item{row[0], true};
        const auto isHere = [&](const ListedItem &known) { return isSamePlace(known, item); };
        if (meaningsBeside(item, lineOf(item)).isEmpty() ||
            std::ranges::any_of(listed_.items, isHere))
            continue;
        findWord(item);
        if (item.isMeant) listed_.items += item;
    }
}

bool inflects(const DictionaryResult &entry) {
    return std::ranges::any_of(QStringList{"五段動詞", "一段動詞", "カ変動詞", "形容詞"},
        [&](const QString &pos) { return hasPartOfSpeech(entry, pos); });
}

/// Whether the text has a verb or an adjective there.
bool isInflected(const TermSpan &place, const QList<SegmentedTerm> &terms) {
    return std::ranges::any_of(terms, [&](const SegmentedTerm &term) {
        return term.base == place.term && (term.pos == "動詞" || term.pos == "形容詞");
    });
}

}  // namespace

QList<TermSpan> wordsInKana(const SegmentResponse &found, const QStringList &lines) {
    QHash<QString, QString> readings;
    for (const SegmentedTerm &term : found.terms) readings[term.base] = term.reading;
    QList<TermSpan> words;
    for (TermSpan place : found.spans) {
        place.reading = readings.value(place.term);
        const QString written = lines.value(place.line).mid(place.start, place.end - place.start);
        if (!place.reading->isEmpty() && std::ranges::all_of(written, isHiragana)) words += place;
    }
    return words;
}

SegmentResponse withWordsMeant(
    SegmentResponse found, const QStringList &lines, const EntriesByItem &entries) {
    QSet<QString> others;
    for (const TermSpan &place : wordsInKana(found, lines)) {
        TermSpan word = place;
        word.term = *place.reading;
        const QString &line = lines[word.line];
        if (std::ranges::any_of(meaningsBeside(word, line), isSentence)) continue;
        auto sounding = soundingLike({.base = word.term}, entries);
        const auto likeliest =
            matchingEntries({.base = place.term, .reading = word.term}, sounding);
        if (meantBeside(word, line, likeliest, entries)) continue;
        // ある isn't 或, "some", however many there are
        if (isInflected(place, found.terms)) sounding.removeIf(std::not_fn(inflects));
        const auto meant = meantBeside(word, line, sounding, entries);
        if (!meant) continue;
        word.term = ownTerm(*meant);
        std::ranges::replace_if(
            found.spans, [&](const TermSpan &other) { return isSamePlace(other, place); }, word);
        found.terms += {.base = word.term, .reading = *word.reading, .isReadingGiven = true};
        others += place.term;
    }
    removeReplaced(found, others);
    return found;
}

ListedWords toldApartByMeaning(ListedWords listed, const ItemRows &rows,
    const EntriesByItem &entries, const Furigana &furigana) {
    const MeaningReader reader(listed, rows, entries, furigana);
    listed.items.removeIf([&](const ListedItem &item) { return reader.isOther(item); });
    for (ListedItem &item : listed.items)
        if (item.isListed && !item.term.isEmpty()) reader.tellApart(item);
    // without a meaning, the server is as good at choosing from several verbs
    listed.items.removeIf([&](const ListedItem &item) { return isPoliteVerb(item.term, entries); });
    addNumbers(listed, rows, entries, furigana.lines);
    reader.addRareWords();
    // a single kana without its meaning is hardly a word
    listed.items.removeIf(
        [](const ListedItem &item) { return item.term.size() == 1 && !hasKanji(item.term); });
    return listed;
}
