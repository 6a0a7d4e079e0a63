#include "korean_text.h"
#include <QRegularExpression>

std::optional<BilingualRow> separateLanguages(const LineBox &row, const KoreanText &text) {
    const double letter = row.height / row.length;
    double before = 0, after = 0, clearest = 0;
    for (const auto &word : text.words) after += word.korean;
    std::optional<BilingualRow> parts;
    for (const auto &[place, blank, korean] : text.words) {
        const auto [least, most] = std::minmax(before, after);
        const double clear = most - least + 2 * blank / letter;
        if (least < 0 && most > 0.15 && blank > 0.2 * letter && clear > clearest) {
            clearest = clear;
            const LineBox first = row.part(0, place * row.length),
                          second = row.part(place * row.length, row.length);
            parts = before < after ? BilingualRow{first, second, false}
                                   : BilingualRow{second, first, true};
        }
        before += korean;
        after -= korean;
    }
    return parts;
}

void replaceKorean(std::vector<OcrLine> &lines, const std::vector<KoreanText> &korean) {
    static const QRegularExpression timeOfDay("^(오전|오후) \\d+:\\d\\d$");  // between messages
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
        const bool isKorean = likely > 0 && (!isLetter || others > 0);
        if (!isKorean && !korean[i].text.contains(timeOfDay)) continue;
        lines[i].text = korean[i].text;
        lines[i].confidence = korean[i].confidence;
        lines[i].unclear.clear();
    }
}
