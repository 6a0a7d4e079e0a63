#pragma once
#include <QFile>

/// A trie of Japanese words with their inflected forms. The file is memory-mapped, so that only the
/// visited pages use memory.
class WordTrie {
public:
    explicit WordTrie(const QString &file);
    using Node = quint32;
    static constexpr Node nowhere = 0;
    Node start() const { return links_[0]; }
    Node after(Node place, char16_t letter) const;
    enum Word { None, Known, Common };
    Word endingAt(Node place) const { return Word(links_[place]); }

private:
    QFile file_;
    // Each node starts with its number of children and the kind of word that ends there. Then
    // follow the sorted characters of its children, each with the index of its node.
    const quint32 *links_;
    const char16_t *letters_;
};
