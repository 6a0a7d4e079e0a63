#include "text_corrections.h"
#include "domain/game_ocr/letter_distance.h"

/// Whether the learner has corrected a few letters, not entered another text: 左へ for 右へ.
static bool isCorrection(const QString &misread, const QString &edited) {
    if (misread.size() != edited.size()) return false;
    qsizetype different = 0;
    for (qsizetype i = 0; i < misread.size(); ++i) {
        if (misread[i] == edited[i]) continue;
        if (tellsApart(misread[i], edited[i])) return false;
        ++different;
    }
    return different && different <= std::max<qsizetype>(1, misread.size() / 3);
}

void TextCorrections::learn(const QString &shown, const QString &edited) {
    const QStringList before = shown.split('\n'), after = edited.split('\n');
    if (before.size() != after.size()) return;
    for (qsizetype i = 0; i < before.size(); ++i)
        if (isCorrection(before[i], after[i]) && !rows_.removeOne(std::pair(after[i], before[i])))
            rows_ += {before[i], after[i]};
}

QString TextCorrections::corrected(QString text) const {
    QStringList rows = text.split('\n');
    for (QString &row : rows)
        for (const auto &[misread, right] : rows_)
            if (row == misread) row = right;
    return rows.join('\n');
}
