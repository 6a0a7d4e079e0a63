#include "romaji_lines.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"
#include <QRegularExpression>

QString withRomajiAsKana(const QString &text) {
    static const QRegularExpression word("[A-Za-z]+");
    QStringList lines = text.split('\n');
    for (QString &line : lines) {
        if (std::ranges::any_of(line, isJapanese)) continue;
        QString kana;
        int words = 0;
        for (const auto &found : word.globalMatch(line)) {
            kana = readingOfRomaji(found.captured().toLower());
            if (!std::ranges::all_of(kana, isJapanese)) return text;
            ++words;
        }
        if (words == 1 && line != line.toUpper()) line.replace(word, kana);
    }
    return lines.join('\n');
}
