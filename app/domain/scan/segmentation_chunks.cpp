#include "segmentation_chunks.h"
#include "core/japanese.h"
#include <QRegularExpression>

QString normalizedForSegmentation(QString text) {
    static const QRegularExpression number("([①-⑳])(?=\\S)");
    return nfkc(text.replace(number, "\\1 "));
}

constexpr qsizetype longest = 200;

/// After a clause or blank if possible, so that no word is split. Never within a surrogate pair.
static qsizetype endOfChunk(QStringView line) {
    for (qsizetype end = longest; end > 0; --end)
        if (QStringView(u"、。！？!? ").contains(line[end - 1])) return end;
    return line[longest].isLowSurrogate() ? longest - 1 : longest;
}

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
            const qsizetype end = endOfChunk(line);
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
