#pragma once
#include <QStringList>

/// Splits text into chunks within the server's limit, between lines where possible.
QStringList chunkForSegmentation(const QString &text);
