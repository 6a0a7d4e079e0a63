#include "listed_words.h"
#include "core/japanese.h"
#include "domain/text/hangul_reading.h"
#include "annotations.h"
#include "kanji_rows.h"
#include "matching_entries.h"
#include "meaning_beside.h"
#include "table_forms.h"
#include "entry_texts.h"
#include "terms_in_text.h"
#include <QRegularExpression>
#include <QSet>

namespace {

constexpr qsizetype around = 2;  // rows of the same list or card

/// Without a full stop.
int endOf(const TermSpan &item) { return item.start + int(item.term.size()); }

/// Whether hardly anybody means the entry by these kana: あいます isn't 相摩す, but からあげ
/// 唐揚げ.
bool onlySounds(const DictionaryResult &entry, const QString &kana) {
    static constexpr qsizetype longNoun = 4;
    const QStringList parts = entry.senses.value(0).partsOfSpeech;
    const bool isLongNoun =
        kana.size() >= longNoun && parts.value(0) == "noun" && !canBeCounted(kana);
    return std::ranges::all_of(kana, isHiragana) && entryTerm(entry) != kana && !isUsual(entry) &&
        !isLongNoun && !parts.contains("expression");
}

/// Whether rows have only these kana, as in "は: tooth". Elsewhere, a single one is a particle.
bool hasOwnRow(const QString &kana, const ItemRows &rows) {
    return std::ranges::any_of(
        rows, [&](const auto &row) { return row.size() == 1 && row[0].term == kana; });
}

/// Tells words, their readings and parts of sentences apart.
class ListReader {
public:
    ListReader(const ItemRows &rows, const QStringList &lines, const EntriesByItem &entries);
    ListedWords read() const;

private:
    bool isWord(const TermSpan &item) const { return spellings_.contains(item.term); }
    bool isVerb(const TermSpan &item) const { return verbs_.contains(item.term); }
    bool isMeant(const QString &item, const DictionaryResult &entry) const;
    bool isAffixRead(const TermSpan &item, const QList<TermSpan> &row) const;
    bool isMostlyWords(const ItemRows &rows) const;
    bool isInList(qsizetype row) const;
    bool isWordInSentence(const TermSpan &item) const;
    bool isReading(const QString &kana, const QString &word, bool isListed) const;
    bool isOtherWord(const TermSpan &kana, const TermSpan &word, int distance) const;
    bool isNameRead(const TermSpan &kana, const TermSpan &name) const;
    QList<TermSpan> wordsRead(const TermSpan &kana, qsizetype row, bool isListed) const;
    bool isMisspeltReading(const TermSpan &item, qsizetype row) const;
    bool isBesideKunReading(const TermSpan &item, const QList<TermSpan> &row) const;
    bool isOtherReading(const TermSpan &item, qsizetype row) const;
    bool isNounRead(const QString &kanji, const QString &kana) const;
    bool isMeantBesideWord(const TermSpan &kanji, DictionaryResult entry) const;
    bool isHeading(const TermSpan &item, qsizetype row) const;
    qsizetype placeOf(const QString &kana, const QString &word) const;
    bool isUnknown(const QString &item) const;
    void addReading(const QString &kana, const TermSpan &word, ListedWords &listed) const;
    void add(const TermSpan &item, bool isInList, ListedWords &listed) const;

    const ItemRows &rows_;
    const QStringList &lines_;
    const EntriesByItem &entries_;
    QHash<QString, QString> spellings_;  // in the dictionary, of the items that are words
    QSet<QString> verbs_;                // in polite form
    TableForms forms_;
    bool isList_;
};

ListReader::ListReader(const ItemRows &rows, const QStringList &lines, const EntriesByItem &entries)
    : rows_(rows), lines_(lines), entries_(entries) {
    for (const auto &[item, found] : entries.asKeyValueRange()) {
        const auto meant = matchingEntries({.base = item, .reading = item}, found);
        if (!meant.isEmpty() && isMeant(item, meant[0])) spellings_[item] = entryTerm(meant[0]);
        else if (isPoliteVerb(item, entries)) verbs_ += item;
    }
    for (const auto &row : rows)
        for (const TermSpan &item : row)
            if (isAffixRead(item, row)) spellings_[item.term] = item.term;
    forms_ = TableForms(rows, entries, {spellings_.keyBegin(), spellings_.keyEnd()});
    isList_ = isMostlyWords(rows);
}

bool ListReader::isMeant(const QString &item, const DictionaryResult &entry) const {
    // 今日は is hardly ever こんにちは, nor 彼の あの, which are usually in kana; and これは is no
    // word
    const bool isRatherInKana = hasKanji(item) &&
        !std::ranges::all_of(
            entry.japanese, &std::optional<QString>::has_value, &JapaneseForm::word);
    const bool hasParticle = (item.endsWith("は") && (isRatherInKana || !isUsual(entry))) ||
        (item.endsWith("の") && isRatherInKana);
    return !hasParticle && !onlySounds(entry, item) && !isRatherForm(item, entry, entries_) &&
        (item.size() > 1 || hasKanji(item) || hasOwnRow(item, rows_));
}

/// Whether it is no word of its own, but the list teaches how it is read: 不 ふ.
bool ListReader::isAffixRead(const TermSpan &item, const QList<TermSpan> &row) const {
    return item.term.size() == 1 && !isWord(item) &&
        std::ranges::any_of(
            row, [&](const TermSpan &other) { return isReading(other.term, item.term, false); });
}

bool ListReader::isMostlyWords(const ItemRows &rows) const {
    qsizetype letters = 0, listed = 0;
    for (const auto &row : rows) {
        for (const TermSpan &item : row) {
            letters += item.term.size();
            if (isWord(item) || isVerb(item) || forms_.has(item)) listed += item.term.size();
        }
    }
    return listed * 2 > letters;
}

/// A text may have lists between its sentences, as in textbooks. Where words of a sentence have
/// blanks between them, its last one has a full stop: いって isn't 一手 there.
bool ListReader::isInList(qsizetype row) const {
    const auto &items = rows_[row];
    if (std::ranges::any_of(items, [&](const auto &item) { return forms_.isReadingOfWord(item); }))
        return true;
    if (items.size() > 1 && items.last().end > endOf(items.last())) return false;
    const auto until = [&](qsizetype last) { return rows_.mid(last - around, around + 1); };
    return isList_ || isMostlyWords(until(row)) || isMostlyWords(until(row + around));
}

/// 今日は is hardly ever こんにちは there, 待った only a false start in sumo, and 鹿の角。 no word.
bool ListReader::isWordInSentence(const TermSpan &item) const {
    static const QString endings = "はがをにへでとものた";
    const QString &term = item.term;
    return item.end == endOf(item) && !std::ranges::all_of(term, isHiragana) &&
        !endings.contains(term.back()) && searchKey(spellings_.value(term)) == searchKey(term);
}

/// The dictionary lacks phrases such as 勉強する, and so their readings. In sentences, words only
/// look alike, as 寒いね and ねむいね.
bool ListReader::isReading(const QString &kana, const QString &word, bool isListed) const {
    if (hasKanji(kana) || !hasKanji(word)) return false;
    const auto meant = matchingEntries(
        {.base = word, .reading = kana, .isReadingGiven = true}, entries_.value(word));
    if (!meant.isEmpty()) return soundsLike(meant[0], kana);
    return isListed && !spellings_.contains(kana) && canBeRead(word, kana);
}

/// Whether kana that a word may be read by are rather a word themselves: おば isn't 祖母. They are
/// if both have meanings of their own, or if the word has another reading and they are taught, not
/// only as another pronunciation of it: にっぽん beside 日本.
bool ListReader::isOtherWord(const TermSpan &kana, const TermSpan &word, int distance) const {
    const bool areExplained = std::ranges::all_of(QList{kana, word},
        [&](const TermSpan &item) { return isExplained(item, lines_[item.line]); });
    if (distance && areExplained) return true;
    const auto isTaughtSo = [&](const DictionaryResult &entry) {
        return isTaught(entry) && soundsLike(entry, kana.term);
    };
    return std::ranges::none_of(entries_.value(word.term), isTaughtSo) &&
        std::ranges::any_of(entries_.value(word.term), isTaught) &&
        std::ranges::any_of(entries_.value(kana.term), [&](const DictionaryResult &entry) {
            return isTaughtSo(entry) && ownTerm(entry) != word.term;
        });
}

/// Whether these may be a name and its reading, as in 金子 かねこ.
bool ListReader::isNameRead(const TermSpan &kana, const TermSpan &name) const {
    return hasKanji(name.term) && !hasKanji(kana.term) && !isWord(kana) && !isVerb(kana) &&
        canBeRead(name.term, kana.term);
}

/// The words with this reading in the same row or, if they have rows of their own, near it.
QList<TermSpan> ListReader::wordsRead(const TermSpan &kana, qsizetype row, bool isListed) const {
    QList<TermSpan> words;
    const bool isBelowKanji = !kanjiOfRow(rows_, row).isEmpty() &&
        std::ranges::none_of(rows_[row], [](const auto &item) { return hasKanji(item.term); });
    const bool isTable = isBelowKanji && rows_[row].size() > 1;
    const bool isAlone = isListed && (isBelowKanji || rows_[row].size() == 1);
    for (const int distance : isAlone ? QList{0, -1, 1, -2, 2} : QList{0}) {
        for (const TermSpan &item : rows_.value(row + distance)) {
            const bool isPair = !distance && rows_[row].size() == 2;
            if ((isPair && isListed && isNameRead(kana, item)) ||
                (isReading(kana.term, item.term, isListed) &&
                    (isPair || isTable || !isOtherWord(kana, item, distance))))
                words += item;
        }
        if (!words.isEmpty()) break;
    }
    return words;
}

/// Whether kana are hardly a word, but how the one beside them sounds to learners: しゅちょう
/// beside 出張 isn't 主張.
bool ListReader::isMisspeltReading(const TermSpan &item, qsizetype row) const {
    return rows_[row].size() == 2 && item.term.size() > 2 && !hasKanji(item.term) &&
        std::ranges::any_of(rows_[row], [&](const TermSpan &other) {
            return hasKanji(other.term) &&
                std::ranges::any_of(entries_.value(other.term), [&](const auto &entry) {
                    return soundAlikeInKorean(entry.japanese[0].reading, item.term);
                });
        });
}

/// Whether it can only be the other reading of a word's kanji: ブン in 聞く きく ブン.
bool ListReader::isBesideKunReading(const TermSpan &item, const QList<TermSpan> &row) const {
    const auto isReadHere = [&](const TermSpan &word) {
        return hasKanji(word.term) && isHiragana(word.term.back()) &&
            std::ranges::any_of(row,
                [&](const TermSpan &other) { return isRead(word.term, other.term, entries_); });
    };
    return isKatakana(item.term[0]) && canBeOnReading(item.term) &&
        std::ranges::any_of(row, isReadHere);
}

/// Whether a table has this only as another reading of its kanji: ドク in 読 ドク 読書, せん in 川
/// せん かわ or 川 せん 川柳, and わる in 悪 わる.い わる-.
bool ListReader::isOtherReading(const TermSpan &item, qsizetype row) const {
    const QString kanji = kanjiOfRow(rows_, row);
    if (hasKanji(item.term)) return false;
    if (kanji.isEmpty()) return isBesideKunReading(item, rows_[row]);
    const auto all = itemsOfKanji(rows_, row);
    const auto has = [&](const auto &kind) { return std::ranges::any_of(all, kind); };
    const auto isLoanword = [](const TermSpan &other) {  // 国: タイ、ドイツ
        return isKatakana(other.term[0]) && !canBeOnReading(other.term);
    };
    if (has(isLoanword)) return false;
    const auto isInTable = [&](const TermSpan &other) {
        return forms_.isReadingOfWord(other) || isKatakana(other.term[0]);
    };
    const auto isOfKanji = [&](const TermSpan &other) {
        return other.term != item.term &&
            (isRead(kanji, other.term, entries_) ||
                (other.term.size() > 1 && other.term.contains(kanji)));
    };
    return canBeOnReading(item.term)
        ? has(isInTable) || has(isOfKanji)
        : has(isInTable) && !spellings_.value(item.term).contains(kanji);
}

/// Whether the kanji alone is a noun with this reading, and not only a prefix, as 小 こ.
bool ListReader::isNounRead(const QString &kanji, const QString &kana) const {
    return std::ranges::any_of(entries_.value(kanji), [&](const DictionaryResult &entry) {
        return isUsual(entry) && soundsLike(entry, kana) &&
            entry.senses.value(0).partsOfSpeech.value(0) == "noun";
    });
}

/// Whether a kanji is taught as well as a longer word that has it: 熱 ネツ あつい only teaches
/// 熱い, unless it means "fever", but 二 ニ ふたつ also 二.
bool ListReader::isMeantBesideWord(const TermSpan &kanji, DictionaryResult entry) const {
    if (entry.senses.isEmpty()) return false;
    entry.senses.resize(1);
    return entry.senses[0].partsOfSpeech.contains("numeral") ||
        meantBeside(kanji, lines_[kanji.line], {entry}, entries_);
}

/// Whether a kanji only stands above the words that have it, as in 休 やすむ and 食 食べる, 食事.
bool ListReader::isHeading(const TermSpan &item, qsizetype row) const {
    const QString &kanji = item.term;
    if (kanji.size() != 1 || !hasKanji(kanji)) return false;
    const auto all = itemsOfKanji(rows_, row);
    const auto has = [&](const auto &kind) { return std::ranges::any_of(all, kind); };
    const bool isInWord = has([&](const auto &other) { return forms_.isReadingOfWord(other); }),
               hasKatakana = has([](const auto &other) { return isKatakana(other.term[0]); });
    const auto isOwnReading = [&](const TermSpan &other) {  // 田 デン た, but not 生 せい いきる
        return isHiragana(other.term[0]) && !forms_.isReadingOfWord(other) &&
            (hasKatakana || !isInWord) && isNounRead(kanji, other.term);
    };
    auto others = all;
    others.removeIf([&](const TermSpan &other) {
        return (forms_.has(other) || isOtherReading(other, row)) && !isOwnReading(other);
    });
    if (std::ranges::any_of(
            others, [&](const TermSpan &other) { return isReading(other.term, kanji, true); }))
        return false;
    const bool isTable = others.size() < all.size() || isInWord;
    const auto words = std::ranges::count_if(
        all, [&](const TermSpan &other) { return other.term.contains(kanji); });
    const auto isWordHere = [&](const DictionaryResult &entry) {
        const auto isReadSo = [&](const TermSpan &other) {
            return !forms_.isReadingOfWord(other) && soundsLike(entry, other.term);
        };
        return isTaught(entry) && (!isInWord || isMeantBesideWord(item, entry)) &&
            (!isTable || has(isReadSo));
    };
    return (isTable || words > 2) && std::ranges::none_of(entries_.value(kanji), isWordHere);
}

/// How far behind the dictionary has the word with this reading: 水 is みず rather than すい.
qsizetype ListReader::placeOf(const QString &kana, const QString &word) const {
    const auto entries = entries_.value(word);
    return std::ranges::find_if(entries, [&](const DictionaryResult &entry) {
        return soundsLike(entry, kana);
    }) - entries.begin();
}

/// Whether kana are neither a word nor a form of one.
bool ListReader::isUnknown(const QString &item) const {
    return !hasKanji(item) &&
        std::ranges::none_of(possibleWords(item), [&](const SegmentedTerm &word) {
            return std::ranges::any_of(entries_.value(word.base), isUsual);
        });
}

/// A noun with its verb or adjective, such as 頭が痛い, or a verb that is said twice. In a
/// sentence, its words are worth learning too.
static bool isPhrase(const QString &term) {
    static const QRegularExpression phrase("^.+[がをに].*[ぁ-ゖ]$|^(.+[うくぐすつぬぶむる])\\1$");
    return hasKanji(term) && term.contains(phrase);
}

/// The reading with the meaning beside it comes first, then the likeliest: 金 キン かね money.
void ListReader::addReading(const QString &kana, const TermSpan &word, ListedWords &listed) const {
    const auto meant = meantBeside(word, lines_[word.line], entries_.value(word.term), entries_);
    const auto rank = [&](const QString &reading) {
        return std::pair(!(meant && soundsLike(*meant, reading)), placeOf(reading, word.term));
    };
    const auto place = std::ranges::find_if(listed.readings, [&](const auto &known) {
        return known.line == word.line && known.end == endOf(word) && rank(kana) < rank(known.kana);
    });
    listed.readings.insert(place, {word.line, endOf(word), 0, 0, kana});
}

/// Adds an item if it is a word. Without a term, it only hides what the server finds there.
void ListReader::add(const TermSpan &item, bool isInList, ListedWords &listed) const {
    const bool isSentence = isPhrase(item.term) && (item.end > endOf(item) || rows_.size() == 1);
    const bool isListed = isInList && !isSentence;
    if (item.term.isEmpty() || (isListed && isVerb(item)) ||
        (isListed || isSentence ? isWord(item) : isWordInSentence(item))) {
        listed.items += {item, isListed, forms_.isReadingOfWord(item)};
        if (!item.term.isEmpty() && !forms_.has(item)) listed.items.last().end = endOf(item);
    } else if (isListed && isUnknown(item.term)) listed.unknown += item;
}

ListedWords ListReader::read() const {
    ListedWords listed;
    ItemRows rows = rows_;
    QList<TermSpan> read;  // words whose readings are there
    for (qsizetype row = 0; row < rows.size(); ++row) {
        const bool isRowListed = isInList(row);
        for (TermSpan &item : rows[row]) {
            const auto words = wordsRead(item, row, isRowListed);
            for (const TermSpan &word : words) {
                if (!isWord(word) && !isVerb(word)) continue;
                read += word;
                addReading(item.term, word, listed);
            }
            if (isRowListed && forms_.has(item)) item = forms_.wordOf(item);
            else if (!words.isEmpty() || isOtherReading(item, row) || isHeading(item, row) ||
                (isRowListed && isMisspeltReading(item, row)))
                item.term.clear();
        }
    }
    for (qsizetype row = 0; row < rows.size(); ++row) {
        const bool isRowListed = isInList(row);
        for (const TermSpan &item : rows[row])
            add(item, isRowListed || read.contains(item), listed);
    }
    return listed;
}

}  // namespace

bool ListedWords::lists(const QString &term) const {
    return std::ranges::any_of(
        items, [&](const ListedItem &item) { return item.isListed && item.term == term; });
}

bool ListedWords::hasItemAt(const TermSpan &place) const {
    return std::ranges::any_of(
        items, [&](const ListedItem &item) { return item.isListed && isSamePlace(item, place); });
}

bool ListedWords::explains(const QString &term) const {
    return std::ranges::any_of(
        items, [&](const ListedItem &item) { return item.isMeant && item.term == term; });
}

/// Whether an item consists of words and the particles between them, as がっこうへいく does.
static bool isPhraseOf(const QList<TermSpan> &places, const TermSpan &item) {
    static const QString particles = "はがをにへでとのもな";
    QString rest = item.term;
    for (const TermSpan &place : places) {
        const int length = place.end - place.start;
        if (isIn(item, place)) rest.replace(place.start - item.start, length, QString(length, ' '));
    }
    rest.remove(' ');
    return !rest.isEmpty() &&
        std::ranges::all_of(rest, [&](QChar c) { return particles.contains(c); });
}

bool ListedWords::isFragment(const QString &term, const QList<TermSpan> &places) const {
    if (explains(term)) return false;
    const auto isPart = [&](const TermSpan &place) {
        return std::ranges::any_of(unknown,
            [&](const TermSpan &item) { return isIn(item, place) && !isPhraseOf(places, item); });
    };
    return standsOnly(term, places, isPart);
}

QString ListedWords::readingOf(const ListedItem &item) const {
    for (const auto &reading : readings)
        if (reading.line == item.line && reading.end == endOf(item)) return reading.kana;
    return {};
}

ListedWords listedWords(
    const ItemRows &rows, const QStringList &lines, const EntriesByItem &entries) {
    return ListReader(rows, lines, entries).read();
}

/// Whether the server has found an item as a whole. It has no term for names, 火曜日 for 火 in a
/// date, and 鼻 for はな beside みみ.
static bool isWhole(const TermSpan &span, const ListedItem &item, const QSet<QString> &terms) {
    if (!isIn(item, span) || span.end - span.start != item.end - item.start) return false;
    if (!item.isListed) return true;
    if (item.reading) return false;
    if (!terms.contains(span.term)) return true;
    return hasKanji(item.term) ? span.term == item.term || !readingOfWeekday(item.term).isEmpty()
                               : hasKanji(span.term);
}

static void add(const ListedItem &item, SegmentResponse &segments) {
    segments.spans += item;
    segments.terms.removeIf([&](const SegmentedTerm &term) {
        return term.base == item.term && term.reading == item.reading.value_or(term.reading);
    });
    segments.terms += {.base = item.term,
        .pos = item.pos,
        .reading = item.reading.value_or(QString()),
        .isReadingGiven = item.reading.has_value()};
}

SegmentResponse withWholeWords(SegmentResponse segments, const ListedWords &listed) {
    QSet<QString> known, parts;
    for (const SegmentedTerm &term : segments.terms) known += term.base;
    for (const ListedItem &item : listed.items) {
        const bool isReading = item.term.isEmpty();
        if (!isReading && std::ranges::any_of(segments.spans, [&](const TermSpan &span) {
                return isWhole(span, item, known);
            }))
            continue;
        if (item.isListed || !isPhrase(item.term))
            segments.spans.removeIf([&](const TermSpan &span) {
                // 一つ ひとつ isn't 一つ一つ
                const bool isOther = isIn(item, span) || (item.isListed && isIn(span, item));
                if (isOther) parts += span.term;
                return isOther;
            });
        if (!isReading) add(item, segments);
    }
    removeReplaced(segments, parts);
    return segments;
}
