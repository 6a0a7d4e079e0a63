/*
 * Parses the Markdown of a reply into paragraphs and tables of formatted runs. The md4c parser
 * reports blocks, spans and text in order. The reader tracks the nesting of lists, quotes and
 * styles from them and collects text in one open part, which is styled and stored when a block
 * begins or ends. Furigana, citations and formulas become runs with ReplyFormat properties, some
 * of them mere placeholders of the right size, and marksIn later finds their positions in the
 * layout.
 */
#include "reply_parts.h"
#include "normalized_markdown.h"
#include "formula_renderer.h"
#include "furigana_spacing.h"
#include <QFontMetricsF>
#include <QRegularExpression>
#include <QTextDocumentFragment>
#include <md4c.h>

using namespace ReplyFormat;

namespace {

/// Converts the events of the Markdown parser to paragraphs and runs of text.
class Reader {
public:
    Reader(const QByteArray &markdown, const ReplyLook &look, const ReplyExtras &extras)
        : markdown_(markdown), look_(look), extras_(extras) {}
    QList<ReplyPart> parts;

    void enter(MD_BLOCKTYPE type, void *detail) {
        // Relies on the order of md4c's enum: types after the table are its sections, rows and
        // cells, which must stay in the same part. Finishing here also ends the text of a tight
        // item before a nested list, since such text has no paragraph block.
        if (type <= MD_BLOCK_TABLE) finish();
        switch (type) {
        case MD_BLOCK_UL:
            lists_.append({.tight = static_cast<MD_BLOCK_UL_DETAIL *>(detail)->is_tight != 0});
            break;
        case MD_BLOCK_OL:
            lists_.append({int(static_cast<MD_BLOCK_OL_DETAIL *>(detail)->start),
                static_cast<MD_BLOCK_OL_DETAIL *>(detail)->is_tight != 0});
            break;
        case MD_BLOCK_LI:
            // The first part that is finished in this item gets the bullet or number, and later
            // ones are just indented.
            marked_ = false;
            lists_.last().room = roomFor(lists_.last().next);
            break;
        case MD_BLOCK_QUOTE: ++quotes_; break;
        case MD_BLOCK_H: heading_ = int(static_cast<MD_BLOCK_H_DETAIL *>(detail)->level); break;
        case MD_BLOCK_CODE: code_ = true; break;
        case MD_BLOCK_HR: rule(); break;
        // Opens the part without any text, so that a table with empty cells is stored too.
        case MD_BLOCK_TABLE: table_ = open_ = true; break;
        case MD_BLOCK_TR: part_.rows.append(QList<ReplyRuns>()); break;
        case MD_BLOCK_TH: head_ = true; [[fallthrough]];
        case MD_BLOCK_TD: cell(static_cast<MD_BLOCK_TD_DETAIL *>(detail)->align); break;
        default: break;
        }
    }
    void leave(MD_BLOCKTYPE type) {
        if (type == MD_BLOCK_LI && !marked_) open_ = true;  // an empty item also has a bullet
        if (type <= MD_BLOCK_TABLE) finish();
        switch (type) {
        case MD_BLOCK_UL:
        case MD_BLOCK_OL:
            // Comes after finish(), which still needs the list for the indent. The outer item
            // counts as marked from here on, so its text after a nested list gets no second
            // bullet.
            lists_.removeLast();
            marked_ = true;
            break;
        case MD_BLOCK_QUOTE: --quotes_; break;
        case MD_BLOCK_H: heading_ = 0; break;
        case MD_BLOCK_CODE: code_ = false; break;
        case MD_BLOCK_TABLE: table_ = false; break;
        case MD_BLOCK_TH: head_ = false; break;
        default: break;
        }
    }
    // `step` is 1 at the beginning of a span and -1 at its end. Styles are counters rather than
    // flags because spans of the same type can be nested, and the inner end must not switch off
    // the outer style.
    void span(MD_SPANTYPE type, int step, void *detail) {
        switch (type) {
        case MD_SPAN_STRONG: strong_ += step; break;
        case MD_SPAN_EM: slanted_ += step; break;
        case MD_SPAN_DEL: struck_ += step; break;
        case MD_SPAN_CODE: pill_ += step; break;
        case MD_SPAN_A:
            step > 0 ? beginLink(static_cast<MD_SPAN_A_DETAIL *>(detail)->href) : link_.clear();
            break;
        case MD_SPAN_LATEXMATH:
        case MD_SPAN_LATEXMATH_DISPLAY:
            // A displayed formula in a table is treated as inline, because a paragraph of its own
            // would finish the table in the middle of a row.
            step > 0 ? void(tex_ = "") : formula(type == MD_SPAN_LATEXMATH_DISPLAY && !table_);
            break;
        default: break;
        }
    }
    /// Numbers an item as it is written, since the parser only tells the first number: a list may
    /// skip questions (3. 5. 8.). But one may repeat the first number to be counted (1. 1. 1.).
    void beginText(const char *text) {
        static const QRegularExpression number("(\\d{1,9})[.)][ \\t]+\\D*$");
        // Works since the parser passes pointers into the buffer. For its own strings, such as
        // those for line breaks, the offset can be out of range and is rejected below.
        const qsizetype at = text - markdown_.constData();
        // `marked_` is false only within an item, so the list exists whenever it is read here.
        const bool beginsItem = !open_ && !marked_ && lists_.last().next >= 0;
        if (!beginsItem || at < 0 || at > markdown_.size()) return;
        const QByteArrayView before = QByteArrayView(markdown_).first(at);
        const auto written =
            number.match(QString::fromUtf8(before.sliced(before.lastIndexOf('\n') + 1)));
        List &list = lists_.last();
        // With 3. 5. 8., the second item would be counted as 4, but 5 is written and replaces it.
        // With 1. 1. 1., the written number equals the first one, so counting goes on to 2 and 3.
        if (!written.hasMatch() || written.captured(1).toInt() == list.first) return;
        list.next = written.captured(1).toInt();
        list.room = roomFor(list.next);
    }
    void text(MD_TEXTTYPE type, const QString &text) {
        // While a formula is open, its source is collected unformatted, and a line break in it
        // becomes a space.
        if (tex_) *tex_ += type == MD_TEXT_SOFTBR || type == MD_TEXT_BR ? " " : text;
        else if (!link_.isEmpty()) return;  // replaced by its label
        else if (type == MD_TEXT_SOFTBR || type == MD_TEXT_BR) {
            // keeps all line breaks, except after a displayed formula
            if (open_) add(QString(QChar::LineSeparator));
        } else if (type == MD_TEXT_CODE) {
            QString code = text;
            if (table_) code.replace("\\|", "|");  // would end the cell otherwise
            // Line separators keep a code block in one paragraph, and thus in one box.
            add(code.replace('\n', QChar::LineSeparator));
        } else if (type == MD_TEXT_ENTITY) add(QTextDocumentFragment::fromHtml(text).toPlainText());
        else words(open_ ? text : text.mid(text.startsWith(' ')));
    }

private:
    // number of the next item, or -1 for bullets
    struct List {
        int next = -1;
        bool tight = true;
        double room = 0;  // for the bullet or number of the current item
        // Stays at the number that the parser told while `next` moves on, for the comparison in
        // beginText().
        int first = next;
    };

    void cell(MD_ALIGN align) {
        // Alignments are taken from the head row, one per column. They also are what makes the
        // part a table for isTable().
        if (part_.rows.size() == 1)
            part_.columns += align == MD_ALIGN_RIGHT ? Qt::AlignRight
                : align == MD_ALIGN_CENTER           ? Qt::AlignHCenter
                                                     : Qt::AlignLeft;
        part_.rows.last().append(ReplyRuns());
    }
    void rule() {
        open_ = true;
        part_.format.setProperty(Kind, Rule);
        // A part without runs would be dropped by finish(), hence the space.
        add(" ");
        finish();
    }
    /// Completes the open paragraph, whose type is only known now.
    void finish() {
        // Does nothing if no part is open, so blocks that begin and end in succession can all call
        // it.
        if (!std::exchange(open_, false)) return;
        ReplyPart part = std::exchange(part_, {});
        // A code block ends with a line break, which would show as an empty last line.
        if (!part.runs.isEmpty() && part.runs.last().text.endsWith(QChar::LineSeparator))
            part.runs.last().text.chop(1);
        QTextBlockFormat &format = part.format;
        // `close` applies from the second item of a tight list on: at a font size of 15 these are
        // 4 px apart, while the first item keeps 12 px to the paragraph before the list.
        const bool first = parts.isEmpty(), inList = !lists_.isEmpty(),
                   opensItem = inList && !marked_,
                   close = opensItem && followsItem_ && lists_.last().tight;
        const double gap = look_.px(heading_ ? 24 : close ? 4 : 12);
        // At a font size of 15, a first-level heading has 18 px and needs 27. It gets 28 if lines
        // have room for furigana, and 27 otherwise.
        format.setLineHeight(
            heading_ ? std::max(look_.line(), face().pixelSize() * 1.5) : look_.line(),
            QTextBlockFormat::FixedHeight);
        format.setTopMargin(first ? 0 : gap);
        const int quotes = std::min(quotes_, 8);  // leaves space for the text
        // A bullet item in one quote starts at 16 + 22 = 38 px, at a font size of 15. The limit
        // applies to lists alone: ten levels of bullets would take 220 px but get 200.
        format.setLeftMargin(
            quotes * look_.px(16) + std::min(indent(lists_.size()), look_.px(200)));
        if (quotes) format.setProperty(Quotes, quotes);
        // Must come before the check for empty parts at the end, since the bullet is all that an
        // empty item has.
        if (opensItem) mark(part);
        followsItem_ = inList;
        if (code_) box(part);
        if (format.intProperty(Kind) == Rule)
            format.setLineHeight(look_.px(12), QTextBlockFormat::FixedHeight);
        // A fixed line height would not grow with the formula. Beside a bullet it stays on the
        // left, as centering would move the bullet too.
        if (!part.runs.isEmpty() && part.runs.last().format.boolProperty(Displayed)) {
            if (!opensItem) format.setAlignment(Qt::AlignHCenter);
            format.setLineHeight(0, QTextBlockFormat::SingleHeight);
        }
        // Qt ignores the margin above a paragraph that follows a table
        if (!first && parts.last().isTable())
            parts.last().format.setBottomMargin(format.topMargin() - 4);
        addFuriganaSpacing(part.runs);
        for (QList<ReplyRuns> &row : part.rows) std::ranges::for_each(row, addFuriganaSpacing);
        if (!part.runs.isEmpty() || part.isTable()) parts.append(part);
    }
    double indent(qsizetype depth) const {
        double indent = 0;
        for (const List &list : lists_.first(depth)) indent += list.room;
        return indent;
    }
    double roomFor(int number) const {
        if (number < 100) return look_.px(number < 0 ? 22 : 26);
        // Measures zeros instead of the number itself, so 100 and 999 get the same room and their
        // texts line up.
        const QString widest = QString(QString::number(number).size(), '0') + ". ";
        return std::ceil(QFontMetricsF(look_.font).horizontalAdvance(widest));
    }
    /// Adds the bullet or number of an item as a hanging indent.
    void mark(ReplyPart &part) {
        marked_ = true;
        List &list = lists_.last();
        QTextCharFormat muted;
        muted.setFont(look_.font);
        muted.setForeground(look_.muted);
        // Counts on from here, so the next item has the following number unless beginText() finds
        // another one written.
        part.runs.prepend(
            {list.next < 0 ? QString("•\t") : QString::number(list.next++) + ".\t", muted});
        // The left margin already includes the room. The negative indent moves the first line back
        // by it, and the tab stop brings the text to the margin again: a bullet with a room of 22
        // px is at 0 and its text at 22, like the wrapped lines.
        part.format.setTextIndent(-list.room);
        part.format.setTabPositions({QTextOption::Tab(list.room, QTextOption::LeftTab)});
    }
    /// Reserves space for the box that QML draws around the code: 12 px above and below, 16 px on
    /// both sides.
    void box(ReplyPart &part) {
        QTextBlockFormat &format = part.format;
        format.setProperty(Kind, Code);
        format.setLineHeight(look_.px(22), QTextBlockFormat::FixedHeight);
        format.setTopMargin(format.topMargin() + 12);
        // Part of this is covered by the box, and the rest separates it from the next paragraph.
        format.setBottomMargin(12 + look_.px(12));
        format.setLeftMargin(format.leftMargin() + 16);
        format.setRightMargin(16);
    }

    QFont face() const {
        QFont face = look_.font;
        if (code_ || pill_) {
            face.setFamilies({"Noto Sans Mono", "Noto Sans Mono CJK JP"});
            face.setPixelSize(int(look_.px(13)));
        }
        // Comes after the size for code, so inline code in a heading is as large as the heading.
        if (heading_)
            face.setPixelSize(int(look_.px(heading_ == 1 ? 18 : heading_ == 2 ? 17 : 15)));
        if (heading_ || head_ || strong_) face.setWeight(QFont::DemiBold);
        if (slanted_) face.setItalic(true);
        if (struck_) face.setStrikeOut(true);
        return face;
    }
    QTextCharFormat format() const {
        QTextCharFormat now;
        now.setFont(face());
        // Not set for code blocks, whose box comes from the property of the paragraph.
        if (pill_) now.setProperty(InlineCode, true);
        return now;
    }
    void add(const QString &text, const QTextCharFormat &as) {
        open_ = true;
        // Text in a table goes to the cell that was begun last.
        ReplyRuns &runs = table_ ? part_.rows.last().last() : part_.runs;
        // Joins runs of equal format, so that a text which the parser reports in pieces is still
        // one run. What must stay separate needs a property that differs.
        if (!runs.isEmpty() && runs.last().format == as) runs.last().text += text;
        else runs.append({text, as});
    }
    void add(const QString &text) { add(text, format()); }

    void beginLink(const MD_ATTRIBUTE &href) {
        const QString link = QString::fromUtf8(href.text, qsizetype(href.size)),
                      label = extras_.labelOf(link);
        // `link_` stays empty then, and text() lets the words of the link through.
        if (label.isEmpty()) return;  // displayed as plain text
        QTextCharFormat now = format();
        now.setAnchor(true);
        now.setAnchorHref(link);
        now.setForeground(look_.accent);
        now.setFontUnderline(true);
        add(label, now);
        // From now until the end of the span, text() drops the original words, since the label
        // stands in for them.
        link_ = link;
    }

    /// Adds text, and replaces the placeholders of furigana, brackets and citations.
    void words(const QString &text) {
        static const QRegularExpression marked(
            "\\x{E000}(?<reading>\\d+)\\x{E001}"
            "|\\x{E002}(?<bracket>\\d+)\\x{E003}"
            "|\\x{E004}(?<source>\\d+)\\x{E005}");
        qsizetype done = 0;
        for (const auto &match : marked.globalMatch(text)) {
            const auto index = [&](const char *kind) {
                return match.hasCaptured(kind) ? match.captured(kind).toLongLong() : -1;
            };
            const qlonglong reading = index("reading"), bracket = index("bracket"),
                            source = index("source");
            // Leaves a placeholder with an unknown index in the text: `done` does not advance, so
            // it is added with the text that follows. Citations differ: without sources they stay
            // as well, but with 3 sources an index of 5 is removed silently.
            if (reading >= extras_.readings.size() || bracket >= extras_.brackets.size() ||
                (source >= 0 && !extras_.sources))
                continue;
            if (match.capturedStart() > done) add(text.mid(done, match.capturedStart() - done));
            done = match.capturedEnd();
            if (reading >= 0) word(extras_.readings[reading]);
            else if (bracket >= 0) hide(extras_.brackets[bracket]);
            else if (source < extras_.sources) citation(source);
        }
        if (done < text.size()) add(text.mid(done));
    }
    void hide(const QString &bracket) {
        QTextCharFormat now = format();
        // The character is invisible and merely carries the bracket for screen readers.
        now.setProperty(Bracket, bracket);
        add(joiner, now);
    }
    /// Adds a word with furigana, without line breaks in it.
    void word(const ChatReading &word) {
        QTextCharFormat now = format();
        now.setProperty(Reading, word.reading);
        now.setProperty(Word, ++words_);  // keeps adjacent words separate
        QString joined = word.term;
        // Goes backwards so that insertions do not shift the places still to come. A word of 3
        // characters gets 2 joiners and is 5 long. Nothing is inserted before a low surrogate,
        // which would break a character in two.
        for (auto i = joined.size() - 1; i > 0; --i)
            if (!joined[i].isLowSurrogate()) joined.insert(i, joiner);
        add(joined, now);
    }
    /// Reserves space for a decoration: a character without width, but with letter spacing. Unlike
    /// an embedded object, it is highlighted in a selection like other text.
    void place(QTextCharFormat now, double width, double height = 0) {
        QFont font = now.font();
        // Chooses the font size at which the line is as high as needed: if 15 px give a line of
        // 20, a height of 40 takes 30 px.
        if (height)
            font.setPixelSize(qRound(height * font.pixelSize() / QFontMetricsF(font).height()));
        // The joiner has no width itself, so the spacing is the whole width of the placeholder.
        font.setLetterSpacing(QFont::AbsoluteSpacing, width);
        now.setFont(font);
        add(joiner, now);
    }
    void citation(qsizetype source) {
        QTextCharFormat now = format();
        // Counts from 1, so sources 0 to 8 have one digit and get the narrower space.
        now.setProperty(Citation, int(source) + 1);
        place(now, look_.px(source < 9 ? 26 : 32));
    }
    /// Displayed formulas are paragraphs of their own.
    void formula(bool display) {
        const QString tex = std::exchange(tex_, {})->trimmed();
        // Text before the formula becomes a paragraph, and the second call closes that of the
        // formula, so text after it starts anew.
        if (display) finish();
        draw(tex, display);
        if (display) finish();
    }
    void draw(const QString &tex, bool display) {
        const Formula *drawn = FormulaRenderer::all().find(tex, display);
        if (drawn && drawn->svg.isEmpty()) {
            // Borrows the style of inline code for this one run.
            ++pill_;
            // invalid TeX is displayed as code
            add(tex);
            --pill_;
            return;
        }
        QTextCharFormat now = format();
        const double size = now.font().pixelSize();
        now.setProperty(Tex, tex);
        now.setProperty(Displayed, display);
        // The formula's size is relative to the font. A displayed one gets 8 px more, and marksIn
        // places it 4 px below the top of that space. If the renderer has no result, the space is
        // estimated from the length: at 16 px, 12 characters of TeX reserve 64 px, and from 60
        // characters on it stays at 320.
        if (drawn) place(now, drawn->width * size, display ? drawn->height * size + 8 : 0);
        else
            place(
                now, size * std::min<double>(20, double(tex.size()) / 3), display ? size * 2.5 : 0);
    }

    // Must be the very buffer that is being parsed, as beginText() subtracts its address from that
    // of the text.
    const QByteArray &markdown_;
    const ReplyLook &look_;
    const ReplyExtras &extras_;
    ReplyPart part_;
    QList<List> lists_;
    // Has a value just while a formula span is open, even if its source is still empty.
    std::optional<QString> tex_;
    QString link_;
    int heading_ = 0, quotes_ = 0, strong_ = 0, slanted_ = 0, struck_ = 0, pill_ = 0, words_ = 0;
    // `open_` tells that `part_` has something to store. `marked_` starts as true because text
    // outside of lists needs no bullet.
    bool open_ = false, marked_ = true, followsItem_ = false, code_ = false, table_ = false,
         head_ = false;
};

}  // namespace

QList<ReplyPart> partsOf(
    const QString &markdown, const ReplyLook &look, const ReplyExtras &extras) {
    const QByteArray bytes = normalizeMarkdown(markdown).toUtf8();
    Reader reader(bytes, look, extras);
    MD_PARSER parser{};
    // HTML is not interpreted, so tags in a reply appear as text.
    parser.flags = MD_FLAG_TABLES | MD_FLAG_STRIKETHROUGH | MD_FLAG_NOHTML | MD_FLAG_LATEXMATHSPANS;
    parser.enter_block = [](MD_BLOCKTYPE type, void *detail, void *reader) {
        // The parser stops at any result other than 0.
        return static_cast<Reader *>(reader)->enter(type, detail), 0;
    };
    parser.leave_block = [](MD_BLOCKTYPE type, void *, void *reader) {
        return static_cast<Reader *>(reader)->leave(type), 0;
    };
    parser.enter_span = [](MD_SPANTYPE type, void *detail, void *reader) {
        return static_cast<Reader *>(reader)->span(type, 1, detail), 0;
    };
    parser.leave_span = [](MD_SPANTYPE type, void *detail, void *reader) {
        return static_cast<Reader *>(reader)->span(type, -1, detail), 0;
    };
    parser.text = [](MD_TEXTTYPE type, const MD_CHAR *text, MD_SIZE size, void *reader) {
        // Must run before text(), which opens the paragraph: a number is looked up only while
        // nothing of the item has been added.
        static_cast<Reader *>(reader)->beginText(text);
        return static_cast<Reader *>(reader)->text(type,
                   type == MD_TEXT_NULLCHAR
                       ? QString(QChar::ReplacementCharacter)
                       : unescapeMarkdown(QString::fromUtf8(text, qsizetype(size)))),
               0;
    };
    // Calls back synchronously, so the local buffer and reader live long enough. The end of the
    // document is a block as well, and leaving it stores the last paragraph.
    md_parse(bytes.data(), MD_SIZE(bytes.size()), &parser, &reader);
    return reader.parts;
}
