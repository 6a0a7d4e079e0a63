#pragma once
#include "handwriting/handwriting_recognizer.h"
#include "known_characters.h"
#include "word_trie.h"

/// Reads a word written from left to right, each character in the usual order of its strokes. It
/// prefers words that exist.
class WordReader {
public:
    explicit WordReader(const QString &folder)
        : characters_(folder + "/characters"), words_(folder + "/words") {}
    /// At most five texts, the likeliest first.
    QStringList read(const QList<InkStroke> &ink) const;

private:
    struct Reading;
    Reading begin() const;
    Reading add(const Reading &before, const Guess &guess, double size) const;
    float ending(const Reading &whole) const;
    const KnownCharacters characters_;
    const WordTrie words_;
};
