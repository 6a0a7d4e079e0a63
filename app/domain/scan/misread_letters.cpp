/*
 * Finds letters that text recognition may have confused, by means of the dictionary and of what
 * stands beside a word. withSimilarLetters puts alternatives behind each item of a row, and
 * withLikeliestLetters keeps one of them for each place. `entries` has to cover the alternatives
 * as well, because they are scored by it. The other functions change nothing: they judge a term by
 * its places or by its rows in lists.
 */
#include "misread_letters.h"
#include "core/japanese.h"
#include "entry_texts.h"
#include "meaning_beside.h"

/// Letters that look alike, also in other fonts.
static constexpr auto groups =
    "井丼 汗汁 人入八 日白百目口自 遺遣 東束 雪雷雲 島鳥烏 氷永水木 牛午生年 間問 酒洒 力刀 "
    "大太犬 土士 末未 千干 待持特侍詩 石右 晴睛 枝核 若苦 夫天 今令 休体 貝見 開閉 会合 話語 綱網 "
    "緑縁 墓暮募 輪輸 失矢 折析 住往 使便 霜箱 震岩";

// The letter itself is taken out, so 牛 gives 午生年. One that is in no group gives an empty string.
static QString similarTo(QChar letter) {
    static const QStringList all = QString(groups).split(' ');
    QString similar;
    for (const QString &group : all)
        if (group.contains(letter)) similar += group;
    return similar.remove(letter);
}

// Changes one letter at a time: 牛井 becomes 牛井, 午井, 生井, 年井 and 牛丼. The item as read comes first and
// the others keep its start; withLikeliestLetters relies on both.
ItemRows withSimilarLetters(ItemRows rows) {
    for (auto &row : rows) {
        QList<TermSpan> all;
        for (const TermSpan &item : row) {
            all += item;
            for (qsizetype i = 0; i < item.term.size(); ++i) {
                for (const QChar letter : similarTo(item.term[i])) {
                    all += item;
                    all.last().term[i] = letter;
                }
            }
        }
        row = all;
    }
    return rows;
}

/// Whether another item of the row reads the entry, as とり does 鳥.
static bool isReadIn(const QList<TermSpan> &row, const DictionaryResult &entry) {
    // Only items without kanji count as readings. The entry needs at least one form, since the
    // first is taken unchecked.
    return std::ranges::any_of(row, [&](const TermSpan &item) {
        return !hasKanji(item.term) && searchKey(item.term) == searchKey(entry.japanese[0].reading);
    });
}

/// Whether another item reads a word that has this kanji and an end in kana, as まつ does for 待.
static bool isInWordReadIn(
    const QList<TermSpan> &row, const QString &kanji, const EntriesByItem &entries) {
    // The rest after the kanji may be empty, so for 待 both 待つ and 待 pass, but 待合 doesn't.
    const auto isInWord = [&](const JapaneseForm &form) {
        return form.word && form.word->startsWith(kanji) &&
            std::ranges::all_of(form.word->sliced(1), isHiragana);
    };
    return kanji.size() == 1 && std::ranges::any_of(row, [&](const TermSpan &item) {
        return !hasKanji(item.term) &&
            std::ranges::any_of(entries.value(item.term), [&](const DictionaryResult &entry) {
                return std::ranges::any_of(entry.japanese, isInWord);
            });
    });
}

ItemRows withLikeliestLetters(const ItemRows &rows, const QStringList &lines,
    const EntriesByItem &entries, const QString &unclear) {
    // how likely the list has this item
    const auto likelihood = [&](const TermSpan &item, const QList<TermSpan> &row, bool isClear) {
        const auto found = entries.value(item.term);
        const bool isWord =
            isClear || std::ranges::any_of(found, isUsual) || isPoliteVerb(item.term, entries);
        const bool isMeant = hasKanji(item.term) &&
            (meantBeside(item, lines[item.line], found, entries) ||
                isInWordReadIn(row, item.term, entries) ||
                std::ranges::any_of(
                    found, [&](const auto &entry) { return isReadIn(row, entry); }));
        // From 0 to 3. A fitting meaning or reading counts more than being a usual word, so a rare
        // word that its row explains beats a usual one that it doesn't.
        return 2 * isMeant + isWord;
    };
    ItemRows likeliest;
    for (const auto &row : rows) {
        // Added even if the row has no items, so that rows keep their index.
        likeliest += QList<TermSpan>();
        int most = 0;
        for (const TermSpan &item : row) {
            // Another start means the next item, so the candidates for one place have to follow
            // one another. Only the first of them, the letters as read, can be clear.
            const bool isNext =
                likeliest.last().isEmpty() || likeliest.last().last().start != item.start;
            // rare words, and kanji that are no words, are read well, too: 休 isn't 体
            const bool isClear = isNext &&
                (item.term.size() == 1 || !entries.value(item.term).isEmpty()) &&
                std::ranges::none_of(item.term, [&](QChar c) { return unclear.contains(c); });
            const int likely = likelihood(item, row, isClear);
            // Only a higher score replaces an item, so the letters as read win a tie. If 牛井 has 0,
            // 牛丼 as a usual word has at least 1 and takes its place.
            if (isNext) likeliest.last() += item;
            else if (likely > most) likeliest.last().last() = item;
            else continue;
            most = likely;
        }
    }
    return likeliest;
}

qsizetype unclearLetters(const QString &term, const QString &unclear) {
    return std::ranges::count_if(term, [&](QChar letter) { return unclear.contains(letter); });
}

/// Whether a single kanji is a part of a word with unclear letters, or one of two that make no word
/// together, as 耳欄 for 耳栓.
static bool isRestOfWord(const TermSpan &place, const QList<TermSpan> &places, const QString &line,
    const QString &unclear) {
    if (place.end != place.start + 1 || !isKanji(line[place.start])) return false;
    // Widens the place to the whole run of kanji around it: 耳 in a line that is just 耳欄 gives 0 to
    // 2.
    qsizetype from = place.start, to = place.end;
    while (from > 0 && isKanji(line[from - 1])) --from;
    while (to < line.size() && isKanji(line[to])) ++to;
    // Both kanji must be places of their own, so `places` has to include those of other terms.
    // After a digit the first may be a counter, as in 3年生.
    const bool isPair = to - from == 2 && !(from > 0 && line[from - 1].isDigit()) &&
        std::ranges::count_if(places, [&](const TermSpan &other) {
            return other.line == place.line && other.start >= from && other.end <= to &&
                other.end == other.start + 1;
        }) == 2;
    // Otherwise one unclear letter anywhere in a run of two or more is enough, even if this kanji
    // is clear itself.
    return isPair || (to - from > 1 && unclearLetters(line.sliced(from, to - from), unclear) > 0);
}

bool mayBeMisread(const QString &term, const QList<TermSpan> &places, const QStringList &lines,
    const QString &unclear) {
    return standsOnly(term, places, [&](const TermSpan &place) {
        const QString &line = lines[place.line];
        // Any single letter but a kanji counts here, so a digit does, too.
        const bool isKana = place.end == place.start + 1 && !isKanji(line[place.start]);
        return isKana || isRestOfWord(place, places, line, unclear);
    });
}

bool isContradicted(const QString &term, const ListedWords &listed, const QStringList &lines,
    const EntriesByItem &entries) {
    const auto isOther = [&](const ListedItem &item) {
        return isExplainedOtherwise(item, lines[item.line], entries.value(term));
    };
    QList<ListedItem> own = listed.items;
    own.removeIf([&](const ListedItem &item) { return !item.isListed || item.term != term; });
    // all_of is true for an empty list, hence the check before it. A single listed row without
    // another meaning makes this false.
    return hasKanji(term) && !own.isEmpty() && std::ranges::all_of(own, isOther);
}
