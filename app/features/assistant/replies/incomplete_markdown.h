#pragma once
#include <QString>

/// The Markdown of a reply that is still being written, as if it ended well here: what was begun is
/// closed, and marks whose meaning is still open wait. So nobody sees a star, a bar or a bracket
/// that the next word turns into something else.
QString closeOpenMarkdown(const QString &markdown);
/// The fence of the code block in which the text ends, or nothing.
QString openFence(const QString &text);
