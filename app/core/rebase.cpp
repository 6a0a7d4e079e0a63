#include "rebase.h"

QStringList rebaseTags(QStringList mine, const QStringList &from, const QStringList &to) {
    if (mine == from) return to;
    mine.removeIf([&](const QString &tag) { return from.contains(tag) && !to.contains(tag); });
    for (const QString &tag : to)
        if (!from.contains(tag) && !mine.contains(tag)) mine += tag;
    return mine;
}

QString rebaseText(const QString &mine, const QString &from, const QString &to) {
    if (mine == from) return to;
    if (from == to || to.isEmpty()) return mine;
    if (mine.isEmpty() || mine.trimmed() == to) return to;
    const bool added = !from.isEmpty() && mine.startsWith(from);
    return added ? to + mine.mid(from.size()) : to + ' ' + mine;
}

QString textEditedSince(const QString &from, const QString &sent, const QString &now) {
    const bool isCloser = sent.size() > from.size() || !now.startsWith(from);
    return isCloser && !sent.isEmpty() && now.startsWith(sent) ? sent : from;
}
