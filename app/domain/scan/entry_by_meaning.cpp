#include "entry_by_meaning.h"
#include "core/japanese.h"
#include "domain/practice/jlpt_level.h"
#include "entry_texts.h"
#include <QRegularExpression>

static Meaning meaningOf(const QString &text) {
    Meaning meaning{.words = text.toLower().replace('-', ' ').trimmed()};  // "-years-old"
    const qsizetype open = meaning.words.indexOf('('), close = meaning.words.lastIndexOf(')');
    if (open >= 0 && close > open) {
        meaning.remark = meaning.words.sliced(open + 1, close - open - 1);
        meaning.words = meaning.words.remove(open, close - open + 1).trimmed();
    }
    for (const char *article : {"to ", "a ", "an ", "the "})
        if (meaning.words.startsWith(QLatin1String(article)))
            meaning.words.remove(0, qsizetype(qstrlen(article)));
    while (!meaning.words.isEmpty() && !meaning.words.back().isLetterOrNumber())
        meaning.words.chop(1);
    return meaning;
}

QList<Meaning> meaningsIn(const QString &text) {
    static const QRegularExpression pattern(  // "(water) boils", and "to take (a photo)"
        "(\\(\\p{L}[^()]*\\) *)?\\p{L}[^,;:/=|·、()]*(\\([^)]*\\))?"),
        other(QString("[%1]+|\\[\\p{Hangul}{1,2}\\]").arg(readableRange));  // [동]
    QList<Meaning> meanings;
    for (const auto &match : pattern.globalMatch(QString(text).replace(other, ";")))
        meanings += meaningOf(match.captured());
    meanings.removeIf([](const Meaning &meaning) { return meaning.words.isEmpty(); });
    return meanings;
}

namespace {

/// Without endings of English verbs and plurals: "water boils" has "boil", and "like" is "liked".
/// To "go in" is also to "go into".
QString withoutEndings(QString text) {
    static const QRegularExpression plural("(?<=[a-z]{2}[^\\W\\dsiu])s\\b"),
        past("(?<=[a-z]{2}[^\\W\\daeiou])(e|ed)\\b"), into("(?<=\\b(in|on))to\\b");
    return text.remove(plural).remove(past).remove(into);
}

/// Whether the text has these words, and not only as a part of others. Any text may have small
/// ones: the speaker in "A: もう食べた？" means none that is "the cry of a baby".
bool hasWords(const QString &text, const QString &words) {
    static const QStringList small{
        "a", "i", "an", "the", "to", "of", "in", "on", "at", "by", "for", "and", "or", "one", "be"};
    if (small.contains(words)) return false;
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
    static const QHash<QString, QStringList> synonyms{
        {"photo", {"picture"}}, {"thing", {"object", "touch"}}};
    for (const auto &match : pattern.globalMatch(remark)) {
        const QString word = match.captured();
        for (const QString &same : QStringList{word} + synonyms.value(word))
            if (text.words.contains(same) || text.remark.contains(same)) return true;
    }
    return false;
}

/// Where an entry has a meaning, and how far that is from being its first one.
struct FoundMeaning {
    int distance;
    int order = 0;  // among synonyms
    qsizetype sense = 0, place = 0;
    bool isKorean = false;
};

/// Where an entry means this. None if it doesn't. The order of synonyms hardly counts, and not at
/// all for everyday words: かえる, "to come back", is 帰る rather than the rarer 返る. In Korean,
/// it has few, and their number tells: 울다 alone is 泣く rather than 鳴く, 울다 or 짖다.
std::optional<FoundMeaning> findMeaning(
    const DictionaryResult &entry, const Meaning &wanted, qsizetype count) {
    std::optional<FoundMeaning> nearest;
    const QString wantedWords = withoutEndings(wanted.words);
    const bool isEveryday = entry.jlpt.contains("jlpt-n5") || entry.jlpt.contains("jlpt-n4");
    const auto compare = [&](const QStringList &definitions, qsizetype sense, bool isKorean) {
        const bool isOther = isKorean && definitions.size() != count;
        for (qsizetype place = 0; place < definitions.size(); ++place) {
            const Meaning meaning = meaningOf(definitions[place]);
            const bool isSame = meaning.words == wanted.words;
            const QString words = withoutEndings(meaning.words);
            const bool isLike = hasWords(wantedWords, words) || hasWords(words, wantedWords) ||
                hasWords(meaning.remark, wanted.words);  // 降る, "to fall (e.g. rain)"
            if (meaning.words.isEmpty() || !isLike) continue;
            const int remark = meaning.remark.isEmpty() ? 0
                : hasRemark(wanted, meaning.remark)     ? -5
                                                        : 5;
            const int distance = 10 * int(sense) + remark + (isSame ? 0 : 30),
                      order = (place > 0 && !isEveryday) + isOther;
            if (!nearest ||
                std::pair(distance, order) < std::pair(nearest->distance, nearest->order))
                nearest = {distance, order, sense, place, isKorean};
        }
    };
    for (qsizetype sense = 0; sense < entry.senses.size(); ++sense) {
        compare(entry.senses[sense].englishDefinitions, sense, false);
        compare(entry.senses[sense].koreanDefinitions.value_or(QStringList()), sense, true);
    }
    if (nearest && !isUsual(entry)) nearest->distance += 40;
    return nearest;
}

/// Korean meanings are those of the whole entry, unless the sense has its own.
DictionaryResult withFirst(const FoundMeaning &found, DictionaryResult entry) {
    const auto toFront = [](auto &list, qsizetype place) {
        std::rotate(list.begin(), list.begin() + place, list.begin() + place + 1);
    };
    DictionarySense &sense = entry.senses[found.sense];
    toFront(found.isKorean ? *sense.koreanDefinitions : sense.englishDefinitions, found.place);
    if (!sense.koreanDefinitions)
        std::swap(sense.koreanDefinitions, entry.senses[0].koreanDefinitions);
    toFront(entry.senses, found.sense);
    return entry;
}

}  // namespace

std::optional<DictionaryResult> entryByMeaning(
    const QString &text, const QList<DictionaryResult> &entries, const EntriesByItem &known) {
    constexpr int ofFirstFound = 25;
    std::optional<DictionaryResult> nearest;
    std::optional<std::tuple<int, bool, int, int>> least;
    const auto meanings = meaningsIn(text);
    for (const Meaning &meaning : meanings) {
        const auto meant = known.value(meaning.words);
        for (const DictionaryResult &entry : entries) {
            const auto found = findMeaning(entry, meaning, meanings.size());
            const auto place =
                std::ranges::find(meant, entry.id, &DictionaryResult::id) - meant.begin();
            if (!found && place == meant.size()) continue;
            // learners know the taught one of those that mean the same: 貼る rather than 張る
            const std::tuple distance(found ? found->distance : ofFirstFound + int(place),
                !isTaught(entry), found ? found->order : 0, -parseJlpt(entry.jlpt).value_or(0));
            if (least && distance >= *least) continue;
            least = distance;
            nearest = found ? withFirst(*found, entry) : entry;
        }
    }
    return nearest;
}

bool haveSameMeaning(const DictionaryResult &entry, const DictionarySense &other) {
    const auto meaningsOf = [](const DictionarySense &sense) {
        QSet<QString> meanings;
        for (const QString &definition :
            sense.englishDefinitions + sense.koreanDefinitions.value_or(QStringList()))
            meanings += withoutEndings(meaningOf(definition).words);
        return meanings;
    };
    const auto wanted = meaningsOf(other);
    return std::ranges::any_of(entry.senses,
        [&](const DictionarySense &sense) { return meaningsOf(sense).intersects(wanted); });
}

DictionaryResult withMeaningFirst(const QString &text, const DictionaryResult &entry) {
    auto found = entryByMeaning(text, {entry}, {});
    if (!found) return entry;
    const QString main = entry.senses[0].englishDefinitions.value(0);
    QStringList &shown = found->senses[0].englishDefinitions;
    if (!shown.contains(main)) shown.insert(qMin(1, shown.size()), main);
    return *found;
}

DictionaryResult withMeaningShown(const QString &text, const DictionaryResult &entry) {
    auto found = withMeaningFirst(text, entry);
    if (found.senses.isEmpty()) return found;
    const QStringList &main = entry.senses[0].englishDefinitions;
    QStringList &shown = found.senses[0].englishDefinitions;
    if (!shown.isEmpty() && !main.isEmpty() && !main.contains(shown[0]))
        shown = {main[0], shown[0]};
    return found;
}
