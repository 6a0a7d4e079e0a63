#include "game_text.h"
#include "core/japanese.h"
#include <QRegularExpression>

namespace {

using Row = QList<OcrLine>;

/// Whether both are pieces of one row. They share their lower edge if the box of only one contains
/// furigana.
bool sharesRow(const OcrLine &a, const OcrLine &b) {
    const bool isHigher = a.box.height() > b.box.height();
    const OcrLine &high = isHigher ? a : b;
    const QRectF low = isHigher ? b.box : a.box;
    const bool mayHaveFurigana = hasKanji(high.text) && high.box.height() <= 2 * low.height();
    return std::abs(high.box.center().y() - low.center().y()) <= 0.3 * low.height() ||
        (mayHaveFurigana && std::abs(high.box.bottom() - low.bottom()) <= 0.2 * low.height());
}

QList<Row> rowsOf(QList<OcrLine> lines) {
    std::ranges::sort(lines, {},
        [](const OcrLine &line) { return std::pair(line.box.center().y(), line.box.left()); });
    QList<Row> rows;
    for (const OcrLine &line : lines) {
        const auto row =
            std::ranges::find_if(rows, [&](const Row &row) { return sharesRow(row[0], line); });
        if (row == rows.end()) rows += Row{line};
        else *row += line;
    }
    for (Row &row : rows)
        std::ranges::sort(row, {}, [](const OcrLine &line) { return line.box.left(); });
    return rows;
}

bool goesOn(const OcrLine &line, const OcrLine &next) {
    return sharesRow(line, next) && next.box.left() >= line.box.left() &&
        next.box.left() - line.box.right() <= 1.5 * std::max(line.box.height(), next.box.height());
}

/// Whether `small` is furigana of the line below, which may have reached only the first letter of
/// the word.
bool isReadingAbove(const OcrLine &small, const OcrLine &line) {
    // such small letters may look like a mark
    static const QRegularExpression kana("^(?=.*[ぁ-ゖァ-ヺ])[ぁ-ゖァ-ヺー・\\s(<?]+$");
    const QRectF above = small.box, below = line.box;
    if (line.column || above.isEmpty() || !small.text.contains(kana) || !hasKanji(line.text))
        return false;
    const double letter = std::min(above.height(), above.width() / double(small.text.size())),
                 shared =
                     std::min(above.right(), below.right()) - std::max(above.left(), below.left());
    const bool isOverEnd = shared > 0 && above.right() > below.right();
    // the boxes of both may be higher than their letters
    return letter <= 0.7 * below.height() && (isOverEnd || shared >= 0.5 * above.width()) &&
        above.bottom() < below.center().y() && below.top() - above.top() <= 1.1 * below.height();
}

/// Whether `mark` is the full stop of a column, which may be detected separately and look like a
/// letter.
bool isStopOf(const OcrLine &column, const OcrLine &mark) {
    return column.column &&
        std::max(mark.box.width(), mark.box.height()) < 0.6 * column.box.width();
}

/// Removes edges and clouds that were taken for text: ーーーーー or O. Beside other rows, a short
/// line may be the end of a word.
void removeScenery(QList<OcrLine> &body) {
    const auto isLine = [](const OcrLine &line) {
        return std::ranges::all_of(line.text, [](QChar c) { return c == u'ー'; });
    };
    const bool isEmpty = std::ranges::all_of(body, isLine);
    body.removeIf([&](const OcrLine &line) {
        const bool isRound = QStringList{"O", "o", "〇", "○"}.contains(line.text);
        return isRound || (isLine(line) && (isEmpty || line.text.size() > 2));
    });
}

/// The first mark of 「おはよう」 may look like a letter: Tおはよう」.
void restoreQuotationMark(QList<OcrLine> &body) {
    static const QRegularExpression lookalike(
        QString("^[TrFI|\\[](?=[ぁ-ゖァ-ヺ") + kanjiRange + "])");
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

/// Some games begin all speech with ＊「, which looks like ま「, キネ「 or 本「. No speaker has
/// such a name, unlike キキ.
void restoreAsterisk(QString &text) {
    static const QRegularExpression lookalike(
        "^(?!キキ|ネネ)[まをキネ本末※*] ?[まキネ※*]? ?(?=「)");
    text.replace(lookalike, "*");
}

/// The name of somebody unknown, ？？？, looks like 222, and ……誰？ like ……誰 2.
void restoreQuestionMarks(QString &text) {
    static const QRegularExpression hidden("^2{2,4}$"), asked("^…[^0-9]+ 2$");
    if (text.contains(hidden)) text.fill(u'?');
    if (text.contains(asked)) text.replace(text.size() - 2, 2, "?");
}

/// The full stop of a column looks like that of Latin text: 行くのか .
void restoreFullStop(QString &text) {
    static const QRegularExpression stop(QString("(?<=[ぁ-ゖァ-ヺー") + kanjiRange + "]) ?\\.$");
    text.replace(stop, "。");
}

/// The outlined dots of a silence look like letters: 「cooooo!」 or ……O
void restoreDots(QString &text) {
    static const QRegularExpression circles("^([「『]?)(…+[Oo〇]|[CcOo〇]{3,})(?=[。.!?」』]*$)");
    text.replace(circles, "\\1……");
}

/// Games show a sign behind the last sentence while they wait for their player: え? 1 or 行く。マ
void removeIcon(QString &text) {
    static const QRegularExpression icon(
        "(?<=[。!?」』…]) [^ぁ-んー一-龠]$|(?<=[。!?」』])[ァ-ヺOo〇○]$");
    text.remove(icon);
}

/// Whether the text goes on without a blank, which may separate words written in kana.
bool touches(const OcrLine &line, const OcrLine &next) {
    const QChar last = line.text.back(), first = next.text.front();
    if (QStringView(u"、。」").contains(last) || first == u'「') return true;
    return isJapanese(last) && isJapanese(first) &&
        next.box.left() - line.box.right() < 0.7 * std::min(line.box.height(), next.box.height());
}

/// Joins adjacent pieces of a line.
QList<OcrLine> joinPieces(const QList<OcrLine> &lines) {
    QList<OcrLine> joined;
    for (const Row &row : rowsOf(lines)) {
        for (const OcrLine &piece : row) {
            if (joined.isEmpty() || !goesOn(joined.last(), piece)) {
                joined += piece;
                continue;
            }
            OcrLine &line = joined.last();
            line = {.text = line.text + (touches(line, piece) ? "" : " ") + piece.text,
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
        line.text = plainLetters(line.text).trimmed();
        restoreQuestionMarks(line.text);
        restoreDots(line.text);
        restoreFullStop(line.text);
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
    if (!body.isEmpty()) restoreAsterisk(body.first().text);
    return body;
}
