#include "text_corrections.h"

/// Whether the learner has corrected letters, not entered another text. Of a short row, such as the
/// speaker's name, none may be kept.
static bool isCorrection(const QString &misread, const QString &edited) {
    const auto kept =
        std::ranges::count_if(edited, [&](QChar letter) { return misread.contains(letter); });
    return misread != edited && 2 * kept >= std::max(misread.size(), edited.size());
}

void TextCorrections::learn(const QString &shown, const QString &edited) {
    const QStringList before = shown.split('\n'), after = edited.split('\n');
    if (before.size() != after.size() || !isCorrection(shown, edited)) return;
    for (qsizetype i = 0; i < before.size(); ++i)
        if (before[i] != after[i]) rows_ += {before[i], after[i]};
}

QString TextCorrections::corrected(QString text) const {
    QStringList rows = text.split('\n');
    for (QString &row : rows)
        for (const auto &[misread, right] : rows_)
            if (row == misread) row = right;
    return rows.join('\n');
}
