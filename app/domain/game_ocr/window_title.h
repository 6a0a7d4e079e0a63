#pragma once
#include <QRegularExpression>

/// Whether a window that was titled "PAGE — PROGRAM" has another page now, which may be private,
/// such as that of a browser in which a game was played. The title of the same page may still
/// change, as "Rain (1)" does to "Rain (2)". Games name themselves in their titles, not their
/// program.
inline bool showsOtherPage(const QString &title, const QString &before, const QString &program) {
    static const QRegularExpression form("\\A(.+) [—–-] (.+?)\\z");
    const auto match = form.match(before);
    const auto lettersOf = [](QString text) {
        return text.toLower().removeIf([](QChar letter) { return !letter.isLetter(); });
    };
    const QString named = lettersOf(match.captured(2)), running = lettersOf(program);
    if (named.isEmpty() || (!running.contains(named) && !named.contains(running))) return false;
    const QString page = match.captured(1);
    const auto same = std::ranges::mismatch(page, title).in1 - page.begin();
    return same * 2 < page.size();
}
