#include "said_reading.h"
#include "core/japanese.h"
#include <QRegularExpression>

/// A piece of the text and how it may be read: 七時 is ななじ in the dictionary, but said しちじ.
struct Piece {
    QString written;
    QStringList readings;

    /// How much of `kana` it stands for, at the start or the end.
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

    // What is read right at the start and at the end stays as it is written: the voice stresses it
    // better than kana.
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
