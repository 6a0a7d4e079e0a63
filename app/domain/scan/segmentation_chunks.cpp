#include "segmentation_chunks.h"
#include <QRegularExpression>

constexpr qsizetype longest = 200;

QStringList chunkForSegmentation(const QString &text) {
    static const QRegularExpression lineEnd("\r\n|\r|\n");
    QStringList chunks;
    QString chunk;
    const auto finish = [&] {
        if (!chunk.isEmpty()) chunks += std::exchange(chunk, {});
    };
    for (QStringView line : QStringView(text).split(lineEnd, Qt::SkipEmptyParts)) {
        while (line.size() > longest) {
            finish();
            // don't split a surrogate pair
            const qsizetype end = line[longest].isLowSurrogate() ? longest - 1 : longest;
            chunks += line.first(end).toString();
            line = line.sliced(end);
        }
        if (chunk.size() + 1 + line.size() > longest) finish();
        if (!chunk.isEmpty()) chunk += '\n';
        chunk += line;
    }
    finish();
    return chunks;
}
