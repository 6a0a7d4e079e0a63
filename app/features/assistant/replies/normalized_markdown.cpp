#include "normalized_markdown.h"
#include <QRegularExpression>

// placeholders that are never displayed
static constexpr QChar hairSpace(0x200A), dollar(0xE010), lineBreak(0xE011);

// Characters that begin markup, unless there is a backslash before them.
static constexpr auto markup = "[\\\\*_`~$<&\\]]";

// A range (10~20), a multiplication (5*3), and a date at the beginning of a line (2026. 1. 15.),
// which would begin a list.
static constexpr auto literal =
    "(?<literal>(?<!~)~(?!~)|(?<=\\d)\\*(?=\\d)|^[ \\t>]*(?:[-*+][ \\t]+)?\\d+\\K\\.(?= *\\d+\\.))";
// A table directly below a line of text, code directly below a table, and a line below a signature,
// which would make it a heading.
static constexpr auto newBlock =
    "(?<block>(?<=[^\\n|])\\n(?=[^\\n]*\\|[^\\n]*\\n[ \\t]*\\|?[ \\t:]*-+[ \\t:]*\\|[-:| \\t]*$)"
    "|(?<=\\|)\\n(?=[ \\t]*```)"
    "|(?<=[^\\n])\\n(?=[ \\t]*(?:-{2,}|={2,})[ \\t]*$))";
// An item of a list to tick off.
static constexpr auto box = "(?<box>^[ \\t>]*[-*+][ \\t]+\\K\\[[ xX]\\](?=[ \\t]))";
// A line of a table that only has dashes.
static constexpr auto dashes =
    "(?<dashes>^[ \\t>]*\\|?(?:[ \\t]*:?-+:?[ \\t]*\\|)+(?:[ \\t]*:?-+:?)?[ \\t]*$)";

/// The parser wants three dashes for each column below the head. Other rows may contain dashes.
static QString lengthenDashes(QString line, const QString &before) {
    static const QRegularExpression column("-+");
    const bool belowHead =
        before.section('\n', -2, -2).contains('|') && !before.section('\n', -3, -3).contains('|');
    return belowHead ? line.replace(column, "---") : line;
}

QString normalizeMarkdown(const QString &markdown) {
    static const QRegularExpression special("(?<escaped>\\\\" + QString(markup) +
            ")|(?<code>```[\\s\\S]*?(?:```|\\z)|`[^`\\n]*`)|\\\\\\((?<tex>.+?)\\\\\\)|\\\\\\[(?<"
            "shown>["
            "\\s\\S]+?)\\\\\\]|(?<formula>\\$\\$[\\s\\S]+?\\$\\$|\\$(?![\\s$])[^$\\n]*(?<!\\s)\\$(?"
            "!"
            "\\d))"
            "|(?<dollar>\\$)|(?<break><br\\s*/?>)|(?<stars>\\*\\*)|(?<end>\\n\\s*\\n)|" +
            QString(literal) + '|' + newBlock + '|' + box + '|' + dashes,
        QRegularExpression::MultilineOption);
    QString text;
    qsizetype done = 0;
    bool bold = false;
    for (const auto &match : special.globalMatch(markdown)) {
        const auto is = [&](const char *name) { return match.capturedStart(name) >= 0; };
        text += QStringView(markdown).sliced(done, match.capturedStart() - done);
        done = match.capturedEnd();
        if (is("tex")) text += '$' + match.captured("tex").trimmed() + '$';
        else if (is("shown")) text += "$$" + match.captured("shown").trimmed() + "$$";
        else if (is("dollar")) text += dollar;
        else if (is("break")) text += lineBreak;
        else if (is("literal")) text += '\\' + match.captured();
        else if (is("block")) text += "\n\n";
        else if (is("box")) text += match.captured() == "[ ]" ? "☐" : "☑";
        else if (is("dashes"))
            text += lengthenDashes(match.captured(), markdown.first(match.capturedStart()));
        else if (is("stars")) {
            const QChar before = text.isEmpty() ? ' ' : text.back(),
                        after = done < markdown.size() ? markdown[done] : ' ';
            if (!bold && before.isLetterOrNumber() && after.isPunct()) text += hairSpace;
            text += "**";
            if (bold && before.isPunct() && after.isLetterOrNumber()) text += hairSpace;
            bold = !bold;
        } else {
            if (is("end")) bold = false;
            text += match.captured();
        }
    }
    return text + markdown.mid(done);
}

QString markdownOf(QString text) {
    static const QRegularExpression special('(' + QString(markup) + ')');
    return text.replace(special, "\\\\1");
}

QString withoutEscapes(QString markdown) {
    static const QRegularExpression escaped("\\\\(" + QString(markup) + ')');
    return markdown.replace(escaped, "\\1");
}

QString unescapeMarkdown(QString text) {
    return text.remove(hairSpace).replace(dollar, '$').replace(lineBreak, QChar::LineSeparator);
}
