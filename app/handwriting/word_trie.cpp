#include "word_trie.h"
#include <algorithm>

WordTrie::WordTrie(const QString &file) : file_(file) {
    const uchar *bytes = file_.open(QIODevice::ReadOnly) ? file_.map(0, file_.size()) : nullptr;
    if (!bytes) qFatal("No words in %s", qPrintable(file));
    const qint64 entries = file_.size() / qint64(sizeof *links_ + sizeof *letters_);
    links_ = reinterpret_cast<const quint32 *>(bytes);
    letters_ = reinterpret_cast<const char16_t *>(links_ + entries);
}

WordTrie::Node WordTrie::after(Node place, char16_t letter) const {
    const char16_t *first = letters_ + place + 1, *end = first + letters_[place],
                   *found = std::lower_bound(first, end, letter);
    return found < end && *found == letter ? links_[found - letters_] : nowhere;
}
