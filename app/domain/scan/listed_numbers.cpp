/*
 * Decides from the list itself, and from the text beside a word, when kana stand for a number or
 * for something counted. A counter comes either from the items that share a last kanji or from the
 * meaning beside one of them, and isCounted then holds an entry's last character against it.
 * addNumbers instead looks for digits on both sides of an item, checks them against the
 * dictionary, and replaces what the list has at that place, so it builds on the words already
 * found there.
 */
#include "listed_numbers.h"
#include "counted_words.h"
#include "core/japanese.h"
#include "entry_texts.h"
#include "meaning_beside.h"
#include <QRegularExpression>

/// Whether the entry counts something, such as 二時 or 五本.
static bool isNumber(const DictionaryResult &entry) {
    const QString term = ownTerm(entry);
    return term.size() > 1 &&
        (term.front().isDigit() || QStringView(u"一二三四五六七八九十").contains(term.front()));
}

/// The Japanese counters for what a list counts.
static const QHash<QString, QString> &counters() {
    // Each character of a value is a counter of its own: with 번, 三回, 三度 and 三番 all match.
    static const QHash<QString, QString> all{{"시", "時"}, {"분", "分"}, {"명", "人"},
        {"사람", "人"}, {"살", "歳"}, {"층", "階"}, {"번", "回度番"}, {"개", "つ個"}, {"권", "冊"},
        {"장", "枚"}, {"대", "台"}, {"자루", "本"}, {"병", "本"}, {"마리", "匹疋"}, {"잔", "杯"},
        {"clock", "時"}, {"minute", "分"}, {"people", "人"}, {"person", "人"}, {"year", "歳"},
        {"floor", "階"}, {"time", "回度"}, {"thing", "つ個本枚冊台"}, {"day", "日"}, {"book", "冊"},
        {"sheet", "枚"}, {"machine", "台"}, {"bottle", "本"}, {"animal", "匹"}, {"cup", "杯"},
        {"hundred", "百"}, {"thousand", "千万"}};
    return all;
}

bool isCounted(const DictionaryResult &entry, const QString &counter) {
    // A counter that is no key stands for itself, so 時 from counterOf works like 시 from a meaning.
    // An empty one matches nothing. isNumber goes first, as back() needs a term that isn't empty.
    return isNumber(entry) && counters().value(counter, counter).contains(ownTerm(entry).back());
}

QString counterOf(const ListedWords &listed, const EntriesByItem &entries) {
    static constexpr int fewest = 3;
    QMap<QChar, QSet<QString>> counted;
    for (const ListedItem &item : listed.items)
        for (const DictionaryResult &entry : soundingLike({.base = item.term}, entries))
            if (isNumber(entry) && ownTerm(entry).size() == 2)
                counted[ownTerm(entry).back()] += item.term;
    QString counter;
    // A counter needs three different items, and on a tie the lower character code wins, as the
    // map is sorted. さんじ, よじ and ごじ give 時 three, which beats the starting 2.
    qsizetype most = fewest - 1;
    for (const auto &[letter, items] : counted.asKeyValueRange()) {
        if (items.size() <= most) continue;
        most = items.size();
        counter = letter;
    }
    return counter;
}

QString counterBeside(const TermSpan &item, const QString &line) {
    // Numerals such as 삼 count only before 층, or 일본 would be read as 일 and a counter 본.
    static const QRegularExpression counted(
        "^[^\\p{L}\\p{N}]*(?:[0-9]+ ?|(?:한|두|세|네|다섯|여섯|일곱|여덟|아홉|열) |"
        "[일이삼사오육칠팔구십]+(?=층))"
        "(\\p{Hangul}+)[^\\p{L}\\p{N}]*$"),
        // "five people", "three years old", "2 (long things)", "two o'clock"
        inEnglish(
            "^\\W*\\w+\\W+(?:[a-z]+\\W+)?(" + QStringList(counters().keys()).join('|') + ")s?\\b"),
        ordinal("^\\W*[0-9]+(?:st|nd|rd|th)\\W*$");
    for (const QString &beside : textsBeside(item, line)) {
        if (const auto match = counted.match(beside); match.hasMatch()) return match.captured(1);
        if (const auto match = inEnglish.match(beside); match.hasMatch()) return match.captured(1);
        if (beside.contains(ordinal)) return "day";
    }
    return {};
}

bool isLargeNumber(const QString &kana, const QString &counter) {
    // Both sides have to agree: ごせん with "5000" passes, but ごせん with "50" doesn't. Commas must be
    // gone from the digits by then.
    static const QRegularExpression large("(?:[せぜ]ん|まん|[ひびぴ]ゃく)$"),
        number("^(?:hundred|thousand|[0-9]{3,})$");
    return kana.contains(large) && counter.contains(number);
}

/// The numbers that an item may stand for beside their digits, as in "2 に" or "し・よん 4".
static QStringList numbersBeside(const QString &line, const TermSpan &item) {
    // "4 - yon/shi (よん / し)", too
    static const QRegularExpression behind(
        "(?<![0-9,])([0-9][0-9,]*)[^\\p{L}\\p{N}]+(?:[a-z/ ]+\\()?"
        "(?:[ぁ-ゖァ-ヺー]+(?:[^\\p{L}\\p{N}]|or|또는)+)?$"),
        ahead(
            "^(?:[\\p{Hiragana}\\p{Hangul}]|[^\\p{L}\\p{N}]|or)*[^\\p{L}\\p{N}]"
            "([0-9][0-9,]*)(?![0-9\\p{L}]| ?years? old)");
    // Digits on another line of the same text belong to something else, so both sides end at the
    // line break.
    const QString rest = withoutRomaji(line.sliced(item.end).section('\n', 0, 0), item);
    const auto before = behind.match(nfkc(line.first(item.start).section('\n', -1))),
               after = ahead.match(nfkc(rest));
    // The number before the item comes first, which addNumbers relies on. A side without digits
    // gives an empty string.
    return {before.captured(1).remove(','), after.captured(1).remove(',')};
}

/// Keeps one of two readings that a row has for the same number: よん in "4 し・よん".
static void hideRarerReading(ListedItem &number, ListedWords &listed, const EntriesByItem &entries,
    const QStringList &lines) {
    const auto other = std::ranges::find_if(listed.items, [&](const ListedItem &known) {
        return known.isMeant && known.reading && known.term == number.term &&
            known.line == number.line && known.start < number.start &&
            !lines[known.line].sliced(known.start, number.start - known.start).contains('\n');
    });
    if (other == listed.items.end()) return;
    // The loser stays in the list without a term, so that it still hides what the server finds
    // there. A third reading is then compared with the one that was kept.
    const bool isUsualReading =
        std::ranges::any_of(entries.value(*number.reading), [&](const DictionaryResult &entry) {
            return isTaught(entry) && ownTerm(entry) == number.term;
        });
    (isUsualReading ? *other : number).term.clear();
}

void addNumbers(ListedWords &listed, const ItemRows &rows, const EntriesByItem &entries,
    const QStringList &lines) {
    for (const TermSpan &item : rows | std::views::join) {
        if (hasKanji(item.term)) continue;
        const QStringList numbers = numbersBeside(lines[item.line], item);
        const auto number = std::ranges::find_if(numbers, [&](const QString &digits) {
            return std::ranges::any_of(entries.value(item.term), [&](const auto &entry) {
                // The digits have lost their commas, so the definitions must lose theirs to be
                // equal.
                QStringList meanings = entry.senses.value(0).englishDefinitions;
                meanings.replaceInStrings(",", "");  // 10,000
                return soundsLike(entry, item.term) &&
                    (std::ranges::count(
                         entry.japanese, numberInKanji(digits), &JapaneseForm::word) ||
                        meanings.contains(digits));
            });
        });
        if (number == numbers.end()) {
            // ごせん 5,000 has no entry to take its place, so a word already listed there merely
            // loses its term.
            const bool isMissing = std::ranges::any_of(
                numbers, [&](const QString &digits) { return isLargeNumber(item.term, digits); });
            for (ListedItem &known : listed.items)
                if (isMissing && isSamePlace(known, item)) known.term.clear();
            continue;
        }
        ListedItem word{item, true, true};
        word.term = numberInKanji(*number);
        word.reading = item.term;
        const auto isOther = [&](const ListedItem &known) {  // in a numbered list: 2. に: load
            return isSamePlace(known, item) && known.isMeant && hasKanji(known.term) &&
                known.term != word.term;
        };
        // Digits in front may number the row, so a word in kanji that the meaning has confirmed
        // stays. Digits behind the kana aren't doubted like this.
        if (number == numbers.begin() && std::ranges::any_of(listed.items, isOther)) continue;
        listed.items.removeIf([&](const ListedItem &known) { return isSamePlace(known, item); });
        hideRarerReading(word, listed, entries, lines);
        listed.items += word;
    }
}
