#include "spoken_reading.h"
#include "core/japanese.h"
#include <QRegularExpression>

/// A morpheme with its possible readings: Open JTalk pronounces 七時 as しちじ, though the
/// dictionary says ななじ.
struct Piece {
    QString written;
    QStringList readings;

    /// The number of characters at the start or end of `kana` that match this morpheme.
    qsizetype share(
        QStringView kana, bool (QStringView::*fits)(QStringView, Qt::CaseSensitivity) const) const {
        const auto found = std::ranges::find_if(readings,
            [&](const QString &reading) { return (kana.*fits)(reading, Qt::CaseSensitive); });
        return found == readings.end() ? 0 : found->size();
    }
};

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
    const QList<Piece> pieces = piecesOf(analysis);
    QStringView rest = kana;
    QString before, after;
    auto first = pieces.begin(), last = pieces.end();
    for (qsizetype size; first != last && (size = first->share(rest, &QStringView::startsWith));
        rest = rest.mid(size))
        before += first++->written;
    if (first == last && rest.isEmpty()) return text;
    for (qsizetype size;
        first != last && (size = std::prev(last)->share(rest, &QStringView::endsWith));
        rest.chop(size))
        after.prepend((--last)->written);
    return rest.isEmpty()
        ? shown
        : before + shown.mid(rest.begin() - QStringView(kana).begin(), rest.size()) + after;
}
