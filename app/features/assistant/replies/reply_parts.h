#pragma once
#include "reply_additions.h"
#include <QFont>
#include <QTextBlockFormat>
#include <QTextCharFormat>

/// A stretch of text in one format.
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

/// What a reply is written with. Everything grows with the font.
struct ReplyLook {
    QFont font;
    QColor muted, accent;
    bool roomForReadings = true;
    double px(double size) const { return std::round(size * font.pixelSize() / 15); }
    double line() const { return px(roomForReadings ? 28 : 24); }
    bool operator==(const ReplyLook &) const = default;
};

/// What a reply says besides its text.
struct ReplyExtras {
    QList<ChatReading> readings = {};
    qsizetype sources = 0;
    // nothing for a link that leads nowhere
    std::function<QString(const QString &link)> labelOf = [](const QString &) { return QString(); };
};

/// What QML draws around the text is told by the formats.
namespace ReplyFormat {
enum Paragraph { Text, Code, Rule };
enum Property {
    Kind = QTextFormat::UserProperty,
    Quotes,
    Reading,
    Word,
    Citation,
    Tex,
    Displayed,
    InlineCode
};
// between the letters of a word with a reading. It has no width, but spacing behind it like any
// letter.
inline constexpr QChar joiner(0x2060);
inline constexpr QChar breakPlace(0x200B);  // a line may end here
}  // namespace ReplyFormat

/// How large the reading above a word is. Smaller kana would be illegible.
inline int readingSize(const QFont &word) { return std::max(9, qRound(word.pixelSize() * 0.55)); }

/// Reads the Markdown of a reply.
QList<ReplyPart> partsOf(
    const QString &markdown, const ReplyLook &look, const ReplyExtras &extras = {});
