#pragma once
#include <QString>

/// Markdown as models write it, made plain for the parser:
/// - **“this”**는 is bold although a letter follows the quotation mark,
/// - "$5 and $10" is no formula, while \(x\) and \[x\] are some,
/// - <br> is a line break.
QString normalizeMarkdown(const QString &markdown);
/// Takes back what `normalizeMarkdown` wrote in the place of letters.
QString unescapeMarkdown(QString text);
