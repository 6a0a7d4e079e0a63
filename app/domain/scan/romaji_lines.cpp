#include "romaji_lines.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"
#include <QRegularExpression>

/// Changes the column of a list that is in romaji, if the other one isn't: neko - cat.
static QString withRomajiInColumn(const QString &text) {
    static constexpr int fewest = 3;
    static const QRegularExpression row(
        "^([^A-Za-zĀ-ū]*)([A-Za-zĀ-ū' ]+?)"
        "(\\t|  | *[-–—=:|;,/(→])(.*?)([A-Za-zĀ-ū' ]+)([^A-Za-zĀ-ū]*)$");
    for (const int column : {2, 5}) {
        QStringList lines = text.split('\n');
        int changed = 0, kept = 0;
        for (QString &line : lines) {
            const auto match = row.match(line);
            if (!match.hasMatch() || std::ranges::any_of(line, isJapanese)) continue;
            const QString kana = readingOfRomaji(match.captured(column).toLower().remove(' '));
            if (std::ranges::all_of(kana, isJapanese)) ++changed;
            else ++kept;
            line.replace(match.capturedStart(column), match.capturedLength(column), kana);
        }
        if (changed >= fewest && !kept) return lines.join('\n');
    }
    return text;
}

QString withRomajiAsKana(const QString &text) {
    static const QRegularExpression word("[A-Za-zĀ-ū]+"), heading("[A-Za-z][^A-Za-z]*[0-9]");
    QStringList lines = text.split('\n');
    int together = 0, most = 0;
    for (QString &line : lines) {
        const bool isInJapanese = std::ranges::any_of(line, isJapanese);
        if (isInJapanese) together = 0;
        if (isInJapanese || line.contains(heading)) continue;
        QString kana;
        int words = 0;
        for (const auto &found : word.globalMatch(line)) {
            kana = readingOfRomaji(found.captured().toLower());
            if (!std::ranges::all_of(kana, isJapanese)) return withRomajiInColumn(text);
            ++words;
        }
        if (words == 1 && line != line.toUpper()) line.replace(word, kana);
        if (words) most = std::max(most, ++together);
    }
    const bool isMixed = std::ranges::any_of(text, isJapanese);
    return isMixed && most < 2 ? text : lines.join('\n');
}
