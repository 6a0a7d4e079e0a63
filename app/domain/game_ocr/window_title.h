#pragma once
#include <QRegularExpression>
#include <QSet>

/// Whether a title names a film, as those of players do: the next one is nothing private.
inline bool namesFilm(const QString &title) {
    static const QRegularExpression film(
        "\\.(mkv|mp4|m4v|webm|avi|mov|wmv|mpe?g|ogv|flv|m?ts)\\b|\\bmedia player$",
        QRegularExpression::CaseInsensitiveOption);
    return title.contains(film);
}

/// Whether a window that was titled "PAGE — PROGRAM" has another page now, which may be private,
/// such as that of a browser in which a game was played. The title of the same page may still
/// change, as "Rain, Chapter 1" does to "(1) Rain, Chapter 2". Games name themselves there, not
/// their program. A page that is still loading has no title.
inline bool showsOtherPage(const QString &title, const QString &before, const QString &program) {
    static const QRegularExpression separator(" [—–-] "), count("^\\(\\d+\\) ");
    const auto lettersOf = [](QString text) {
        return text.toLower().removeIf([](QChar letter) { return !letter.isLetter(); });
    };
    QStringList parts = QString(before).remove(count).split(separator);
    const QString named = lettersOf(parts.takeLast()), running = lettersOf(program);
    if (named.isEmpty() || (!running.contains(named) && !named.contains(running))) return false;
    // between two films, a player has only its own name
    if (namesFilm(before) && (namesFilm(title) || lettersOf(title) == named)) return false;
    if (parts.isEmpty())
        return title != before && title.endsWith(before) && title.contains(separator);
    return std::ranges::any_of(parts, [&](const QString &part) {
        return !title.contains(QStringView(part).left((part.size() + 1) / 2));
    });
}

/// Whether a newly opened window of the program may be the game that was titled `before`. The name
/// of a game stays while chapters and numbers change. Titles of an emulator share words that belong
/// to none of its games, such as "OpenGL", and each has words of its own.
inline bool mayBeSameGame(const QString &title, const QString &before, const QString &program) {
    static const QRegularExpression chapter(
        "第.{1,3}[章話幕部]|[序終]章|体験版|(chapter|episode|part|day|ver)?[\\s.]*\\d[\\d.]*(\\s*"
        "fps)?",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption),
        // including words such as "the"
        separator("(\\P{L}|\\b[a-z]{1,3}\\b)+", QRegularExpression::UseUnicodePropertiesOption);
    const auto namesIn = [](const QString &text) {
        const QStringList words =
            text.toLower().replace(chapter, " ").split(separator, Qt::SkipEmptyParts);
        return QSet(words.begin(), words.end());
    };
    if (title == before || (namesFilm(title) && namesFilm(before))) return true;
    if (showsOtherPage(title, before, program)) return false;
    const auto now = namesIn(title) - namesIn(program), then = namesIn(before) - namesIn(program);
    const auto shared = now & then;
    const auto isJapanese = [](const QString &word) { return word[0] >= u'ぁ'; };
    return now.isEmpty() || std::ranges::any_of(shared, isJapanese) ||
        (!shared.isEmpty() && (now == shared || then == shared));
}
