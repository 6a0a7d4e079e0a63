/*
 * Undoes the endings of items in a list without knowing the word, then lets the dictionary choose.
 * `possibleVerbs` and `possibleWords` build base forms that an ending allows, whether they exist
 * or not; `wordsOfForm`, `isRatherForm` and `isPoliteVerb` compare them with the entries. These
 * base forms must have been looked up before, as one without entries counts as unknown.
 */
#include "listed_forms.h"
#include "core/japanese.h"
#include "matching_entries.h"
#include "entry_texts.h"
#include "deinflection.h"
#include <QRegularExpression>

QList<DictionaryResult> soundingLike(const SegmentedTerm &word, const EntriesByItem &entries) {
    auto sounding = entries.value(word.base);
    sounding.removeIf([&](const DictionaryResult &entry) {
        return !soundsLike(entry, word.base) ||
            (!word.pos.isEmpty() && !hasPartOfSpeech(entry, word.pos));
    });
    return sounding;
}

bool isRead(const QString &word, const QString &kana, const EntriesByItem &entries) {
    return std::ranges::any_of(entries.value(word),
        [&](const DictionaryResult &entry) { return entry.japanese[0].reading == kana; });
}

static SegmentedTerm wordIn(const QString &kana, const QString &type) {
    return {.base = kana, .pos = type, .reading = kana};
}

static QList<SegmentedTerm> godanVerbWithStem(const QString &stem, const QString &row) {
    const auto verb = godanVerb(stem, row);
    return verb ? QList{wordIn(*verb, "五段動詞")} : QList<SegmentedTerm>();
}

/// The verbs that may have this stem before ます: おき is from おきる or おく.
static QList<SegmentedTerm> verbsWithStem(const QString &stem) {
    // A pattern that doesn't match captures nothing, so for other forms the callers pass an empty
    // stem and get no verbs.
    if (stem.isEmpty()) return {};
    const QString rest = stem.chopped(1);
    // はなし gives はなしる, はなす, はなする and はな; only the dictionary shows which of them exist.
    QList<SegmentedTerm> verbs{wordIn(stem + "る", "一段動詞")};
    verbs += godanVerbWithStem(stem, "いきぎしちにびみり");
    if (stem == "き" || stem == "こ") verbs += wordIn("くる", "カ変動詞");
    if (stem.endsWith("し")) verbs += wordIn(rest + "する", "サ変動詞");  // 愛する
    if (stem.endsWith("し") && !rest.isEmpty()) verbs += wordIn(rest, "サ変動詞");
    return verbs;
}

static QList<SegmentedTerm> verbsOfPoliteForm(const QString &form) {
    static const QRegularExpression polite("^(.+?)(ます|ました|ません|ませんでした|ましょう)$");
    return verbsWithStem(polite.match(form).captured(1));
}

static QList<SegmentedTerm> verbsOfPlainForm(const QString &form) {
    static const QRegularExpression stem("^(.+?)(て|た|たい|ない|なかった|よう|ろ|ながら)$"),
        go("^([い行])っ[てた]$");
    // The kana of each row have the same order, that of verbs in う, く, ぐ, す, つ, ぬ, ぶ, む and る, as
    // in the row for ます: かか, かけ and かこ all lead to かく.
    static const QMap<QString, QString> rows{{"ない", "わかがさたなばまら"},
        {"なかった", "わかがさたなばまら"}, {"ば", "えけげせてねべめれ"},
        {"う", "おこごそとのぼもろ"}};
    QList<SegmentedTerm> verbs = verbsWithStem(stem.match(form).captured(1));
    for (const auto &[ending, row] : rows.asKeyValueRange())
        if (form.endsWith(ending)) verbs += godanVerbWithStem(form.chopped(ending.size()), row);
    // Left without a kind, as ichidan, godan and irregular verbs can all end so.
    if (form.endsWith("れば")) verbs += wordIn(form.chopped(2) + "る", {});  // 食べれば, すれば
    for (const GodanTeTaEnding &verb : godanTeTaEndings())
        for (const QString &ending : {verb.te, verb.ta})
            if (form.endsWith(ending))
                verbs += wordIn(form.chopped(ending.size()) + verb.ending, "五段動詞");
    // いく has って and った where other verbs in く have いて and いた.
    if (const auto match = go.match(form); match.hasMatch())
        verbs += wordIn(match.captured(1) + "く", "五段動詞");
    return verbs;
}

QList<SegmentedTerm> possibleVerbs(const QString &form) {
    // Polite endings go first, since たべました also ends in た and would give たべましる.
    const auto polite = verbsOfPoliteForm(form);
    return polite.isEmpty() ? verbsOfPlainForm(form) : polite;
}

QList<SegmentedTerm> possibleWords(const QString &form) {
    // です isn't in `types`, so the word before it gets an empty kind.
    static const QRegularExpression ending("^(..+)(する|だ|です)$");
    static const QHash<QString, QString> types{{"する", "サ変動詞"}, {"だ", "形容動詞"}};
    // The order must depend on the ending alone: `findWholeWord` pairs the words of 降ります (降りる, 降る)
    // with those of おります (おりる, おる) by index if both lists are equally long.
    QList<SegmentedTerm> words = possibleVerbs(form);
    if (const auto match = ending.match(form); match.hasMatch())
        words += wordIn(match.captured(1), types.value(match.captured(2)));
    // すくなかった is from すくない rather than すい
    for (const QString end : {"くない", "くて", "かった", "くなかった"})
        if (form.size() > end.size() && form.endsWith(end))
            words += wordIn(form.chopped(end.size()) + "い", "形容詞");
    if (!readingOfWeekday(form).isEmpty()) words += wordIn(form + "曜日", {});
    return words;
}

QStringList wordsOfForm(const QString &item, const EntriesByItem &entries) {
    QStringList words;
    for (const SegmentedTerm &possible : possibleWords(item)) {
        const auto isSaidSo = [&](const DictionaryResult &entry) {
            return hasPartOfSpeech(entry, possible.pos);
        };
        // Without a kind, as from です or れば, a word passes even if it has no entry; `isRatherForm`
        // looks it up afterwards.
        if (possible.pos.isEmpty() || std::ranges::any_of(entries.value(possible.base), isSaidSo))
            words += possible.base;
    }
    return words;
}

bool isRatherForm(
    const QString &item, const DictionaryResult &entry, const EntriesByItem &entries) {
    const auto isTaughtWord = [&](const QString &word) {
        return word != item && std::ranges::any_of(entries.value(word), isTaught);
    };
    static const QRegularExpression ending(
        "[てでただい]$|ろう$|ながら$");  // むしろ is no form of 蒸す
    // An item with kanji only has to be usual to stand as a word of its own, one in kana has to be
    // taught.
    const bool isKnown = hasKanji(item) ? isUsual(entry) : isTaught(entry);
    return !isKnown && item.contains(ending) &&
        std::ranges::any_of(wordsOfForm(item, entries), isTaughtWord);
}

bool isPoliteVerb(const QString &item, const EntriesByItem &entries) {
    const auto isWord = [](const DictionaryResult &entry) {
        return isUsual(entry) || entry.senses.value(0).partsOfSpeech.contains("expression");
    };
    if (std::ranges::any_of(entries.value(item), isWord)) return false;
    // The kind has to agree too: おきます can be from おく only if a usual entry for that is godan.
    return std::ranges::any_of(verbsOfPoliteForm(item), [&](const SegmentedTerm &verb) {
        return std::ranges::any_of(entries.value(verb.base),
            [&](const auto &entry) { return isUsual(entry) && hasPartOfSpeech(entry, verb.pos); });
    });
}
