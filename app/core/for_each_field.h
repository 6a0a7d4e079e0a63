#pragma once
#include "value.h"

/// Calls `use` with the place of each field of a value type: `T::field(place)` has its name.
template <class T>
void forEachField(auto use) {
    [&]<int... places>(std::integer_sequence<int, places...>) { (use(FieldIndex<places>()), ...); }(
        std::make_integer_sequence<int, fieldCount<T>()>());
}
