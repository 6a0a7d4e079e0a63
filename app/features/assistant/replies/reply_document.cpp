/*
 * Keeps a text document in step with a list of reply parts by rewriting it only from the first
 * difference on. `show` finds the first part that differs and lets `change` update it in place; if
 * that fails, it clears the document from there, and `append` adds the remaining parts. `starts_`
 * must match the parts in the document, since it tells where to cut. `spare_` tells `append`
 * whether to reuse the empty last paragraph or to begin a new one.
 */
#include "reply_document.h"

namespace {

/// The length of the common prefix.
int commonStart(const ReplyRuns &before, const ReplyRuns &now) {
    int common = 0;
    for (int i = 0; i < std::min(before.size(), now.size()); ++i) {
        // A new format ends the prefix even if the letters are equal, because the text has to be
        // inserted again to get it.
        if (before[i].format != now[i].format) break;
        const QString &old = before[i].text, &text = now[i].text;
        const auto same = std::ranges::mismatch(old, text).in1 - old.begin();
        common += int(same);
        // Goes on to the next run only if this one is the same throughout. "Hello" against "Hello
        // you" adds 5 and stops.
        if (same < std::max(old.size(), text.size())) break;
    }
    return common;
}

// Skips the first `from` characters, across runs: with 7 and runs of 5 and 4 characters, the first
// run is left out and the second begins at its third character.
void insert(QTextCursor &cursor, const ReplyRuns &runs, int from = 0) {
    for (const ReplyRun &run : runs) {
        if (from < run.text.size()) cursor.insertText(run.text.mid(from), run.format);
        from = std::max(0, from - int(run.text.size()));
    }
}

/// The format of the empty paragraphs that Qt requires before and after a table.
QTextBlockFormat thin() {
    QTextBlockFormat format;
    format.setLineHeight(0.1, QTextBlockFormat::FixedHeight);
    return format;
}

/// Derives the column widths from the first two rows, so that further rows of a streaming reply
/// don't change them. In units of the font size. Long columns get less than their text, since it
/// can wrap, so that the words of short ones stay whole.
QTextTableFormat formatOf(const ReplyPart &part) {
    // A column whose first two cells are short gets 4 + 1.2 = 5.2, and one with 30 Hangul
    // syllables is capped at 12 + 1.2 = 13.2. Of the sum of 18.4, that makes about 28% and 72%.
    const double shortest = 4, longest = 12, padding = 1.2;
    QList<double> widths(part.columns.size(), shortest);
    for (const auto &row : part.rows.first(std::min<qsizetype>(2, part.rows.size())))
        for (qsizetype column = 0; column < std::min(row.size(), widths.size()); ++column) {
            double width = 0;
            for (const ReplyRun &run : row[column])
                for (const QChar letter : run.text) width += letter < QChar(0x1100) ? 0.55 : 1;
            // The lower bound is the width so far, so this keeps the widest cell up to the limit.
            widths[column] = std::clamp(width, widths[column], longest);
        }
    for (double &width : widths) width += padding;
    const double whole = std::accumulate(widths.begin(), widths.end(), 0.);
    QList<QTextLength> columns;
    for (const double width : widths)
        columns += QTextLength(QTextLength::PercentageLength, 100 * width / whole);
    QTextTableFormat format;
    format.setBorder(0);
    format.setCellSpacing(0);
    format.setCellPadding(0);
    format.setTopMargin(part.format.topMargin());
    format.setBottomMargin(std::max(8., part.format.bottomMargin()));
    format.setWidth(QTextLength(QTextLength::PercentageLength, 100));
    format.setColumnWidthConstraints(columns);
    return format;
}

/// Updates the cells that have changed.
void fill(QTextTable &table, const ReplyPart &part, const QList<QList<ReplyRuns>> &before) {
    for (int row = 0; row < part.rows.size(); ++row)
        for (int column = 0; column < std::min(part.rows[row].size(), part.columns.size());
            ++column) {
            // `value` gives empty runs for a row or cell that did not exist before.
            const ReplyRuns &runs = part.rows[row][column], old = before.value(row).value(column);
            // Cells of new rows go on even when they are empty, because they still need their
            // padding, line height and alignment.
            if (row < before.size() && runs == old) continue;
            QTextTableCell cell = table.cellAt(row, column);
            QTextCursor inside = cell.firstCursorPosition();
            if (row >= before.size()) {
                QTextTableCellFormat room;
                room.setTopPadding(6);
                room.setBottomPadding(6);
                room.setLeftPadding(column ? 8 : 0);
                room.setRightPadding(8);
                cell.setFormat(room);
                QTextBlockFormat lines;
                lines.setLineHeight(part.format.lineHeight(), QTextBlockFormat::FixedHeight);
                lines.setAlignment(part.columns[column]);
                inside.setBlockFormat(lines);
            }
            // Replaces only the end of the cell, so a selection in its unchanged beginning can
            // stay.
            const int kept = commonStart(old, runs);
            inside.setPosition(inside.position() + kept);
            inside.setPosition(cell.lastPosition(), QTextCursor::KeepAnchor);
            inside.removeSelectedText();
            insert(inside, runs, kept);
        }
}

}  // namespace

ReplyDocument::ReplyDocument(QTextDocument &text) : text_(text) {
    text.setUndoRedoEnabled(false);
    text.setDocumentMargin(0);
}

void ReplyDocument::show(const QList<ReplyPart> &next) {
    auto same = int(std::ranges::mismatch(parts_, next).in1 - parts_.begin());
    if (same == parts_.size() && same == next.size()) return;
    QTextCursor edit(&text_);
    edit.beginEditBlock();
    if (same < parts_.size()) {
        // On success the part keeps its start, and `++same` excludes it from the parts to append.
        // Otherwise its start is dropped too, and `append` records it again.
        if (same < next.size() && change(parts_[same], next[same], starts_[same]))
            starts_.resize(++same);
        else clearFrom(starts_[same]), starts_.resize(same);
    }
    for (const ReplyPart &part : next.sliced(same)) append(part);
    // After a table or a removal, the last paragraph is empty and should take up almost no height.
    if (spare_) atEnd().setBlockFormat(thin());
    leaveRoom(next);
    edit.endEditBlock();
    // Has to come last: `change` compares with the old parts.
    parts_ = next;
}

/// Adds the margins for the box of a code block at the beginning or end, where Qt ignores those of
/// the paragraph.
void ReplyDocument::leaveRoom(const QList<ReplyPart> &parts) {
    const auto isCode = [](const ReplyPart &part) {
        return part.format.intProperty(ReplyFormat::Kind) == ReplyFormat::Code;
    };
    const QTextFrameFormat before = text_.rootFrame()->frameFormat();
    QTextFrameFormat now = before;
    now.setTopMargin(!parts.isEmpty() && isCode(parts.first()) ? 9 : 0);
    now.setBottomMargin(!parts.isEmpty() && isCode(parts.last()) ? 12 : 0);
    if (now != before) text_.rootFrame()->setFrameFormat(now);
}

/// Updates a part in place and removes everything after it. Returns false if the types are too
/// different.
bool ReplyDocument::change(const ReplyPart &before, const ReplyPart &now, int start) {
    QTextCursor cursor(&text_);
    if (now.isTable()) {
        // `fill` formats only cells of new rows, and rows are only added here. So other columns,
        // another line height or fewer rows need a new table.
        if (before.columns != now.columns ||
            before.format.lineHeight() != now.format.lineHeight() ||
            before.rows.size() > now.rows.size())
            return false;
        // The start is that of the thin paragraph before the table, so the first cell is one
        // position further.
        cursor.setPosition(start + 1);
        QTextTable &table = *cursor.currentTable();
        // Keeps the paragraph behind the table, which becomes the spare one.
        clearFrom(table.lastPosition() + 1);
        if (now.rows.size() > before.rows.size())
            table.appendRows(int(now.rows.size() - before.rows.size()));
        fill(table, now, before.rows);
        if (const QTextTableFormat format = formatOf(now); table.format() != format)
            table.setFormat(format);
        return true;
    }
    if (before.isTable()) return false;
    const int kept = commonStart(before.runs, now.runs);
    clearFrom(start + kept);
    cursor = atEnd();
    if (cursor.blockFormat() != now.format) cursor.setBlockFormat(now.format);
    insert(cursor, now.runs, kept);
    // `clearFrom` has just set this, but the last paragraph now belongs to this part.
    spare_ = false;
    return true;
}

void ReplyDocument::append(const ReplyPart &part) {
    QTextCursor cursor = atEnd();
    const QTextBlockFormat format = part.isTable() ? thin() : part.format;
    // A new document already has one empty paragraph, and so does the end after a table or a
    // removal. Inserting another block there would leave a gap.
    if (spare_) cursor.setBlockFormat(format);
    else cursor.insertBlock(format, QTextCharFormat());
    starts_ += cursor.position();
    // Qt keeps a paragraph behind the table, which the next part can take over.
    spare_ = part.isTable();
    if (!part.isTable()) return insert(cursor, part.runs);
    fill(*cursor.insertTable(int(part.rows.size()), int(part.columns.size()), formatOf(part)), part,
        {});
}

// Leaves `starts_` alone, so `show` has to shorten it to match.
void ReplyDocument::clearFrom(int place) {
    QTextCursor cursor(&text_);
    cursor.setPosition(place);
    cursor.movePosition(QTextCursor::End, QTextCursor::KeepAnchor);
    cursor.removeSelectedText();
    spare_ = true;
}

QTextCursor ReplyDocument::atEnd() const {
    QTextCursor cursor(&text_);
    cursor.movePosition(QTextCursor::End);
    return cursor;
}
