#pragma once
#include "reply_additions.h"
#include <QFont>
#include <QTextBlockFormat>
#include <QTextCharFormat>

/// Text in a single format.
struct ReplyRun {
    QString text;
    QTextCharFormat format;
    bool operator==(const ReplyRun &) const = default;
};
using ReplyRuns = QList<ReplyRun>;

/// A paragraph of a reply, or a table.
struct ReplyPart {
    QTextBlockFormat format;
    ReplyRuns runs = {};
    QList<QList<ReplyRuns>> rows = {};
    QList<Qt::Alignment> columns = {};
    bool isTable() const { return !columns.isEmpty(); }
    bool operator==(const ReplyPart &) const = default;
};

/// Fonts and colors. All sizes are relative to the font.
struct ReplyLook {
    QFont font;
    QColor muted, accent;
    bool roomForReadings = true;
    double px(double size) const { return std::round(size * font.pixelSize() / 15); }
    double line() const { return px(roomForReadings ? 28 : 24); }
    bool operator==(const ReplyLook &) const = default;
};

/// Furigana, the brackets that repeat them, citations and links.
struct ReplyExtras {
    QList<ChatReading> readings = {};
    QStringList brackets = {};
    qsizetype sources = 0;
    // the text of a link, or empty if it must not be clickable
    std::function<QString(const QString &link)> labelOf = [](const QString &) { return QString(); };
};

/// Custom text formats, for the decorations that QML draws.
namespace ReplyFormat {
enum Paragraph { Text, Code, Rule };
enum Property {
    Kind = QTextFormat::UserProperty,
    Quotes,
    Reading,
    Word,
    Bracket,  // only said by screen readers
    Citation,
    Tex,
    Displayed,
    InlineCode
};
// Prevents line breaks within a word with furigana. It has no width, but letter spacing applies to
// it.
inline constexpr QChar joiner(0x2060);
inline constexpr QChar breakPlace(0x200B);  // allows a line break
}  // namespace ReplyFormat

/// The font size of furigana. Smaller kana would be illegible.
inline int readingSize(const QFont &word) { return std::max(9, qRound(word.pixelSize() * 0.55)); }

/// Parses the Markdown of a reply.
QList<ReplyPart> partsOf(
    const QString &markdown, const ReplyLook &look, const ReplyExtras &extras = {});
