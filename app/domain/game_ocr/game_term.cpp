#include "game_term.h"
#include <QRegularExpression>

bool validGameTerm(const QString &term) {
    static const QRegularExpression japanese("[ぁ-ゖァ-ヺ一-鿿㐀-䶿]"),
        word("^[ぁ-ゖァ-ヺ一-鿿㐀-䶿A-Za-z0-9々〆ヵヶー・]+$");
    return term.toUcs4().size() <= 50 && term.contains(japanese) && term.contains(word);
}
