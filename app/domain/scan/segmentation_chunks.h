#pragma once
#include <QStringList>

/// Sets a number apart from the kana of its row, since text recognition removes blanks: ひゃく 100.
QString withNumbersApart(QString text);

/// `nfkc`, but numbers in circles stay apart from what follows: 味 in ⑤味 is no counter. Letters
/// that are set apart are joined.
QString normalizedForSegmentation(QString text);

/// Splits text into chunks within the server's limit, between lines where possible.
QStringList chunkForSegmentation(const QString &text);
