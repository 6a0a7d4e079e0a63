#pragma once
#include "handwriting/handwriting_recognizer.h"
#include "known_characters.h"
#include "word_trie.h"
#include "written_line.h"

/// Recognizes words written from left to right or downwards. Between similar characters, prefers
/// words of the dictionary.
class WordReader {
public:
    explicit WordReader(const QString &folder)
        : characters_(folder + "/characters"), words_(folder + "/words") {}
    /// Returns at most five texts, the most likely first.
    QStringList read(const QList<InkStroke> &ink) const;

private:
    struct Reading;
    struct Result {
        QStringList texts;
        float drawn = 0;  // of the first text
    };
    using Match = std::vector<Candidate> (KnownCharacters::*)(const CharacterShape &) const;
    Result read(const WrittenLine &line, Match match) const;
    Reading begin() const;
    Reading add(
        const Reading &before, const Candidate &candidate, const CharacterShape &written) const;
    float ending(const Reading &whole) const;
    const KnownCharacters characters_;
    const WordTrie words_;
};
