#pragma once
#include "handwriting/handwriting_recognizer.h"
#include "known_characters.h"
#include "word_trie.h"

/// Recognizes words written from left to right, with characters in the usual stroke order. Between
/// similar characters, prefers words of the dictionary.
class WordReader {
public:
    explicit WordReader(const QString &folder)
        : characters_(folder + "/characters"), words_(folder + "/words") {}
    /// Returns at most five texts, the most likely first.
    QStringList read(const QList<InkStroke> &ink) const;

private:
    struct Reading;
    Reading begin() const;
    Reading add(const Reading &before, const Candidate &candidate, double size) const;
    float ending(const Reading &whole) const;
    const KnownCharacters characters_;
    const WordTrie words_;
};
