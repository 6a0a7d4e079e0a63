/*
 * Turns a laid-out reply into rectangles for the decorations that QML draws. It walks the text
 * blocks in document order and looks at the ReplyFormat properties that partsOf puts on paragraphs
 * and runs, then makes a second pass over the tables for the lines between their rows. The order
 * of blocks matters, because the bar of a quote continues from where the previous block ended. The
 * document needs its text width beforehand, as code boxes and rules extend to it.
 */
#include "reply_marks.h"
#include "formula_renderer.h"
#include "reply_parts.h"
#include <QAbstractTextDocumentLayout>
#include <QFontMetricsF>
#include <QTextBlock>
#include <QTextTable>

using namespace ReplyFormat;

namespace {

class LayoutReader {
public:
    explicit LayoutReader(const QTextDocument &text) : text_(text) {}
    ReplyMarks marks;

    void survey() {
        // This also visits the paragraphs inside table cells, so furigana, citations and formulas
        // there get their marks too.
        for (QTextBlock block = text_.firstBlock(); block.isValid(); block = block.next())
            paragraph(block);
        for (QTextFrame *frame : text_.rootFrame()->childFrames())
            if (auto *table = qobject_cast<QTextTable *>(frame)) lines(*table);
    }

private:
    void paragraph(const QTextBlock &block) {
        const QTextBlockFormat format = block.blockFormat();
        // A missing property reads as 0, which means an ordinary paragraph (Text) outside of
        // quotes.
        const int kind = format.intProperty(Kind), quotes = format.intProperty(Quotes);
        const QRectF box = text_.documentLayout()->blockBoundingRect(block);
        // The 16 px that the margin includes as padding are taken off again, and the box ends at
        // the right edge: with a margin of 16 and a text width of 600, it starts at 0 and is 600
        // wide.
        if (kind == Code)
            add(marks.boxes,
                {format.leftMargin() - 16, box.y() - 9,
                    text_.textWidth() - format.leftMargin() + 16, box.height() + 24},
                {}, 8);
        if (kind == Rule) add(marks.lines, {0, box.center().y(), text_.textWidth(), 1});
        // Qt's box ends above the descent of the last line, as the height of lines is fixed
        const QTextLayout &layout = *block.layout();
        const double end = box.y() + layout.lineAt(layout.lineCount() - 1).rect().bottom();
        // Draws one bar per level. A level that the previous block also had starts at the end of
        // that block, which closes the gap between paragraphs. Going from one level to two, the
        // bar at x = 0 continues, while the one at x = 16 starts 4 px below the top of this block.
        for (int depth = 1; depth <= quotes; ++depth) {
            const double top = depth <= quotesBefore_ ? endBefore_ : box.y() + 4;
            add(marks.lines, {16. * (depth - 1), top, 3, end - top}, {}, 1);
        }
        quotesBefore_ = quotes;
        endBefore_ = end;
        for (auto it = block.begin(); !it.atEnd(); ++it)
            fragment(block, box.topLeft(), it.fragment());
    }

    /// Adds a mark for each line that the fragment spans.
    void fragment(const QTextBlock &block, QPointF origin, const QTextFragment &fragment) {
        const QTextCharFormat format = fragment.charFormat();
        if (!format.hasProperty(Reading) && !format.hasProperty(Citation) &&
            !format.hasProperty(Tex) && !format.hasProperty(InlineCode))
            return;
        const int from = fragment.position() - block.position(), to = from + fragment.length();
        const QTextLayout &layout = *block.layout();
        for (int i = layout.lineForTextPosition(from).lineNumber();
            i >= 0 && i < layout.lineCount(); ++i) {
            const QTextLine line = layout.lineAt(i);
            // The part of the fragment in this line, as positions in the block. For a fragment
            // from 5 to 12 and lines of 10 characters, that is 5 to 10, then 10 to 12.
            const int begin = std::max(from, line.textStart()),
                      end = std::min(to, line.textStart() + line.textLength());
            if (begin >= end) break;
            const double left = line.cursorToX(begin), right = line.cursorToX(end);
            const QString reading = format.stringProperty(Reading);
            // Splits the reading in proportion to the characters. With 6 kana over a fragment of 4
            // characters that wraps after 2, both lines get 3. Neighbouring lines compute the same
            // split point, so no kana is lost or repeated.
            const auto placeIn = [&](int place) {
                return reading.size() * (place - from) / fragment.length();
            };
            stretch(format,
                {origin.x() + left, origin.y() + line.y() + line.ascent(), right - left, 0},
                reading.mid(placeIn(begin), placeIn(end) - placeIn(begin)));
        }
    }
    /// `at` is on the baseline. The `reading` is that of this line.
    void stretch(const QTextCharFormat &format, QRectF at, const QString &reading) {
        const QFont font = format.font();
        const double size = font.pixelSize();
        if (format.hasProperty(Reading)) {
            // At a font size of 20 the furigana are 11 px high and end 17.6 px above the baseline.
            const int small = readingSize(font);
            add(marks.readings, {at.x(), at.y() - size * 0.88 - small, at.width(), double(small)},
                reading, small);
        } else if (format.hasProperty(Citation)) {
            add(marks.citations, {at.x() + 2, at.y() - 0.36 * size - 9, at.width() - 4, 18}, {},
                format.intProperty(Citation));
        } else if (format.hasProperty(InlineCode)) {
            const QFontMetricsF face(font);
            add(marks.boxes,
                {at.x() - 3, at.y() - face.ascent() - 1, at.width() + 6, face.height() + 2}, {}, 4);
        } else {
            const bool display = format.boolProperty(Displayed);
            const QString tex = format.stringProperty(Tex);
            const Formula *formula = FormulaRenderer::all().find(tex, display);
            if (!formula) return;
            // the font size of its placeholder was chosen for its height
            const double scale = display ? at.width() / formula->width : size,
                         height = formula->height * scale,
                         top = display ? at.y() - QFontMetricsF(font).ascent() + 4
                                       : at.y() + formula->depth * size - height;
            // Formula sizes are multiples of the font size. Inline at 16 px, a height of 1.5 and a
            // depth of 0.5 give 24 px, of which 8 are below the baseline. A displayed formula gets
            // its scale from the reserved width instead, since its placeholder has another font
            // size.
            add(marks.formulas, {at.x(), top, formula->width * scale, height}, tex, display);
        }
    }
    void lines(const QTextTable &table) {
        // Starts at 1 because a line belongs above its row. The one below the head is told apart
        // by the number 1.
        for (int row = 1; row < table.rows(); ++row) {
            const QRectF first = text_.documentLayout()->blockBoundingRect(
                table.cellAt(row, 0).firstCursorPosition().block());
            add(marks.lines, {0, first.y() - 6, text_.textWidth(), 1}, {}, row == 1);
        }
    }
    static void add(QList<ReplyMark> &marks, QRectF box, const QString &text = {}, int number = 0) {
        ReplyMark mark;
        // The index in its own list, so a box and a line can have the same ID.
        mark.id = QString::number(marks.size());
        mark.x = box.x();
        mark.y = box.y();
        mark.width = box.width();
        mark.height = box.height();
        mark.text = text;
        mark.number = number;
        marks += mark;
    }

    const QTextDocument &text_;
    int quotesBefore_ = 0;
    double endBefore_ = 0;
};

}  // namespace

ReplyMarks marksIn(const QTextDocument &text) {
    LayoutReader reader(text);
    reader.survey();
    return reader.marks;
}
