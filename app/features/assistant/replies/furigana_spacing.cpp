#include "furigana_spacing.h"
#include <QFontMetricsF>

using namespace ReplyFormat;

namespace {

constexpr int longestWord = 24;  // with its joiners

/// Widths of a run of text and of its furigana.
struct TextRun {
    explicit TextRun(const ReplyRun &run) {
        QFont font = run.format.font();
        width = QFontMetricsF(font).horizontalAdvance(run.text.left(longestWord));
        font.setPixelSize(readingSize(font));
        above = QFontMetricsF(font).horizontalAdvance(run.format.stringProperty(Reading));
        endsLine = run.text.contains(QChar::LineSeparator);
    }
    double width, above;
    bool endsLine;
};

/// How far the furigana of a word may overlap the text on one side: by one kana, but never close to
/// other furigana.
double roomBeside(const QList<TextRun> &stretches, qsizetype word, int side, double kana) {
    const auto isWord = [&](qsizetype at) {
        return at >= 0 && at < stretches.size() && stretches[at].above;
    };
    const qsizetype next = word + side;
    const double gap = kana / 3;
    if (isWord(next))
        return std::max((stretches[next].width - stretches[next].above) / 2 - gap, -gap / 2);
    if (!isWord(next + side) || stretches[next].endsLine) return kana;
    return std::clamp((stretches[next].width - gap) / 2, 0., kana);
}

}  // namespace

void addFuriganaSpacing(ReplyRuns &runs) {
    const auto isWord = [](const ReplyRun &run) { return run.format.hasProperty(Reading); };
    if (std::ranges::none_of(runs, isWord)) return;
    const QList<TextRun> stretches(runs.begin(), runs.end());
    for (qsizetype i = runs.size() - 1; i >= 0; --i) {
        ReplyRun &run = runs[i];
        if (!isWord(run)) continue;
        const int kana = readingSize(run.format.font());
        const double room =
            std::min(roomBeside(stretches, i, -1, kana), roomBeside(stretches, i, 1, kana));
        const double longer = stretches[i].above - stretches[i].width - 2 * room;
        if (longer <= 0) continue;
        // every character, also a joiner, is followed by this spacing: so there is twice as much
        // between two letters as on both sides of the word
        run.text.prepend(joiner);
        run.format.setFontLetterSpacingType(QFont::AbsoluteSpacing);
        run.format.setFontLetterSpacing(std::ceil(longer / double(2 * run.text.count(joiner))));
        // allows a line break before the word
        QTextCharFormat plain;
        plain.setFont(run.format.font());
        runs.insert(i, {QString(breakPlace), plain});
    }
}
