#include "normalized_markdown.h"
#include <QRegularExpression>

// placeholders that are never displayed
static constexpr QChar hairSpace(0x200A), dollar(0xE010), lineBreak(0xE011);

// Characters that begin markup, unless there is a backslash before them.
static constexpr auto markup = R"([\\*_`~$<&\]])";

// What the parser would misread, or another parser reads in another way.
static constexpr std::string_view patterns[] = {
    R"(```[\s\S]*?(?:```|\z)|`[^`\n]*`)",
    R"(\\\((?<tex>.+?)\\\))",
    R"(\\\[(?<shown>[\s\S]+?)\\\])",
    // no amounts, such as "$5 and $10" or "US$5 and US$10"
    R"(\$\$[\s\S]+?\$\$|(?<![A-Za-z])\$(?![\s$])[^$\n]*(?<!\s)\$(?!\d))",
    R"((?<dollar>\$))",
    R"((?<break><br\s*/?>))",
    R"((?<stars>\*\*))",
    R"((?<end>\n\s*\n))",
    // a range (10~20), a multiplication (5*3), a date at the beginning of a line (2026. 1. 15.),
    // which would begin a list, and a word in brackets ([뜻]: 먹다), which would define a link
    R"((?<literal>(?<!~)~(?!~)|(?<=\d)\*(?=\d)|^[ \t>]*(?:[-*+][ \t]+)?\d+\K\.(?= *\d+\.))"
    R"(|^[ \t>]*(?:(?:[-*+]|\d+[.)])[ \t]+)?\K\[(?=[^\]\n]+\]:(?!\s*<?https?:))))",
    // a table directly below a line of text, code directly below a table, and a line below a
    // signature, which would make it a heading
    R"((?<block>(?<=[^\n|])\n(?=[^\n]*\|[^\n]*\n[ \t]*\|?[ \t:]*-+[ \t:]*\|[-:| \t]*$))"
    R"(|(?<=\|)\n(?=[ \t]*```))"
    R"(|(?<=[^\n])\n(?=[ \t]*(?:-{2,}|={2,})[ \t]*$)))",
    // an item of a list to tick off
    R"((?<box>^[ \t>]*[-*+][ \t]+\K\[[ xX]\](?=[ \t])))",
    // an item below another one, as models indent it: too little from 10. on
    R"((?<below>^ {3}(?=[-*+] )))",
    // a line of a table that only has dashes
    R"((?<dashes>^[ \t>]*\|?(?:[ \t]*:?-+:?[ \t]*\|)+(?:[ \t]*:?-+:?)?[ \t]*$))",
};

/// The parser wants three dashes for each column below the head. Other rows may contain dashes.
static QString lengthenDashes(QString line, const QString &before) {
    static const QRegularExpression column("-+");
    const bool belowHead =
        before.section('\n', -2, -2).contains('|') && !before.section('\n', -3, -3).contains('|');
    return belowHead ? line.replace(column, "---") : line;
}

/// Whether an item with a number of several digits goes on after this text.
static bool isInLongItem(QStringView text) {
    static const QRegularExpression item("^\\d{2,}[.)] ");
    while (!text.isEmpty()) {
        const auto end = text.chopped(1).lastIndexOf('\n') + 1;
        const QStringView line = text.sliced(end);
        if (line != u"\n" && !line.startsWith(' ')) return item.match(line).hasMatch();
        text.truncate(end);
    }
    return false;
}

static QRegularExpression anyPattern() {
    QStringList all{"\\\\" + QString(markup)};
    for (const std::string_view pattern : patterns) all += QString::fromLatin1(pattern);
    return QRegularExpression(all.join('|'), QRegularExpression::MultilineOption);
}

/// What the parser takes for punctuation beside letters: **C++** too.
static bool isPunctuation(QChar letter) {
    return letter.isPunct() || (letter.unicode() < 128 && letter.isSymbol());
}

QString normalizeMarkdown(const QString &markdown) {
    static const QRegularExpression special = anyPattern();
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
        else if (is("below"))
            text += isInLongItem(QStringView(markdown).first(done - 3)) ? "    " : "   ";
        else if (is("box")) text += match.captured() == "[ ]" ? "☐" : "☑";
        else if (is("dashes"))
            text += lengthenDashes(match.captured(), markdown.first(match.capturedStart()));
        else if (is("stars")) {
            const QChar before = text.isEmpty() ? ' ' : text.back(),
                        after = done < markdown.size() ? markdown[done] : ' ';
            if (!bold && before.isLetterOrNumber() && isPunctuation(after)) text += hairSpace;
            text += "**";
            if (bold && isPunctuation(before) && after.isLetterOrNumber()) text += hairSpace;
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
