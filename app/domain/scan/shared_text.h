#pragma once
#include <QString>

enum class SharedTextKind { Word, Sentence };

struct SharedText {
    SharedTextKind kind;
    QString text;  // trimmed
};

/// Whether shared text is a single word, or a text to search for words.
SharedText classifySharedText(const QString &text);
