#include "romaji_lines.h"
#include "core/japanese.h"
#include "domain/text/romaji_kana.h"
#include <QRegularExpression>

QString withRomajiAsKana(const QString &text) {
    static const QRegularExpression word("[A-Za-z]+"), heading("[A-Za-z][^A-Za-z]*[0-9]");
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
            if (!std::ranges::all_of(kana, isJapanese)) return text;
            ++words;
        }
        if (words == 1 && line != line.toUpper()) line.replace(word, kana);
        if (words) most = std::max(most, ++together);
    }
    const bool isMixed = std::ranges::any_of(text, isJapanese);
    return isMixed && most < 2 ? text : lines.join('\n');
}
