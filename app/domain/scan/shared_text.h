#pragma once
#include <QString>

enum class SharedTextKind { Word, Sentence };

struct SharedText {
    SharedTextKind kind;
    QString text;  // without blanks around it
};

/// Tells whether a text that came from elsewhere is one word or has to be searched for words.
SharedText classifySharedText(const QString &text);
