#include "game_term.h"
#include "core/japanese.h"
#include <QRegularExpression>

bool validGameTerm(const QString &term) {
    static const QString letters = QString("ぁ-ゖァ-ヺ") + kanjiRange;
    static const QRegularExpression japanese("[" + letters + "]"),
        word("^[" + letters + "A-Za-z0-9々〆ヵヶー・]+$");
    return term.toUcs4().size() <= 50 && term.contains(japanese) && term.contains(word);
}
