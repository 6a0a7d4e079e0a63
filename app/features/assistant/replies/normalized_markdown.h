#pragma once
#include <QString>

/// Adapts Markdown of language models to the parser:
/// - **“this”**는 is bold, although a letter follows the quotation mark,
/// - "$5 and $10" is no formula, but \(x\) and \[x\] are,
/// - <br> is a line break.
QString normalizeMarkdown(const QString &markdown);
/// Markdown that shows a text as it is, such as the name of a wordbook.
QString markdownOf(QString text);
/// Reverts `markdownOf`.
QString withoutEscapes(QString markdown);
/// Reverts the placeholders of `normalizeMarkdown` in a piece of text.
QString unescapeMarkdown(QString text);
