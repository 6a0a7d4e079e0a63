#pragma once
#include <QList>
#include <QRandomGenerator>

template <class T>
QList<T> &shuffleInPlace(QList<T> &list, QRandomGenerator &random) {
    for (qsizetype i = list.size() - 1; i > 0; --i) list.swapItemsAt(i, random.bounded(i + 1));
    return list;
}
