#pragma once
#include <QString>

/// Completes the Markdown of a streaming reply: closes open markup, and hides characters whose
/// meaning is still open. So no markup flashes up that the next characters would turn into
/// something else.
QString closeOpenMarkdown(const QString &markdown);
/// The fence of an unclosed code block at the end, or empty.
QString openFence(const QString &text);
/// The first two lines of a table that isn't closed at the end, or empty.
QString headOfTable(const QString &text);
