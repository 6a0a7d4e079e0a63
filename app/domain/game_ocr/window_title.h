#pragma once
#include <QRegularExpression>

/// Whether a window that was titled "PAGE — PROGRAM" has another page now, which may be private,
/// such as that of a browser in which a game was played. The title of the same page may still
/// change, as "Rain, Chapter 1" does to "(1) Rain, Chapter 2". Games name themselves there, not
/// their program.
inline bool showsOtherPage(const QString &title, const QString &before, const QString &program) {
    static const QRegularExpression separator(" [—–-] "), count("^\\(\\d+\\) ");
    const auto lettersOf = [](QString text) {
        return text.toLower().removeIf([](QChar letter) { return !letter.isLetter(); });
    };
    QStringList parts = QString(before).remove(count).split(separator);
    const QString named = lettersOf(parts.takeLast()), running = lettersOf(program);
    if (named.isEmpty() || (!running.contains(named) && !named.contains(running))) return false;
    return std::ranges::any_of(parts, [&](const QString &part) {
        return !title.contains(QStringView(part).left((part.size() + 1) / 2));
    });
}
