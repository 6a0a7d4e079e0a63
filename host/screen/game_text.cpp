#include "game_text.h"
#include "core/japanese.h"
#include <QRegularExpression>

QString gameTextKey(const QString &text) {
    static const QString japanese = QString("[ぁ-ゖァ-ヺ々ー、。！？「」") + kanjiRange + "]";
    static const QRegularExpression gaps("(?<=" + japanese + ")\\s+(?=" + japanese + ")");
    return plainLetters(text).remove(gaps).trimmed();
}

namespace {

using Row = QList<ReadLine>;

bool sharesRow(const QRectF &a, const QRectF &b) {
    return std::abs(a.center().y() - b.center().y()) <= 0.3 * std::min(a.height(), b.height());
}

bool isAsHigh(const QRectF &a, const QRectF &b) {
    return 0.7 * std::max(a.height(), b.height()) <= std::min(a.height(), b.height());
}

QList<Row> rowsOf(QList<ReadLine> lines) {
    std::ranges::sort(lines, {},
        [](const ReadLine &line) { return std::pair(line.box.center().y(), line.box.left()); });
    QList<Row> rows;
    for (const ReadLine &line : lines) {
        const auto row = std::ranges::find_if(rows, [&](const Row &row) {
            return isAsHigh(row[0].box, line.box) && sharesRow(row[0].box, line.box);
        });
        if (row == rows.end()) rows += Row{line};
        else *row += line;
    }
    for (Row &row : rows)
        std::ranges::sort(row, {}, [](const ReadLine &line) { return line.box.left(); });
    return rows;
}

bool goesOn(const QRectF &line, const QRectF &next) {
    return sharesRow(line, next) && next.left() >= line.left() &&
        next.left() - line.right() <= 1.5 * std::max(line.height(), next.height());
}

/// Tells how the kanji of the line below are read.
bool isReadingAbove(const ReadLine &small, const ReadLine &line) {
    static const QRegularExpression kana("^[ぁ-ゖァ-ヺー・\\s]*[ぁ-ゖァ-ヺ][ぁ-ゖァ-ヺー・\\s]*$");
    const QRectF above = small.box, below = line.box;
    const double shared =
                     std::min(above.right(), below.right()) - std::max(above.left(), below.left()),
                 gap = below.top() - above.bottom();
    return kana.match(small.text).hasMatch() && hasKanji(line.text) && !above.isEmpty() &&
        above.height() <= 0.6 * below.height() && shared >= 0.5 * above.width() &&
        above.center().y() < below.center().y() && gap >= -0.15 * below.height() &&
        gap <= 0.6 * below.height();
}

/// The full stop of a column may be found apart from it, and looks like a letter then.
bool isStopOf(const ReadLine &column, const ReadLine &mark) {
    return column.column &&
        std::max(mark.box.width(), mark.box.height()) < 0.6 * column.box.width();
}

/// Puts the pieces together that stand beside each other.
QList<ReadLine> joinPieces(const QList<ReadLine> &lines) {
    QList<ReadLine> joined;
    for (const Row &row : rowsOf(lines)) {
        for (const ReadLine &piece : row) {
            if (joined.isEmpty() || !goesOn(joined.last().box, piece.box)) {
                joined += piece;
                continue;
            }
            ReadLine &line = joined.last();
            line = {.text = line.text + ' ' + piece.text,
                .confidence = std::min(line.confidence, piece.confidence),
                .box = line.box | piece.box};
        }
    }
    return joined;
}

bool isUpright(const QList<ReadLine> &lines) {
    qsizetype upright = 0;
    for (const ReadLine &line : lines)
        upright += line.column ? line.text.size() : -line.text.size();
    return upright > 0;
}

}  // namespace

QList<ReadLine> gameBodyLines(const QList<ReadLine> &lines) {
    QList<ReadLine> body = isUpright(lines) ? lines : joinPieces(lines);
    for (ReadLine &line : body) line.text = gameTextKey(line.text);
    const QList<ReadLine> all = body;
    body.removeIf([&](const ReadLine &small) {
        return std::ranges::any_of(all, [&](const ReadLine &line) {
            return isReadingAbove(small, line) || isStopOf(line, small);
        });
    });
    return body;
}
