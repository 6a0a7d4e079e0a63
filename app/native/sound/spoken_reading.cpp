#include "spoken_reading.h"
#include "core/japanese.h"
#include <QRegularExpression>

using Fits = bool (QStringView::*)(QStringView, Qt::CaseSensitivity) const;

namespace {
/// A morpheme with its possible readings: Open JTalk pronounces 七時 as しちじ, though the
/// dictionary says ななじ.
struct Piece {
    QString written;
    QStringList readings;
    qsizetype size = 0;  // of the reading that was found

    /// Finds its reading at the start or end of `kana`.
    bool matches(QStringView kana, Fits fits) {
        const auto found = std::ranges::find_if(readings,
            [&](const QString &reading) { return (kana.*fits)(reading, Qt::CaseSensitive); });
        size = found == readings.end() ? 0 : found->size();
        return size > 0;
    }
    /// Whether kana beside it would change how it is read: 何 is なん, but なに in 何べん.
    bool dependsOnNeighbour() const { return std::ranges::count_if(written, isKanji) == 1; }
};
}  // namespace

static QList<Piece> piecesOf(const QString &analysis) {
    QList<Piece> pieces;
    for (const QString &line : analysis.section("\n\n", 0, 0).split('\n').mid(1)) {
        const QStringList told = line.split(',');
        if (told.size() > 9)
            pieces += {told[0],
                {kataToHira(told[8]).remove(u'’'), kataToHira(told[9]).remove(u'’'),
                    kataToHira(told[0])}};
    }
    return pieces;
}

QString textReadAs(const QString &reading, const QString &text, const QString &analysis) {
    static const QRegularExpression space("\\s");
    const QString shown = QString(reading).remove(space), kana = kataToHira(shown);
    if (std::ranges::any_of(shown, [](QChar letter) {
            return letter.isLetter() && !isHiragana(letter) && !isKatakana(letter);
        }))
        return text;

    // Correctly read text at the start and end stays unchanged, since the voice has better
    // intonation with kanji than with kana.
    QList<Piece> pieces = piecesOf(analysis);
    auto first = pieces.begin(), last = pieces.end();
    qsizetype start = 0, end = kana.size();
    const auto rest = [&] { return QStringView(kana).sliced(start, end - start); };
    for (; first != last && first->matches(rest(), &QStringView::startsWith); ++first)
        start += first->size;
    if (first == last && start == end) return text;
    for (; first != last && std::prev(last)->matches(rest(), &QStringView::endsWith); --last)
        end -= std::prev(last)->size;
    while (first != pieces.begin() && std::prev(first)->dependsOnNeighbour())
        start -= (--first)->size;
    while (last != pieces.end() && last->dependsOnNeighbour()) end += (last++)->size;
    if (start == end) return shown;

    QString spoken = shown.sliced(start, end - start);
    // in hiragana the voice would take it for the particle
    if (spoken.startsWith(u'は') || spoken.startsWith(u'へ')) spoken = hiraToKata(spoken);
    while (first != pieces.begin()) spoken.prepend((--first)->written);
    while (last != pieces.end()) spoken += (last++)->written;
    return spoken;
}
