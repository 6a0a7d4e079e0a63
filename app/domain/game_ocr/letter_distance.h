#pragma once
#include <QStringView>
#include <algorithm>

/// Whether the edit distance is at most `letters`.
inline bool isWithin(int letters, QStringView a, QStringView b) {
    while (!a.isEmpty() && !b.isEmpty() && a.front() == b.front()) a = a.sliced(1), b = b.sliced(1);
    if (a.isEmpty() || b.isEmpty()) return std::max(a.size(), b.size()) <= letters;
    return letters > 0 &&
        (isWithin(letters - 1, a.sliced(1), b.sliced(1)) || isWithin(letters - 1, a.sliced(1), b) ||
            isWithin(letters - 1, a, b.sliced(1)));
}
