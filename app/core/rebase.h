#pragma once
#include "for_each_field.h"
#include <QStringList>

/// Takes over what somebody else changed between `from` and `to`. Fields that `mine` has changed
/// stay.
template <class T>
T rebase(T mine, const T &from, const T &to) {
    forEachField<T>([&](auto place) {
        const auto field = T::field(place).in;
        if (mine.*field == from.*field) mine.*field = to.*field;
    });
    return mine;
}

/// What an edit goes on from if each of `sent` may have been saved, though no answer came: that, in
/// the fields that have it now.
template <class T>
T editedSince(T from, const QList<T> &sent, const T &now) {
    forEachField<T>([&](auto place) {
        const auto field = T::field(place).in;
        for (const T &each : sent)
            if (each.*field == now.*field) from.*field = now.*field;
    });
    return from;
}

/// The same for tags of which both have added or removed some.
QStringList rebaseTags(QStringList mine, const QStringList &from, const QStringList &to);
/// The same for a text that both have continued. What was written here stays behind what somebody
/// else wrote meanwhile.
QString rebaseText(const QString &mine, const QString &from, const QString &to);
/// `editedSince` for a text that another device may have continued.
QString textEditedSince(const QString &from, const QString &sent, const QString &now);
