#include "clipboard.h"
#include "picture.h"
#include <QMimeData>
#include <QRegularExpression>

QByteArray copiedPicture(const QMimeData &copied) {
    for (const QString &format : copied.formats())
        if (pictureFormats.contains(format.section("image/", 1).toLatin1()))
            return copied.data(format);
    return {};
}

QString copiedText(const QMimeData &copied) {
    static const QRegularExpression ruby(
        "([^<>\\s]+)\\s*(?:<(?!rt)[^>]*>[\\s(（]*)*<rt[^>]*>(?:<[^>]*>)*([^<>]+)");
    QString text = copied.text();
    qsizetype end = 0;
    int missing = 0;  // in a row: other browsers copy them in brackets
    for (const auto &match : ruby.globalMatch(copied.html())) {
        const QString word = match.captured(1), reading = match.captured(2).trimmed();
        const qsizetype place = text.indexOf(word + reading, end);
        if (place < 0 && ++missing > 20) break;
        if (place < 0) continue;
        missing = 0;
        end = place + word.size();
        text.replace(end, reading.size(), '(' + reading + ')');
        end += reading.size() + 2;
    }
    return text;
}

QList<QUrl> copiedFiles(const QMimeData &copied) {
    const QList<QUrl> files = copied.urls();
    return std::ranges::all_of(files, &QUrl::isLocalFile) ? files : QList<QUrl>();
}
