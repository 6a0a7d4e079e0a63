#include "known_characters.h"
#include "drawn_characters.h"
#include <algorithm>
#include <string_view>

constexpr float never = 1e9f;

KnownCharacters::KnownCharacters(const QString &file) {
    for (const auto &[letter, rarity, strokes] : drawnCharacters(file))
        byStrokes_[strokes.size()].push_back({letter, rarity, CharacterShape(strokes)});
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

/// Groups of characters that learners confuse.
constexpr std::u16string_view lookAlikes[] = {u"未末", u"土士", u"シツ", u"ソン", u"人入", u"日曰",
    u"天夫矢失", u"牛午", u"千干", u"刀力", u"大犬太", u"木本", u"王玉", u"石右", u"問間", u"水氷",
    u"休体", u"侍待持特", u"日目白自", u"令今", u"往住", u"困因", u"田由甲申", u"昔音", u"考老",
    u"徴微", u"遺遣", u"貝見", u"網綱", u"縁緑", u"科料", u"万方", u"鳥烏", u"雷電", u"予矛",
    u"輪輸"};

/// Keeps only the best match of each group, even if another one fits the word better: a mistake
/// must not be corrected to the right answer.
static void separateLookAlikes(std::vector<Candidate> &candidates, const CharacterShape &written) {
    for (const std::u16string_view alike : lookAlikes) {
        const auto end = std::partition(
            candidates.begin(), candidates.end(), [alike](const Candidate &candidate) {
                return alike.find(candidate.character->letter) == alike.npos;
            });
        const auto cost = [&](const Candidate &candidate) {
            return candidate.character->rarity +
                compare(written, candidate.character->shape, strictDistance);
        };
        const auto best = std::min_element(end, candidates.end(),
            [&](const Candidate &one, const Candidate &other) { return cost(one) < cost(other); });
        if (best == candidates.end()) continue;
        *end = *best;
        candidates.erase(end + 1, candidates.end());
    }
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
    separateLookAlikes(best, written);
    return best;
}
