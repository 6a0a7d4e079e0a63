#pragma once
#include "value.h"
#include <QStringList>

/// Takes over what somebody else changed between `from` and `to`. Fields that `mine` has changed
/// stay.
template <class T>
T rebase(T mine, const T &from, const T &to) {
    const auto follow = [&](auto field) {
        if (mine.*field == from.*field) mine.*field = to.*field;
    };
    [&]<int... places>(std::integer_sequence<int, places...>) {
        (follow(T::field(FieldIndex<places>()).in), ...);
    }(std::make_integer_sequence<int, fieldCount<T>()>());
    return mine;
}

/// The same for tags of which both have added or removed some.
QStringList rebaseTags(QStringList mine, const QStringList &from, const QStringList &to);
/// The same for a text that both have continued. What was written here stays behind what somebody
/// else wrote meanwhile.
QString rebaseText(const QString &mine, const QString &from, const QString &to);
