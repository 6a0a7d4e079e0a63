#include "matching_entries.h"
#include "core/japanese.h"
#include "domain/practice/jlpt_level.h"
#include "entry_texts.h"

static QString kanaOf(const QString &text) { return kataToHira(nfkc(text)); }

static bool isWritten(const JapaneseForm &form, const QString &term) {
    return nfkc(form.word.value_or(form.reading)) == term;
}

static bool isAffix(const DictionaryResult &entry) {
    const QString part = entry.senses.value(0).partsOfSpeech.value(0);
    return part.startsWith("pref") || part.startsWith("suf");
}

static bool isVerb(const QString &pos) { return pos == "動詞" || pos.endsWith("段動詞"); }

/// Whether both inflect or neither does: かえった can be 帰る, but not 蛙.
static bool fits(const DictionaryResult &entry, const SegmentedTerm &term) {
    const auto isInKanji = [](const JapaneseForm &form) {
        return form.word && hasKanji(*form.word);
    };
    const QString kana = kanaOf(term.base);
    const auto hasEnding = [&](const JapaneseForm &form) {
        return form.word && form.word->back() == kana.back();
    };
    const QString verbs = "うくぐすつぬぶむる";
    if (std::ranges::none_of(entry.japanese, isInKanji)) return true;
    if (isVerb(term.pos) || term.pos == "形容詞")
        return std::ranges::any_of(entry.japanese, hasEnding);
    return term.pos != "名詞" || !verbs.contains(kana.back()) ||
        std::ranges::none_of(entry.japanese, hasEnding);
}

/// Whether it is called so or, as "int" for "interjection", in short.
static bool isCalled(const QString &part, const QString &name) {
    return part.startsWith(name) && part != "intransitive";
}

/// Whether the part of speech matches, where it distinguishes words.
static bool hasPartOfSpeech(const DictionarySense &sense, const QString &pos) {
    static const QHash<QString, QStringList> names{{"副詞", {"adv"}}, {"接続詞", {"conj"}},
        {"感動詞", {"int"}}, {"代名詞", {"pronoun", "pn"}}, {"連体詞", {"pre-noun", "adj-pn"}},
        {"五段動詞", {"godan", "v5"}}, {"一段動詞", {"ichidan", "v1"}},
        {"カ変動詞", {"kuru", "vk"}}, {"サ変動詞", {"suru", "vs"}}, {"形容詞", {"i-adj", "adj-i"}},
        {"形容動詞", {"na-adj", "adj-na", "no-adj", "adj-no"}}, {"接尾", {"suf", "n-suf"}},
        {"助数詞", {"counter", "ctr"}}};
    return std::ranges::any_of(sense.partsOfSpeech, [&](const QString &part) {
        return std::ranges::any_of(
            names[pos], [&](const QString &name) { return isCalled(part, name); });
    });
}

QString typeOfVerb(const QString &base, const QString &written) {
    if (!base.endsWith("る") || written.isEmpty()) return "動詞";
    if (written.size() < base.size()) return "一段動詞";
    return QString("らりっ").contains(written.back()) ? "五段動詞" : "動詞";  // なめんな
}

bool hasPartOfSpeech(const DictionaryResult &entry, const QString &pos) {
    return std::ranges::any_of(
        entry.senses, [&](const DictionarySense &sense) { return hasPartOfSpeech(sense, pos); });
}

static bool isSuffix(const QString &pos) { return pos == "接尾" || pos == "助数詞"; }

/// A greeting, an exclamation or a phrase.
static bool isUtterance(const DictionarySense &sense) {
    return std::ranges::any_of(sense.partsOfSpeech,
        [](const QString &part) { return isCalled(part, "int") || isCalled(part, "exp"); });
}

/// Puts this meaning first. The Korean one is of the whole entry, also of what else is said.
static void putFirst(DictionaryResult &entry, QList<DictionarySense>::iterator sense) {
    if (isUtterance(*sense) != isUtterance(entry.senses[0]))
        std::swap(sense->koreanDefinitions, entry.senses[0].koreanDefinitions);
    std::rotate(entry.senses.begin(), sense, sense + 1);
}

/// Puts the meaning as a suffix, adverb or conjunction first: 日 in 25日 isn't Sunday, 中 in 会議中
/// not medium, and いっぱい as an adverb no cupful. The main meaning stays beside that of a
/// counter: 本 in 1本 is also a book.
static void preferSense(DictionaryResult &entry, const QString &pos) {
    const auto sense = std::ranges::find_if(entry.senses, [&](const DictionarySense &sense) {
        return hasPartOfSpeech(sense, pos) && !sense.partsOfSpeech.contains("prefix");
    });
    if (sense == entry.senses.end()) return;
    const DictionarySense main = entry.senses[0];
    const bool isOther = sense != entry.senses.begin();
    putFirst(entry, sense);
    if (pos != "助数詞" || !isOther) return;
    DictionarySense &counter = entry.senses[0];
    counter.englishDefinitions = counter.englishDefinitions.mid(0, 1) + main.englishDefinitions;
    if (main.koreanDefinitions)
        counter.koreanDefinitions =
            counter.koreanDefinitions.value_or(QStringList()) + *main.koreanDefinitions;
}

/// Puts the meaning of what is said first, such as "good night" for おやすみ, unless the text
/// speaks of it: 明日はお休みです.
static void preferSaid(DictionaryResult &entry, bool wantsSaid) {
    const auto fits = [&](const DictionarySense &sense) { return isUtterance(sense) == wantsSaid; };
    const auto sense = std::ranges::find_if(entry.senses, fits);
    if (sense != entry.senses.end()) putFirst(entry, sense);
}

/// How much it tells that an entry is usually written in the kana of the text.
static int weightOfKana(const DictionaryResult &entry, bool isInKatakana) {
    const bool isLoanword = std::ranges::all_of(entry.japanese[0].reading, isKatakana);
    if (isInKatakana && isLoanword && isUsual(entry))
        return isTaught(entry) ? 12 : 5;            // ジム isn't 事務, but モノ 物
    if (isInKatakana && isTaught(entry)) return 6;  // ハチ is 蜂, not 八
    return isUsual(entry) ? 2 : 1;                  // さっき isn't 殺気
}

static bool isUsuallyWritten(const DictionaryResult &entry, const QString &kana) {
    const JapaneseForm &form = entry.japanese[0];
    const bool isOther =  // ママ isn't まま
        std::ranges::all_of(form.reading, isKatakana) && std::ranges::none_of(kana, isKatakana);
    return (!form.word && !isOther) || isWritten(form, kana);
}

/// Whether it sounds like what it means, such as ゴロゴロ.
static bool isSaidTwice(const QString &kana) {
    return kana.size() > 2 && kana == kana.first(kana.size() / 2).repeated(2);
}

constexpr double perLevel = 1.5;

/// How likely a term in kana is this word, rather than another that sounds alike.
static double likelihood(const DictionaryResult &entry, const SegmentedTerm &term) {
    const bool isCry = term.pos == "感動詞", isSure = isCry || term.pos == "サ変動詞",
               isClear = term.pos.endsWith("段動詞") ||
        QStringList{"代名詞", "連体詞", "形容動詞"}.contains(term.pos),
               isInKatakana = std::ranges::all_of(term.base, isKatakana);
    double sum = perLevel * parseJlpt(entry.jlpt).value_or(0);  // あと is 後, N5, not 跡, N2
    if (fits(entry, term)) sum += 10;                           // かえった is 帰る, not 蛙
    // いつか as an adverb isn't 五日; きた is from 着る, however common 切る is; おや！ isn't 親,
    // そなた no sonata, and ある日 no day that exists; はいはいする crawls rather than says yes
    if (hasPartOfSpeech(entry, term.pos)) sum += isSure ? 30 : isClear ? 10 : 3;
    if (isTaught(entry)) sum += 6;  // other levels are estimates: きかい is 機会, not 奇怪
    if (isSaidTwice(term.base) && !hasKanji(ownTerm(entry))) sum += 8;  // ごくごく isn't 極々
    if (isAffix(entry)) sum -= 8;                                       // さん is 三, not ～さん
    if (!isCry && isUtterance(entry.senses.value(0))) sum -= 3;         // いえ is 家, not "no"
    if (isUsuallyWritten(entry, term.base)) sum += weightOfKana(entry, isInKatakana);
    return sum;
}

/// The most likely of several words with the same kana, and those that are hardly less so. Empty if
/// none is common: びく is rarely the fishing basket.
static QList<DictionaryResult> likeliest(
    SegmentedTerm term, QList<DictionaryResult> sounding, double margin) {
    if (std::ranges::all_of(term.base, isKatakana) && isVerb(term.pos))
        term.pos = "名詞";  // カエル isn't 帰る
    sounding.removeIf([&](const DictionaryResult &entry) {
        const bool isInKana = isUsuallyWritten(entry, term.base);
        if (term.pos == "感動詞" && std::ranges::none_of(entry.senses, isUtterance))
            return !isInKana || !isTaught(entry);  // よう！ is no 用, but どうぞ an adverb
        return term.base.size() < 3 && !isUsual(entry) && !isInKana;
    });
    const auto isWrittenSo = [&](const DictionaryResult &entry) {
        return isUsuallyWritten(entry, term.base);
    };
    const bool hasLoanword = std::ranges::all_of(term.base, isKatakana) &&
        std::ranges::any_of(sounding,
            [&](const DictionaryResult &entry) { return isUsual(entry) && isWrittenSo(entry); });
    if (hasLoanword)
        sounding.removeIf([&](const DictionaryResult &entry) {  // コク isn't 石
            return !isTaught(entry) && !isWrittenSo(entry);
        });
    if (sounding.isEmpty()) return {};
    const auto likelihoodOf = [&](const DictionaryResult &entry) {
        return likelihood(entry, term);
    };
    const double most = std::ranges::max(sounding | std::views::transform(likelihoodOf));
    sounding.removeIf(
        [&](const DictionaryResult &entry) { return likelihoodOf(entry) < most - margin; });
    return sounding;
}

/// Those that are written or read like the term, each with this form and the sense that fits first.
static QList<DictionaryResult> entriesFor(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries) {
    const auto isWrittenSo = [&](const JapaneseForm &form) { return isWritten(form, term.base); };
    const auto isReadSo = [&](const JapaneseForm &form) {
        return kanaOf(form.reading) == kanaOf(term.reading);
    };
    QList<DictionaryResult> found;
    for (DictionaryResult entry : entries) {
        const auto isGiven = [&](const JapaneseForm &form) {
            return isWrittenSo(form) && (isReadSo(form) || !term.isReadingGiven);
        };
        auto form = std::ranges::find_if(entry.japanese, isGiven);
        if (form == entry.japanese.end()) form = std::ranges::find_if(entry.japanese, isWrittenSo);
        if (form == entry.japanese.end() && !hasKanji(term.base))
            form = std::ranges::find_if(entry.japanese, isReadSo);
        if (form == entry.japanese.end()) continue;
        std::rotate(entry.japanese.begin(), form, form + 1);
        const bool isUsedSo =
            QStringList{"副詞", "接続詞", "形容動詞", "サ変動詞"}.contains(term.pos);
        if (isSuffix(term.pos) ||
            (isUsedSo && (!isTaught(entry) || isUtterance(entry.senses.value(0)))))
            preferSense(entry, term.pos);
        if (QStringList{"感動詞", "名詞", "サ変動詞"}.contains(term.pos))
            preferSaid(entry, term.pos == "感動詞");
        found += entry;
    }
    return found;
}

QList<DictionaryResult> likeliestEntries(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries, int levels) {
    return likeliest(term, entriesFor(term, entries), perLevel * levels);
}

QList<DictionaryResult> matchingEntries(
    const SegmentedTerm &term, const QList<DictionaryResult> &entries) {
    if (!hasKanji(term.base)) return likeliestEntries(term, entries).mid(0, 1);
    const auto isReadSo = [&](const DictionaryResult &entry) {
        return kanaOf(entry.japanese[0].reading) == kanaOf(term.reading);
    };
    QList<DictionaryResult> found = entriesFor(term, entries);
    const auto isKnown = [](const auto &entry) { return isUsual(entry) || isTaught(entry); };
    if (term.pos.isEmpty()) {  // a text of its own: 立て！ is from 立つ, but a list has 時 じ
        QList<DictionaryResult> words = found;
        words.removeIf([&](const DictionaryResult &entry) {
            return isAffix(entry) && !(term.isReadingGiven && isReadSo(entry));
        });
        // 両 is りょう, as in compounds, rather than りゃん
        if (std::ranges::any_of(words, isKnown) || std::ranges::none_of(found, isKnown))
            found = words;
    }
    QList<DictionaryResult> read = found;
    read.removeIf(std::not_fn(isReadSo));
    const bool isReadingSure = term.isReadingGiven || isSuffix(term.pos);
    // both the text and the dictionary say 手取り [てどり], though only [てとり], a wrestler, is
    // common
    const bool isFirst = !read.isEmpty() && isReadSo(found[0]);
    if (std::ranges::any_of(read, isKnown) || isFirst || (isReadingSure && !read.isEmpty()))
        return read;
    // 街 is a word, though its suffix is more common
    const auto isUsualWord = [](const auto &entry) { return isUsual(entry) && !isAffix(entry); };
    if (std::ranges::none_of(found, isUsualWord)) return read.isEmpty() ? found : read;
    found.removeIf(std::not_fn(isKnown));  // more likely recognition errors
    return found;
}
