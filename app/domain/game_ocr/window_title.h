#pragma once
#include <QRegularExpression>

/// Whether a window that was titled "PAGE — PROGRAM" has another page now, which may be private,
/// such as that of a browser in which a game was played. The title of the same page may still
/// change, as "Rain (1)" does to "Rain (2)".
inline bool showsOtherPage(const QString &title, const QString &before) {
    static const QRegularExpression form("\\A(.+) [—–-] .+\\z");
    const QString page = form.match(before).captured(1);
    const auto same = std::ranges::mismatch(page, title).in1 - page.begin();
    return same * 2 < page.size();
}
