#pragma once
#include "value.h"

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
