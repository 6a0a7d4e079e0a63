#include "known_characters.h"
#include "core/japanese.h"
#include "drawn_characters.h"
#include <algorithm>

constexpr float never = 1e9f;

KnownCharacters::KnownCharacters(const QString &file) {
    for (const auto &[letter, rarity, strokes] : drawnCharacters(file)) {
        const CharacterShape shape(strokes);
        byStrokes_[strokes.size()].push_back({letter, rarity, shape, CharacterLook(shape)});
    }
}

/// Preselects candidates by comparing each stroke only with the one at the same relative position.
/// The distance of a single stroke is capped, so that one outlier doesn't exclude a character.
std::vector<const KnownCharacter *> KnownCharacters::resembling(
    const CharacterShape &written) const {
    const int strokes = int(written.strokes.size()), more = strokes < 3 ? 1 : strokes > 12 ? 3 : 2;
    std::vector<std::pair<float, const KnownCharacter *>> found;
    for (int count = std::max(1, strokes - more);
        count <= std::min(int(maxStrokes), strokes + more); ++count) {
        std::vector<size_t> partner(strokes);
        for (int i = 1; i < strokes; ++i)
            partner[i] = size_t(std::lround(double(i) * (count - 1) / (strokes - 1)));
        for (const KnownCharacter &known : byStrokes_[count]) {
            float cost = known.rarity + 0.1f * float(std::abs(count - strokes));
            for (int i = 0; i < strokes; ++i)
                cost +=
                    std::min(0.3f, distance(written.strokes[i], known.shape.strokes[partner[i]]));
            found.push_back({cost, &known});
        }
    }
    const auto end = found.begin() + std::min<qsizetype>(250, qsizetype(found.size()));
    std::partial_sort(found.begin(), end, found.end());
    std::vector<const KnownCharacter *> best;
    std::transform(
        found.begin(), end, std::back_inserter(best), [](const auto &each) { return each.second; });
    return best;
}

/// Minimum cost of aligning both stroke sequences, by dynamic programming. Allows connected strokes
/// on either side, and swapped neighbours.
template <class Distance>
static float compare(const CharacterShape &written, const CharacterShape &known, Distance distance,
    float limit = never) {
    const int rows = int(written.strokes.size()), columns = int(known.strokes.size()),
              reach = 2 + std::abs(rows - columns);
    // Costs by number of known strokes, for the current number of written strokes and the two
    // before it.
    std::array<std::array<float, KnownCharacters::maxStrokes + 1>, 3> costs;
    for (auto &row : costs) row.fill(never);
    costs[0][0] = 0;
    float least = 0;
    for (int i = 1; i <= rows; ++i) {
        auto &row = costs[i % 3], &before = costs[(i + 2) % 3], &earlier = costs[(i + 1) % 3];
        row.fill(never);
        const float leastBefore = std::exchange(least, never);
        for (int j = std::max(1, i - reach); j <= std::min(columns, i + reach); ++j) {
            float &cost = row[j];
            const auto offer = [&cost, limit](float base, auto more) {
                if (base < std::min(cost, limit)) cost = std::min(cost, base + more());
            };
            offer(before[j - 1],
                [&] { return distance(written.strokes[i - 1], known.strokes[j - 1]); });
            if (j > 1)
                offer(before[j - 2] + 0.06f,
                    [&] { return 1.2f * distance(written.strokes[i - 1], known.joined[j - 2]); });
            if (i > 1)
                offer(earlier[j - 1] + 0.06f,
                    [&] { return 2 * distance(written.joined[i - 2], known.strokes[j - 1]); });
            if (i > 1 && j > 1)
                offer(earlier[j - 2] + 0.2f, [&] {
                    return distance(written.strokes[i - 2], known.strokes[j - 1]) +
                        distance(written.strokes[i - 1], known.strokes[j - 2]);
                });
            least = std::min(least, cost);
        }
        if (std::min(least, leastBefore) > limit) return never;
    }
    return costs[rows % 3][columns];
}

/// Drops characters that fit clearly worse than the best one. The dictionary then only decides
/// between similar shapes, and doesn't correct 憎やす to 増やす.
static std::vector<Candidate> bestShapes(
    const std::vector<Candidate> &candidates, const CharacterShape &written) {
    constexpr float similar = 0.12f;
    // separately for each script, since only the word tells 工 from エ
    const auto script = [](const Candidate &candidate) {
        const QChar letter = candidate.character->letter;
        return isHiragana(letter) ? 0 : isKatakana(letter) ? 1 : 2;
    };
    std::array least{never, never, never};
    std::vector<float> costs;
    for (const Candidate &candidate : candidates) {
        costs.push_back(compare(written, candidate.character->shape, strictDistance));
        least[script(candidate)] = std::min(least[script(candidate)], costs.back());
    }
    std::vector<Candidate> best;
    for (size_t i = 0; i < candidates.size(); ++i)
        if (costs[i] <= least[script(candidates[i])] + similar) best.push_back(candidates[i]);
    return best;
}

std::vector<Candidate> KnownCharacters::match(const CharacterShape &written) const {
    constexpr size_t most = 40;
    std::vector<Candidate> best;
    for (const KnownCharacter *known : resembling(written)) {
        const float limit = best.size() < most ? never : best.back().cost;
        const float cost =
            known->rarity + compare(written, known->shape, distance, limit - known->rarity);
        if (cost >= limit) continue;
        if (best.size() == most) best.pop_back();
        best.insert(std::find_if(best.begin(), best.end(),
                        [cost](const Candidate &candidate) { return candidate.cost > cost; }),
            {known, cost});
    }
    return bestShapes(best, written);
}

std::vector<Candidate> KnownCharacters::matchLook(const CharacterShape &written) const {
    std::vector<Candidate> found = match(written), alike;
    if (!found.empty() && found[0].cost <= usualCost * float(written.strokes.size())) return found;
    const CharacterLook look(written);
    for (Candidate &candidate : found)
        candidate.cost += 2 * std::max(0.0f, distance(look, candidate.character->look) - 0.5f);
    for (const auto &characters : byStrokes_)
        for (const KnownCharacter &known : characters)
            alike.push_back({&known, known.rarity + 0.1f + 1.5f * distance(look, known.look)});
    const auto end = alike.begin() + std::min<qsizetype>(10, qsizetype(alike.size()));
    std::partial_sort(alike.begin(), end, alike.end(),
        [](const Candidate &one, const Candidate &other) { return one.cost < other.cost; });
    found.insert(found.end(), alike.begin(), end);
    return found;
}
