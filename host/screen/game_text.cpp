#include "game_text.h"
#include "core/japanese.h"
#include <QRegularExpression>

QString gameTextKey(const QString &text) {
    static const QString japanese = QString("[ぁ-ゖァ-ヺ々ー、。！？「」") + kanjiRange + "]";
    static const QRegularExpression gaps("(?<=" + japanese + ")\\s+(?=" + japanese + ")");
    return plainLetters(text).remove(gaps).trimmed();
}

namespace {

using Row = QList<OcrLine>;

bool sharesRow(const QRectF &a, const QRectF &b) {
    return std::abs(a.center().y() - b.center().y()) <= 0.3 * std::min(a.height(), b.height());
}

bool isAsHigh(const QRectF &a, const QRectF &b) {
    return 0.7 * std::max(a.height(), b.height()) <= std::min(a.height(), b.height());
}

QList<Row> rowsOf(QList<OcrLine> lines) {
    std::ranges::sort(lines, {},
        [](const OcrLine &line) { return std::pair(line.box.center().y(), line.box.left()); });
    QList<Row> rows;
    for (const OcrLine &line : lines) {
        const auto row = std::ranges::find_if(rows, [&](const Row &row) {
            return isAsHigh(row[0].box, line.box) && sharesRow(row[0].box, line.box);
        });
        if (row == rows.end()) rows += Row{line};
        else *row += line;
    }
    for (Row &row : rows)
        std::ranges::sort(row, {}, [](const OcrLine &line) { return line.box.left(); });
    return rows;
}

bool goesOn(const QRectF &line, const QRectF &next) {
    return sharesRow(line, next) && next.left() >= line.left() &&
        next.left() - line.right() <= 1.5 * std::max(line.height(), next.height());
}

/// Whether `small` is furigana of the line below.
bool isReadingAbove(const OcrLine &small, const OcrLine &line) {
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

/// Whether `mark` is the full stop of a column, which may be detected separately and look like a
/// letter.
bool isStopOf(const OcrLine &column, const OcrLine &mark) {
    return column.column &&
        std::max(mark.box.width(), mark.box.height()) < 0.6 * column.box.width();
}

/// Removes edges and clouds that were taken for text: ーーーーー. Beside other rows, a short one
/// may be the end of a word.
void removeScenery(QList<OcrLine> &body) {
    const auto isLine = [](const OcrLine &line) {
        return std::ranges::all_of(line.text, [](QChar c) { return c == u'ー'; });
    };
    const bool isEmpty = std::ranges::all_of(body, isLine);
    body.removeIf(
        [&](const OcrLine &line) { return isLine(line) && (isEmpty || line.text.size() > 2); });
}

/// The first mark of 「おはよう」 may look like a letter: Tおはよう」.
void restoreQuotationMark(QList<OcrLine> &body) {
    static const QRegularExpression lookalike(QString("^[TrF](?=[ぁ-ゖァ-ヺ") + kanjiRange + "])");
    const auto count = [&](QChar mark) {
        qsizetype marks = 0;
        for (const OcrLine &line : body) marks += line.text.count(mark);
        return marks;
    };
    if (count(u'」') <= count(u'「')) return;
    const auto line = std::ranges::find_if(
        body, [](const OcrLine &line) { return line.text.contains(lookalike); });
    if (line != body.end()) line->text[0] = u'「';
}

/// The name of somebody unknown, ？？？, looks like 222, and ……誰？ like ……誰 2.
void restoreQuestionMarks(QString &text) {
    static const QRegularExpression hidden("^2{2,4}$"), asked("^…[^0-9]+ 2$");
    if (text.contains(hidden)) text.fill(u'?');
    if (text.contains(asked)) text.replace(text.size() - 2, 2, "?");
}

/// The outlined dots of a silence look like letters: 「cooooo!」 or ……O
void restoreDots(QString &text) {
    static const QRegularExpression circles("^([「『]?)(…+[Oo〇]|[CcOo〇]{3,})(?=[。.!?」』]*$)");
    text.replace(circles, "\\1……");
}

/// Games show a sign behind the last sentence while they wait for their player: え? 1
void removeIcon(QString &text) {
    static const QRegularExpression icon("(?<=[。!?」』…]) [^ぁ-んー一-龠]$");
    text.remove(icon);
}

/// Joins adjacent pieces of a line.
QList<OcrLine> joinPieces(const QList<OcrLine> &lines) {
    QList<OcrLine> joined;
    for (const Row &row : rowsOf(lines)) {
        for (const OcrLine &piece : row) {
            if (joined.isEmpty() || !goesOn(joined.last().box, piece.box)) {
                joined += piece;
                continue;
            }
            OcrLine &line = joined.last();
            line = {.text = line.text + ' ' + piece.text,
                .confidence = std::min(line.confidence, piece.confidence),
                .box = line.box | piece.box,
                .leastSure = std::min(line.leastSure, piece.leastSure)};
        }
    }
    return joined;
}

bool isUpright(const QList<OcrLine> &lines) {
    qsizetype upright = 0;
    for (const OcrLine &line : lines) upright += line.column ? line.text.size() : -line.text.size();
    return upright > 0;
}

}  // namespace

QList<OcrLine> gameBodyLines(const QList<OcrLine> &lines) {
    QList<OcrLine> body = isUpright(lines) ? lines : joinPieces(lines);
    for (OcrLine &line : body) {
        line.text = gameTextKey(line.text);
        restoreQuestionMarks(line.text);
        restoreDots(line.text);
    }
    if (!body.isEmpty()) removeIcon(body.last().text);
    removeScenery(body);
    restoreQuotationMark(body);
    const QList<OcrLine> all = body;
    body.removeIf([&](const OcrLine &small) {
        return std::ranges::any_of(all, [&](const OcrLine &line) {
            return isReadingAbove(small, line) || isStopOf(line, small);
        });
    });
    return body;
}
