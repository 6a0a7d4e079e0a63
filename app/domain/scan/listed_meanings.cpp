#include "listed_meanings.h"
#include "core/japanese.h"
#include "domain/text/hangul_reading.h"
#include "annotations.h"
#include "matching_entries.h"
#include "meaning_beside.h"
#include "entry_texts.h"
#include "terms_in_text.h"
#include <QRegularExpression>

namespace {

/// A spelling that only this entry has, if there is one: 点く for つく.
QString ownTerm(const DictionaryResult &entry) {
    for (const JapaneseForm &form : entry.japanese)
        if (form.word) return *form.word;
    return entryTerm(entry);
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

bool soundsLike(const DictionaryResult &entry, const QString &kana) {
    return searchKey(entry.japanese[0].reading) == searchKey(kana);
}

/// The entries that sound like a word in kana or, for one that has `pos`, are said as that.
QList<DictionaryResult> soundingLike(const SegmentedTerm &word, const EntriesByItem &entries) {
    auto sounding = entries.value(word.base);
    sounding.removeIf([&](const DictionaryResult &entry) {
        return !soundsLike(entry, word.base) ||
            (!word.pos.isEmpty() && !hasPartOfSpeech(entry, word.pos));
    });
    return sounding;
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

/// Writes an item in kana as the word that is meant, unless its kana are enough to find that.
void writeAs(const DictionaryResult &meant, ListedItem &item, const EntriesByItem &entries) {
    const bool isSame = soundsLike(meant, item.term);  // and no polite form
    const QString kana = isSame ? item.term : meant.japanese[0].reading;
    const SegmentedTerm word{.base = kana, .reading = kana};
    const auto likeliest = matchingEntries(word, soundingLike(word, entries));
    item.reading = item.term = kana;
    if (kana.size() > 1 && meant.id == likeliest.value(0).id) return;
    item.term = ownTerm(meant);
    // without kanji, it would be taken for the usual word: ～さん for 三
    if (item.term == kana && kana.size() > 1 && !likeliest.isEmpty()) item.term.clear();
}

/// Whether the entry counts something, such as 二時 or 五本.
bool isNumber(const DictionaryResult &entry) {
    const QString term = ownTerm(entry);
    return term.size() > 1 &&
        (term.front().isDigit() || QStringView(u"一二三四五六七八九十").contains(term.front()));
}

/// Whether the entry is what the list counts beside it: 二時 for にじ 2시, and 五本 for 다섯 자루.
bool isCounted(const DictionaryResult &entry, const QString &counter) {
    static const QHash<QString, QString> counters{{"시", "時"}, {"분", "分"}, {"명", "人"},
        {"사람", "人"}, {"살", "歳"}, {"층", "階"}, {"번", "回度番"}, {"개", "つ個"}, {"권", "冊"},
        {"장", "枚"}, {"대", "台"}, {"자루", "本"}, {"병", "本"}, {"마리", "匹疋"}, {"잔", "杯"}};
    return isNumber(entry) && counters.value(counter, counter).contains(ownTerm(entry).back());
}

/// What a list counts with in several rows: 時 in さんじ よじ ごじ.
QString counterOf(const ListedWords &listed, const EntriesByItem &entries) {
    static constexpr int fewest = 3;
    QMap<QChar, QSet<QString>> counted;
    for (const ListedItem &item : listed.items)
        for (const DictionaryResult &entry : soundingLike({.base = item.term}, entries))
            if (isNumber(entry) && ownTerm(entry).size() == 2)
                counted[ownTerm(entry).back()] += item.term;
    QString counter;
    qsizetype most = fewest - 1;
    for (const auto &[letter, items] : counted.asKeyValueRange()) {
        if (items.size() <= most) continue;
        most = items.size();
        counter = letter;
    }
    return counter;
}

/// The Korean counter, if the list only counts something there.
QString counterBeside(const TermSpan &item, const QString &line) {
    static const QRegularExpression counted(
        "^[^\\p{L}\\p{N}]*(?:[0-9]+ ?|(?:한|두|세|네|다섯|여섯|일곱|여덟|아홉|열) |"
        "[일이삼사오육칠팔구십]+(?=층))"
        "(\\p{Hangul}+)[^\\p{L}\\p{N}]*$");
    for (const QString &beside : textsBeside(item, line))
        if (const auto match = counted.match(beside); match.hasMatch()) return match.captured(1);
    return {};
}

/// Takes the word that is meant from those that sound like the item. Returns whether there is one.
bool findWord(ListedItem &item, const EntriesByItem &entries, const QString &line,
    const QString &usualCounter) {
    const QString kana = item.term;
    const bool isSuffix = isSuffixIn(line, item);
    QList<DictionaryResult> usual, sounding;
    for (const SegmentedTerm &word :
        QList<SegmentedTerm>{{.base = kana, .reading = kana}} + possibleWords(kana)) {
        const auto found = soundingLike(word, entries);
        usual += matchingEntries(word, found);
        sounding += found;
    }
    auto candidates = isSuffix ? sounding : usual + sounding;
    if (isSuffix) candidates.removeIf(std::not_fn(canBeSuffix));
    auto meant = meantBeside(item, line, candidates, entries);
    if (!meant && isSuffix) meant = meantBeside(item, line, sounding, entries);  // ～えん: yen
    if (!meant) meant = misspeltBeside(item, line, entries);
    if (!meant && isSuffix) {
        candidates.removeIf(std::not_fn(isUsual));
        if (candidates.size() == 1) meant = candidates[0];
        else item.term.clear();
    }
    const QString counter =
        meaningsBeside(item, line).isEmpty() ? usualCounter : counterBeside(item, line);
    if (!meant && !counter.isEmpty()) {
        candidates.removeIf([&](const auto &entry) { return !isCounted(entry, counter); });
        const bool isOnlyNumber =
            canBeCounted(kana) && std::ranges::none_of(usual, isTaught);  // ごにん isn't 誤認
        if (candidates.isEmpty() && isOnlyNumber) item.term.clear();
        else if (!candidates.isEmpty() && candidates[0].id != usual.value(0).id)
            meant = candidates[0];
        item.isMeant = !candidates.isEmpty();
    }
    if (!meant && usual.size() == 1 && isPoliteVerb(kana, entries)) meant = usual[0];
    const bool isInKana =
        !usual.isEmpty() && !usual[0].japanese[0].word && soundsLike(usual[0], kana);  // きれい
    if (isInKana) item.reading = kana;
    if (meant) writeAs(*meant, item, entries);
    item.isMeant |= meant.has_value();
    return meant.has_value();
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

/// Whether the list says that a letter is no day there: 月 つき, or 火 불.
bool isNoDay(const ListedItem &item, const QString &reading, const EntriesByItem &entries,
    const QString &line) {
    const QString day = readingOfWeekday(item.term);
    if (day.isEmpty()) return false;
    if (!reading.isEmpty()) return !reading.startsWith(day);
    const auto meant = meantBeside(item, line, entries.value(item.term), entries);
    return meant && !soundsLike(*meant, day);
}

/// Finds the word that kanji are a form of, if its reading or meaning tells it: 降ります is from
/// 降る or 降りる, and 月, Monday, is short for 月曜日.
void findWholeWord(ListedItem &item, const QString &reading, const EntriesByItem &entries,
    const QString &line, bool isInWeek) {
    const auto words = possibleWords(item.term), heard = possibleWords(reading);
    QList<DictionaryResult> candidates;
    for (qsizetype i = 0; i < words.size(); ++i) {
        SegmentedTerm word = words[i];
        word.isReadingGiven = heard.size() == words.size();
        if (word.isReadingGiven) word.reading = heard[i].base;
        for (const auto &entry : matchingEntries(word, entries.value(word.base)))
            if ((word.pos.isEmpty() || hasPartOfSpeech(entry, word.pos)) &&
                (!word.isReadingGiven || entry.japanese[0].reading == word.reading))
                candidates += entry;
    }
    const bool isDay = isInWeek && !readingOfWeekday(item.term).isEmpty(),
               isSure = candidates.size() == 1 && (isDay || isPoliteVerb(item.term, entries));
    const auto meant = isSure ? candidates[0] : meantBeside(item, line, candidates, entries);
    if (!meant) return;
    item.term = entryTerm(*meant);
    item.reading = meant->japanese[0].reading;
}

/// Finds how kanji with several readings are read, if the list or their meaning tells it: 開く,
/// 열리다, is あく. The first entry has the usual reading: 私, 나, is わたし rather than あたし.
void findReading(
    ListedItem &item, const QString &reading, const EntriesByItem &entries, const QString &line) {
    const SegmentedTerm word{
        .base = item.term, .reading = reading, .isReadingGiven = !reading.isEmpty()};
    const auto candidates = matchingEntries(word, entries.value(item.term));
    if (candidates.isEmpty()) return;
    DictionaryResult usual = candidates[0];
    if (word.isReadingGiven) {
        if (soundsLike(usual, reading)) item.reading = usual.japanese[0].reading;
        return;
    }
    usual.senses.resize(1);
    auto meant = meantBeside(item, line, {usual}, entries);
    if (!meant) meant = meantBeside(item, line, candidates, entries);
    if (meant) item.reading = meant->japanese[0].reading;
}

bool isSamePlace(const TermSpan &a, const TermSpan &b) {
    return a.line == b.line && a.start == b.start;
}

/// Whether no other word is in its row, so that the server could only guess this one. Some have a
/// single kana, as in きらい[な], or their forms, かく → かいて.
bool isAlone(const TermSpan &item, const ItemRows &rows, const ListedWords &listed) {
    const auto isNoWord = [&](const TermSpan &other) {
        return other.term.size() == 1 ||
            std::ranges::any_of(listed.items, [&](const ListedItem &known) {
                return known.term.isEmpty() && isSamePlace(known, other);
            });
    };
    return std::ranges::any_of(rows, [&](const auto &row) {
        return !row.isEmpty() && isSamePlace(row[0], item) &&
            std::ranges::all_of(row.sliced(1), isNoWord);
    });
}

/// How kanji write a number below 100,000. Empty for zero and larger ones.
QString inKanji(const QString &digits) {
    static const QString numerals = "一二三四五六七八九", units = " 十百千万";
    QString number;
    for (qsizetype i = 0; i < digits.size(); ++i) {
        const int digit = digits[i].digitValue();
        const qsizetype unit = digits.size() - 1 - i;
        if (unit >= units.size()) return {};
        if (digit > 1 || (digit && unit % 4 == 0)) number += numerals[digit - 1];
        if (digit && unit) number += units[unit];
    }
    return number;
}

/// The numbers that an item may stand for beside their digits, as in "2 に" or "し・よん 4".
QStringList numbersBeside(const QString &line, const TermSpan &item) {
    // "4 - yon/shi (よん/し)", too
    static const QRegularExpression behind(
        "(?<![0-9,])([0-9][0-9,]*)[ 　\\t.:)-]+([a-z/]+ ?\\()?(\\p{Hiragana}+[/・])?$"),
        ahead(
            "^[\\p{Hiragana}\\p{Hangul} 　\\t・/.:=()-]*[ "
            "　\\t.:=(-]([0-9][0-9,]*)(?![0-9\\p{L}])");
    const auto before = behind.match(nfkc(line.first(item.start).section('\n', -1))),
               after = ahead.match(nfkc(line.sliced(item.end).section('\n', 0, 0)));
    return {before.captured(1).remove(','), after.captured(1).remove(',')};
}

/// Takes what stands beside its number for that: にじゅう 20 isn't 二重.
void addNumbers(ListedWords &listed, const ItemRows &rows, const EntriesByItem &entries,
    const QStringList &lines) {
    for (const TermSpan &item : rows | std::views::join) {
        if (hasKanji(item.term)) continue;
        const QStringList numbers = numbersBeside(lines[item.line], item);
        const auto number = std::ranges::find_if(numbers, [&](const QString &digits) {
            return std::ranges::any_of(entries.value(item.term), [&](const auto &entry) {
                return soundsLike(entry, item.term) &&
                    (std::ranges::count(entry.japanese, inKanji(digits), &JapaneseForm::word) ||
                        entry.senses.value(0).englishDefinitions.contains(digits));
            });
        });
        if (number == numbers.end()) continue;
        listed.items.removeIf([&](const ListedItem &known) { return isSamePlace(known, item); });
        listed.items += {item, true, true};
        listed.items.last().term = inKanji(*number);
        listed.items.last().reading = item.term;
    }
}

/// Adds rare words in kana, such as ぎんこういん, if a meaning shows that they are words.
void addRareWords(ListedWords &listed, const ItemRows &rows, const EntriesByItem &entries,
    const QStringList &lines) {
    for (const auto &row : rows) {
        if (row.size() != 1 || row[0].term.size() == 1 || hasKanji(row[0].term)) continue;
        ListedItem item{row[0], true};
        const auto isHere = [&](const ListedItem &known) { return isSamePlace(known, item); };
        if (std::ranges::any_of(listed.items, isHere)) continue;
        findWord(item, entries, lines[item.line], {});
        if (item.isMeant) listed.items += item;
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
    const QStringList &lines = furigana.lines;
    const auto readingOf = [&](const ListedItem &item) {
        const QString beside = listed.readingOf(item);
        return beside.isEmpty() ? furigana.of(item) : beside;
    };
    const bool isWeek = hasWeek(rows) && std::ranges::none_of(listed.items, [&](const auto &item) {
        return isNoDay(item, readingOf(item), entries, lines[item.line]);
    });
    const QString usualCounter = counterOf(listed, entries);
    for (ListedItem &item : listed.items) {
        if (!item.isListed || item.term.isEmpty()) continue;
        const QString counter =
            isSuffixIn(lines[item.line], item) ? readingOfCounter(item.term) : QString();
        if (!counter.isEmpty()) {  // ～本 is no book
            item.reading = counter;
            if (!meantBeside(item, lines[item.line], entries.value(item.term), entries))
                item.pos = "助数詞";
        } else if (hasKanji(item.term)) {
            const QString reading = readingOf(item);
            findWholeWord(item, reading, entries, lines[item.line], isWeek);
            if (!item.reading) findReading(item, reading, entries, lines[item.line]);
        } else if (!findWord(item, entries, lines[item.line], usualCounter) &&
            isAlone(item, rows, listed))
            item.reading = item.term;
    }
    // without a meaning, the server is as good at choosing from several verbs
    listed.items.removeIf([&](const ListedItem &item) { return isPoliteVerb(item.term, entries); });
    addNumbers(listed, rows, entries, lines);
    addRareWords(listed, rows, entries, lines);
    // a single kana without its meaning is hardly a word
    listed.items.removeIf(
        [](const ListedItem &item) { return item.term.size() == 1 && !hasKanji(item.term); });
    return listed;
}
