#include "joined_lines.h"
#include "core/japanese.h"
#include <QRegularExpression>

static void append(OcrLine &line, const OcrLine &next, const QString &between = {}) {
    line.text += between + next.text;
    line.unclear += next.unclear;
}

/// Whether a sentence may go on in the next column, as in a speech bubble: もう間に合／わない. The
/// columns of a menu are further apart.
static bool goesOn(const OcrLine &column, const OcrLine &next) {
    static const QRegularExpression unfinished("[^。!?」』]$"), rest("^[ぁ-ん]");
    const double letter = std::max(column.box.width(), next.box.width()),
                 apart = column.box.center().x() - next.box.center().x();
    return column.column && next.column && apart > 0 && apart < 2.8 * letter &&
        std::abs(column.box.top() - next.box.top()) < 1.5 * letter &&
        column.text.contains(unfinished) && next.text.contains(rest);
}

static QList<OcrLine> withJoinedColumns(const QList<OcrLine> &lines) {
    QList<OcrLine> joined;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        if (i && goesOn(lines[i - 1], lines[i])) append(joined.last(), lines[i]);
        else joined += lines[i];
    }
    return joined;
}

/// Whether it stands above the word as furigana, which are smaller and nearer than another row.
static bool isFuriganaOf(const OcrLine &line, const OcrLine &word) {
    static const QRegularExpression kana("^[ぁ-ん ]+$");
    const double below = word.box.center().y() - line.box.center().y();
    return !line.column && !word.column && line.text.contains(kana) &&
        line.box.height() < 0.85 * word.box.height() && below > 0 && below < word.box.height() &&
        line.box.center().x() > word.box.left() && line.box.center().x() < word.box.right();
}

/// Writes the furigana of a word as 磨(みが)く, since みが alone looks like a word. Dictionaries
/// have the whole reading above it: みがく. Drops those of a sentence.
static QList<OcrLine> withFurigana(QList<OcrLine> lines) {
    static const QRegularExpression word("^(\\p{Han}+)([ぁ-ん]*)$");
    for (OcrLine &line : lines) {
        const QString ending = word.match(line.text).captured(2);
        if (!line.text.contains(word)) continue;
        const auto furigana = std::ranges::find_if(
            lines, [&](const OcrLine &small) { return isFuriganaOf(small, line); });
        if (furigana == lines.end()) continue;
        QString &reading = furigana->text;
        if (reading.size() > ending.size() && reading.endsWith(ending)) reading.chop(ending.size());
        line.text.replace(word, "\\1(" + reading + ")\\2");
        line.unclear += furigana->unclear;
        furigana->text.clear();
    }
    lines.removeIf([all = lines](const OcrLine &line) {
        return line.text.isEmpty() || std::ranges::any_of(all, [&](const OcrLine &sentence) {
            return isFuriganaOf(line, sentence) && std::ranges::any_of(sentence.text, isKanji);
        });
    });
    return lines;
}

static bool isHangul(QChar c) { return c.script() == QChar::Script_Hangul; }

static bool isLatin(QChar c) { return c.script() == QChar::Script_Latin; }

static bool isTime(const OcrLine &line) {
    static const QRegularExpression time("^\\D{0,4}[0-9]{1,2}:\\s?[0-9]{2}\\D{0,3}$");
    return line.text.contains(time);
}

/// Whether it is the time of a message, such as 오후 5:12, or a mark right above that: Read, 읽음.
static bool isMarkOfMessage(const OcrLine &line, const QList<OcrLine> &all) {
    return isTime(line) || std::ranges::any_of(all, [&](const OcrLine &time) {
        const double letter = time.box.height(), below = time.box.top() - line.box.top();
        return below > 0.5 * letter && below < 2.5 * letter && line.box.height() < 1.8 * letter &&
            line.box.right() > time.box.left() && line.box.left() < time.box.right() &&
            isTime(time);
    });
}

/// Whether it may be the Korean or English meaning of a word.
static bool isMeaning(const OcrLine &line, const QList<OcrLine> &all) {
    const bool isForeign = std::ranges::any_of(line.text, isHangul) ||
        (std::ranges::any_of(line.text, isLatin) && std::ranges::none_of(line.text, isJapanese));
    return isForeign && !isMarkOfMessage(line, all);
}

/// Whether the next line is in the same row of a table, which may be slanted.
static bool isBeside(const OcrLine &line, const OcrLine &next) {
    const QPointF step = next.box.center() - line.box.center();
    return next.box.left() > line.box.center().x() &&
        std::abs(step.y()) < next.box.height() + 0.25 * step.x();
}

/// Joins the words of a list with the meanings in their rows, in either order.
static QList<OcrLine> withMeaningsBeside(const QList<OcrLine> &lines) {
    const auto endOf = [&](auto cell, bool meaning) {
        while (
            cell != lines.end() && isMeaning(*cell, lines) == meaning && isBeside(cell[-1], *cell))
            ++cell;
        return cell;
    };
    QList<OcrLine> joined;
    for (auto first = lines.begin(); first != lines.end();) {
        const bool meaning = isMeaning(*first, lines);
        const auto other = endOf(first + 1, meaning), end = endOf(other, !meaning);
        joined += *first;
        for (auto cell = first + 1; cell != end; ++cell) {
            if (other == end) joined += *cell;
            else append(joined.last(), *cell, "\t");
        }
        first = end;
    }
    return joined;
}

static bool isRightBelow(const OcrLine &line, const OcrLine &above) {
    if ((line.text + above.text).contains('\t')) return false;  // rows of a table
    const QPointF step = line.box.topLeft() - above.box.topLeft();
    const double letter = above.box.height();
    return std::abs(step.x()) < letter && step.y() > 0.5 * letter && step.y() < 2.2 * letter;
}

/// Joins the words of a list with the meanings below them.
static QList<OcrLine> withMeaningsBelow(const QList<OcrLine> &lines) {
    QList<OcrLine> joined;
    for (const OcrLine &line : lines) {
        const auto word = std::find_if(joined.rbegin(), joined.rend(), [&](const OcrLine &above) {
            return isRightBelow(line, above) && isMeaning(line, lines) && !isMeaning(above, lines);
        });
        if (word == joined.rend()) joined += line;
        else append(*word, line, "\t");
    }
    return joined;
}

/// Whether it stands to the left of a row in smaller letters, as the time of a message does.
static bool isNoteBeside(const OcrLine &note, const OcrLine &row) {
    return note.box.height() < 0.8 * row.box.height() && note.box.right() < row.box.left() &&
        note.box.bottom() > row.box.top() - row.box.height();
}

/// The place in a page whose columns are rows.
static QRectF asRow(const OcrLine &line) {
    const QRectF &box = line.box;
    return line.column ? QRectF(box.top(), -box.right(), box.height(), box.width()) : box;
}

/// Whether it is the rest of a row that was taken for two texts because of an emoji or the space
/// behind a mark.
static bool isRestOfRow(const OcrLine &rest, const OcrLine &row) {
    static const QRegularExpression mark("[、。!?]$");
    const double letter = row.box.height(), gap = rest.box.left() - row.box.right();
    return !rest.column && !row.column && (rest.isRest || row.text.contains(mark)) &&
        !isTime(rest) && std::abs(gap) < (rest.isRest ? 4 : 1) * letter &&
        std::abs(rest.box.center().y() - row.box.center().y()) < 0.3 * letter;
}

/// Whether the text above may go on in this row: in letters as large, and from the same place or
/// centred as well.
static bool isNextRow(const OcrLine &line, const OcrLine &above) {
    if (line.column != above.column || (line.text + above.text).contains('\t')) return false;
    const QRectF row = asRow(line), before = asRow(above);
    const double smaller = std::min(row.height(), before.height()),
                 letter = std::max(row.height(), before.height());
    const QPointF step = row.topLeft() - before.topLeft(), middle = row.center() - before.center();
    return smaller > 0.75 * letter && step.y() > 0.5 * letter && step.y() < 3 * letter &&
        std::min(std::abs(step.x()), std::abs(middle.x())) < 2 * letter;
}

/// Puts the rows of each text together, between which notes beside them were read.
static QList<OcrLine> withTexts(const QList<OcrLine> &lines) {
    QList<OcrLine> texts;
    for (const OcrLine &line : lines) {
        const auto above = std::find_if(texts.rbegin(), texts.rend(),
            [&](const OcrLine &other) { return !isNoteBeside(other, line); });
        const bool goesOn = above != texts.rend() && isNextRow(line, *above) &&
            (above == texts.rbegin() || isRightBelow(line, *above));
        if (above != texts.rend() && isRestOfRow(line, *above)) {
            append(*above, line, line.isRest ? " " : "");
            above->box |= line.box;
        } else texts.insert(goesOn ? above.base() : texts.end(), line)->goesOn = goesOn;
    }
    return texts;
}

QList<OcrLine> withJoinedLines(const QList<OcrLine> &lines) {
    return withTexts(withMeaningsBelow(withMeaningsBeside(withFurigana(withJoinedColumns(lines)))));
}
