#include "reply_copy.h"
#include "reply_parts.h"
#include <QTextBlock>
#include <QTextTable>

/// An empty line before paragraphs that are displayed with a gap, and the indentation of list
/// items.
static QString breakBefore(const QTextBlock &block) {
    const QTextBlockFormat format = block.blockFormat();
    const bool gap = 3 * format.topMargin() > format.lineHeight() && block.previous().length() > 1;
    const double item = -format.textIndent();
    const int depth = item > 0 ? int(format.leftMargin() / item - 0.5) : 0;
    return (gap ? "\n\n" : "\n") + QString(2 * depth, ' ');
}

/// Screen readers also say the brackets that furigana have replaced.
static QString typed(const QTextDocument &document, int place, bool isSpoken = false) {
    const QChar letter = document.characterAt(place);
    QTextCursor cursor(const_cast<QTextDocument *>(&document));
    switch (letter.unicode()) {
    case 0x200B: return {};
    case QChar::ParagraphSeparator: return breakBefore(document.findBlock(place + 1));
    case QChar::LineSeparator:
    case 0xFDD1: return "\n";  // end of a table
    case 0xFDD0: {             // beginning of a cell
        cursor.setPosition(place + 1);
        const QTextTable *table = cursor.currentTable();
        return table && table->cellAt(place + 1).column() ? "\t" : "\n";
    }
    case '\t':
        cursor.setPosition(place);
        return cursor.blockFormat().textIndent() < 0 ? " " : "\t";  // after a bullet or number
    case ReplyFormat::joiner.unicode(): {  // or within a word with furigana
        cursor.setPosition(place + 1);
        const QTextCharFormat format = cursor.charFormat();
        const QString tex = format.stringProperty(ReplyFormat::Tex);
        if (!tex.isEmpty()) return '$' + tex + '$';
        return isSpoken ? format.stringProperty(ReplyFormat::Bracket) : QString();
    }
    default: return letter;
    }
}

PlainText plainTextOf(const QTextDocument &document, int from, int to) {
    PlainText plain;
    const int end = to < 0 ? document.characterCount() - 1 : to;
    for (int place = from; place < end; ++place) {
        const QString letter = typed(document, place);
        plain.text += letter;
        plain.places += QList<int>(letter.size(), place);
    }
    return plain;
}

QString spokenTextOf(const QTextDocument &document) {
    QString spoken;
    for (int place = 0; place < document.characterCount() - 1; ++place)
        spoken += typed(document, place, true);
    return spoken;
}
