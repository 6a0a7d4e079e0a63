#include "written_readings.h"
#include "core/japanese.h"
#include <QRegularExpression>

WrittenReadings writtenReadings(const QStringList &lines) {
    static const QString kana = "[ぁ-ゖァ-ヺー]+", more = "(?:[ ・/／、,]+" + kana + ")*",
                         bracket =
                             "[ \\t]*[（(\\[［【〔](?<kana>" + kana + ")" + more + "[)）\\]］】〕]",
                         column = "\\t+(?<column>" + kana + ")(?=\\t|$)";
    static const QRegularExpression pattern(
        QString("(?<word>[%1]+)(?<reading>%2|%3)").arg(readableRange, bracket, column),
        QRegularExpression::MultilineOption);
    WrittenReadings found{.lines = lines};
    for (QString &line : found.lines) {
        for (const auto &match : pattern.globalMatch(QString(line))) {
            const QString word = match.captured("word");
            if (!hasKanji(word)) continue;
            found.readings += {word, match.captured("kana") + match.captured("column")};
            const qsizetype length = match.capturedLength("reading");
            line.replace(match.capturedStart("reading"), length, QString(length, ' '));
        }
    }
    return found;
}

QString WrittenReadings::of(const QString &term) const {
    for (const auto &[word, reading] : readings)
        if (hasKanji(term) && word.endsWith(term)) return reading;
    return {};
}
