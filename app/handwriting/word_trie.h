#pragma once
#include <QFile>

/// Japanese words and their inflected forms, as a graph: some first letters lead to a place, and
/// from there the next letter leads on. The file is mapped into memory, so that only what is looked
/// at takes room.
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
    // At a place stand how many letters may follow and which word ends there. After it come those
    // letters, sorted, and where each leads.
    const quint32 *links_;
    const char16_t *letters_;
};
