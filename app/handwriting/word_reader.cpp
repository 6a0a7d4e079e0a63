#include "word_reader.h"
#include "core/japanese.h"

constexpr float notAWord = 0.6f;

/// A hypothesis for the first strokes: another character appended to a previous hypothesis.
struct WordReader::Reading {
    const Reading *before;
    QChar letter;
    WordTrie::Node place;  // position in the trie, or `nowhere` if no word begins like this
    float scale;           // relative size of the character
    float cost;
    float drawn;  // the part of the cost that is due to how the characters were drawn
    bool operator<(const Reading &other) const { return cost < other.cost; }
    QString text() const { return before ? before->text() + letter : QString(); }
};

WordReader::Reading WordReader::begin() const { return {nullptr, {}, words_.start(), 0, 0, 0}; }

WordReader::Reading WordReader::add(
    const Reading &before, const Candidate &candidate, const CharacterShape &written) const {
    const char16_t letter = candidate.character->letter;
    Reading reading{&before, letter, WordTrie::nowhere,
        float(written.size / candidate.character->shape.size), before.cost + candidate.cost,
        before.drawn + candidate.cost};
    if (before.place) reading.place = words_.after(before.place, letter);
    if (before.place && !reading.place) reading.cost += notAWord;
    // distinguishes ひゃく from ひやく
    if (before.before) reading.cost += 0.3f * std::abs(std::log(reading.scale / before.scale));
    if ((isHiragana(before.letter) && isKatakana(letter)) ||
        (isKatakana(before.letter) && isHiragana(letter)))
        reading.cost += 0.5f;
    return reading;
}

float WordReader::ending(const Reading &whole) const {
    if (!whole.place) return 0;
    const auto word = words_.endingAt(whole.place);
    return word == WordTrie::Common ? 0 : word == WordTrie::Known ? 0.3f : notAWord;
}

QStringList WordReader::read(const QList<InkStroke> &ink) const {
    // no word has so many strokes, and they would take seconds
    if (ink.size() > 200) return {};
    const WrittenLine row(ink), column(ink, true);
    const Result fromLeft = read(row, &KnownCharacters::match),
                 downwards = row.isHigh() ? read(column, &KnownCharacters::match) : Result();
    const bool isColumn = !downwards.texts.isEmpty() &&
        (fromLeft.texts.isEmpty() || downwards.drawn <= fromLeft.drawn);
    const Result &usual = isColumn ? downwards : fromLeft;
    // scribbles would take too long
    const bool areStrokesOdd =
        row.size() <= 60 && usual.drawn > KnownCharacters::usualCost * float(row.size());
    return areStrokesOdd ? read(isColumn ? column : row, &KnownCharacters::matchLook).texts
                         : usual.texts;
}

WordReader::Result WordReader::read(const WrittenLine &line, Match match) const {
    std::vector<std::vector<Reading>> upTo(line.size() + 1);
    upTo[0] = {begin()};
    for (size_t from = 0; from < line.size(); ++from) {
        auto &readings = upTo[from];
        const auto best = readings.begin() + std::min<qsizetype>(40, qsizetype(readings.size()));
        std::partial_sort(readings.begin(), best, readings.end());
        readings.erase(best, readings.end());
        if (readings.empty()) continue;
        for (size_t to = from + 1;
            to <= std::min(line.size(), from + KnownCharacters::maxStrokes) &&
            line.canBeOneCharacter(from, to);
            ++to) {
            if (!line.canSplitBefore(to)) continue;
            const CharacterShape written = line.character(from, to);
            for (const Candidate &candidate : (characters_.*match)(written))
                for (const Reading &before : readings)
                    upTo[to].push_back(add(before, candidate, written));
        }
    }
    auto &whole = upTo.back();
    for (Reading &reading : whole) reading.cost += ending(reading);
    std::sort(whole.begin(), whole.end());
    Result result;
    if (!whole.empty()) result.drawn = whole[0].drawn;
    for (auto at = whole.begin(); at < whole.end() && result.texts.size() < 5; ++at)
        if (const QString text = at->text(); !result.texts.contains(text)) result.texts += text;
    return result;
}
