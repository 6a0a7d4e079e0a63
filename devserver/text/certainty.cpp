#include "devserver/text/certainty.h"
#include "app/core/japanese.h"
#include <set>

namespace dev {

/// Where a word stands in the original.
struct Certainty::Place {
    const Morpheme &word;
    qsizetype start, end;
    QString kanji;  // until the last that it is written with, if it doesn't stay in kana
};

/// Likelihoods are logarithms, like those of the language model.
constexpr double none = -1, most = 3;

Certainty::Certainty(const QString &text, const UsualText &usual, const QList<qsizetype> &breaks)
    : text_(text), usual_(usual), breaks_(breaks) {
    for (const Morpheme &word : morphemesOf(text, breaks))
        words_[word.start] = word.start + word.written.size();
}

static QString untilKanji(const QString &text) {
    qsizetype size = text.size();
    while (size && !isKanji(text[size - 1])) --size;
    return text.first(size);
}

/// The less of a word there is, the more others sound like it. It is also less likely where MeCab
/// splits the kana otherwise, or where no particle separates it from a noun: も|も|たろう.
bool Certainty::isSure(const Morpheme &word, const Morpheme *before) const {
    static const double needed = 2.6, ifInKana = -0.3, perLetter = 0.5, ifDoubtful = 1.2;
    static const qsizetype longest = 5;
    const QStringList &features = word.features;
    const qsizetype start = usual_.begins[word.start],
                    end = usual_.ends[word.start + word.written.size() - 1];
    if (!std::ranges::all_of(text_.sliced(start, end - start), isHiragana)) return true;
    QString kanji = untilKanji(word.written);
    if (kanji.isEmpty()) kanji = untilKanji(features.value(6));
    if (kanji.isEmpty() && !QStringList{"名詞", "動詞", "形容詞"}.contains(features[0]))
        return true;
    const int doubts = (words_.value(start) != end) +
        (before && !breaks_.contains(start) &&
            (before->features[0] == "接頭詞" ||
                (before->features[0] == "名詞" && before->features[1] != "副詞可能")));
    return marginOf({word, start, end, kanji}) > needed + ifInKana * kanji.isEmpty() -
        perLetter * double(std::min(end - start, longest)) + ifDoubtful * doubts;
}

/// Whether this reading has the word, in whatever spelling, or only its beginning in kanji, such as
/// 朝 of 朝ご飯. But 風 is all of かぜ, and no part of 風邪.
static bool has(
    const Reading &reading, const QString &kanji, qsizetype end, const std::set<qsizetype> &ends) {
    if (!kanji.isEmpty())
        return reading.written.startsWith(kanji) ||
            (reading.end < end && kanji.startsWith(reading.written));
    return ends.contains(reading.end) && (!reading.isParticle || reading.end == end);
}

/// How much likelier the best spelling is than another: かった stays in kana, but may be from 買う
/// or 勝つ, unlike いる, which everybody writes so.
static double marginAmongSpellings(std::vector<const Reading *> same) {
    const Reading &likeliest = *same[0];
    std::erase_if(same, [](const Reading *reading) {
        return reading->isRatherInKana || !hasKanji(reading->written);
    });
    const auto other = std::ranges::find_if(
        same, [&](const Reading *reading) { return reading->written[0] != same[0]->written[0]; });
    if (other == same.end()) return most;
    const bool isUsual = likeliest.isEveryday && !hasKanji(likeliest.written);
    return (isUsual ? likeliest : *same[0]).likelihood - (*other)->likelihood;
}

/// Whether this has the same word: あとで has 後, and にほんご 日本.
static bool isVariant(const Reading &other, const Reading &best, qsizetype start, qsizetype end) {
    const bool isInKana = isKana(other.written) && !other.isParticle && end - start > 1,
               isAsLong = other.end == best.end,
               isLonger = other.end >= end && other.written.size() > 2;
    return (other.end > end && other.written.contains(best.written)) ||
        (other.start == start &&
            ((isInKana && (isAsLong || isLonger)) || (other.isRatherInKana && isAsLong)));
}

/// How much likelier the word is than any other.
double Certainty::marginOf(const Place &place) const {
    static const size_t rivals = 4;
    const auto &[word, start, end, kanji] = place;
    const QString &base = word.features.value(6);
    std::set<qsizetype> ends{end};  // also that of the stem
    if (word.features[0] == "動詞" || word.features[0] == "形容詞") {
        const auto kana = QStringView(text_).sliced(start, end - start);
        ends.insert(start + (std::ranges::mismatch(kana, base).in1 - kana.begin()));
        ends.insert(std::min(end, start + base.size() - 1));
    }
    std::vector<const Reading *> same, others;
    for (const Reading &reading : usual_.readings) {
        if (reading.start > start || reading.end <= start) continue;
        const bool isSame = reading.start == start && has(reading, kanji, end, ends);
        (isSame ? same : others).push_back(&reading);
    }
    if (same.empty()) return end - start < 4 ? none : most;
    const auto isLikelier = [](const Reading *a, const Reading *b) {
        return a->likelihood > b->likelihood;
    };
    std::ranges::sort(same, isLikelier);
    std::ranges::sort(others, isLikelier);
    const Reading &best = *same[0];
    double margin = most;

    if (kanji.isEmpty()) margin = std::min(margin, marginAmongSpellings(same));
    std::erase_if(
        others, [&](const Reading *other) { return isVariant(*other, best, start, end); });
    if (others.size() > rivals) others.resize(rivals);
    for (const Reading *other : others) {
        static const double perLikelihood = 3200, mostOfCost = 1;
        const int cost = costOf(*other);
        if (cost == 0 && !kanji.isEmpty())
            continue;  // the same letters, of which MeCab has made this word
        margin = std::min(margin,
            best.likelihood - other->likelihood +
                std::clamp(cost / perLikelihood, -mostOfCost, mostOfCost));
    }
    return std::max(margin, none);
}

/// By how much the text costs more with the other word.
int Certainty::costOf(const Reading &other) const {
    static const qsizetype context = 8;
    const qsizetype first =
                        std::ranges::upper_bound(usual_.ends, other.start) - usual_.ends.begin(),
                    last =
                        std::ranges::lower_bound(usual_.begins, other.end) - usual_.begins.begin(),
                    from = std::max(first - context, qsizetype(0));
    const auto kana = [&](qsizetype start, qsizetype end) {
        return start < end ? text_.sliced(start, end - start) : QString();
    };
    const QString before = usual_.text.sliced(from, first - from),
                  after = usual_.text.mid(last, context);
    return dev::costOf(before + kana(usual_.begins[first], other.start) + other.written +
               kana(other.end, usual_.ends[last - 1]) + after) -
        dev::costOf(usual_.text.mid(from, last - from + context));
}

}  // namespace dev
