#include "korean_text.h"
#include <QRegularExpression>

namespace {

/// Where one language follows the other. The place is a part of the length of the row.
struct Change {
    double place, likely;
    bool isKoreanFirst;
};

}  // namespace

static std::vector<Change> changesIn(const KoreanText &text, double letterSize) {
    constexpr double clear = 0.2;
    double before = 0, after = 0;
    for (const auto &letter : text.letters) after += letter.korean;
    std::vector<Change> changes;
    for (const auto &[place, blank, korean, opensBracket, isBehindBracket] : text.letters) {
        const auto [japanese, other] = std::minmax(before, after);
        // a single letter may be a part of a Japanese one, such as コ of コピー
        const double leastBlank = (other > 1.3 ? 0.05 : 0.35) * letterSize;
        // the meaning follows the reading in 学校 [がっこう] 학교
        const bool isMeaning = isBehindBracket && korean > 0 && place > letterSize;
        const bool mayChange = japanese < -clear || (opensBracket && place > letterSize);
        if (isMeaning || (mayChange && other > clear && blank > leastBlank))
            changes.push_back({place,
                other - japanese + 4 * blank / letterSize + 2 * opensBracket + 4 * isMeaning,
                !isMeaning && before > after});
        before += korean;
        after -= korean;
    }
    return changes;
}

std::vector<BilingualRow> separateLanguages(
    const LineBox &row, const std::vector<KoreanText> &texts) {
    constexpr size_t most = 3;
    const double letterSize = row.height / row.length;
    std::vector<Change> changes;
    for (const KoreanText &text : texts) {
        const auto found = changesIn(text, letterSize);
        changes.insert(changes.end(), found.begin(), found.end());
    }
    std::ranges::sort(changes, std::greater(), &Change::likely);
    std::vector<double> places;
    std::vector<BilingualRow> likeliest;
    for (const auto &[place, likely, isKoreanFirst] : changes) {
        const auto isSame = [&](double other) {
            return std::abs(other - place) < 0.3 * letterSize;
        };
        if (likeliest.size() == most || std::ranges::any_of(places, isSame)) continue;
        places.push_back(place);
        const LineBox first = row.part(0, place * row.length),
                      second = row.part(place * row.length, row.length);
        likeliest.push_back(
            isKoreanFirst ? BilingualRow{second, first, true} : BilingualRow{first, second, false});
    }
    return likeliest;
}

void replaceKorean(std::vector<OcrLine> &lines, const std::vector<KoreanText> &korean) {
    static const QRegularExpression hangul("[가-힣]"),
        timeOfDay("^(오전|오후) \\d+:\\d\\d$");  // between messages
    const auto read = lines;
    const auto koreanness = [&](size_t i) { return korean[i].confidence - read[i].confidence; };
    for (size_t i = 0; i < lines.size(); ++i) {
        // A short word may look like one of the other language. The rest of its column tells.
        double others = -0.5;  // Japanese is likelier
        int count = 1;
        for (size_t other = 0; other < lines.size(); ++other) {
            const double apart = std::abs(read[other].box.left() - read[i].box.left());
            if (other == i || apart > read[i].box.height()) continue;
            others += koreanness(other);
            ++count;
        }
        const bool isLetter = korean[i].text.size() == 1;  // 로 looks like 鼻
        const double likely = koreanness(i) + std::max(-0.35, 0.6 * others / count);
        // several letters that are so much clearer in Korean are, whatever stands near them
        const bool isClear =
            korean[i].text.count(hangul) > 1 && korean[i].confidence >= 0.88 && koreanness(i) > 0.1;
        const bool isKorean = isClear || (likely > 0 && (!isLetter || others > 0));
        if (!isKorean && !korean[i].text.contains(timeOfDay)) continue;
        lines[i].text = korean[i].text;
        lines[i].confidence = korean[i].confidence;
        lines[i].unclear.clear();
    }
}
