#pragma once
#include <QFile>
#include <QMap>
#include <QPainter>
#include <QRegularExpression>

/// Normalized text without whitespace, which doesn't count.
inline QString lettersOf(const QString &text) {
    static const QRegularExpression blanks(R"(\\n|\s)");
    return text.normalized(QString::NormalizationForm_KC).remove(blanks);
}

/// The expected texts by image.
inline QMap<QString, QString> textsOnPictures(const QString &folder) {
    QFile file(folder + "/texts.tsv");
    if (!file.open(QIODevice::ReadOnly)) qFatal("%s", qPrintable(file.errorString()));
    QMap<QString, QString> texts;
    for (const QByteArray &line : file.readAll().trimmed().split('\n'))
        texts[line.split('\t')[0]] = lettersOf(line.split('\t')[1]);
    return texts;
}

/// Edit distance between recognized and real text.
inline int wrongLetters(const QString &read, const QString &real) {
    // the previous row of the distance matrix
    QList<int> wrong(real.size() + 1);
    std::iota(wrong.begin(), wrong.end(), 0);
    for (const QChar letter : lettersOf(read)) {
        int before = wrong[0]++;
        for (qsizetype i = 0; i < real.size(); ++i) {
            const int changed = before + (letter != real[i]);
            before = wrong[i + 1];
            wrong[i + 1] = std::min({changed, before + 1, wrong[i] + 1});
        }
    }
    return wrong.back();
}

/// An image on which `draw` writes in this font.
inline QImage pictureOfText(QSize size, const QString &family, int letterSize,
    const std::function<void(QPainter &)> &draw, const QColor &paper = Qt::white) {
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(paper);
    QPainter painter(&picture);
    QFont font(family);
    font.setPixelSize(letterSize);
    painter.setFont(font);
    draw(painter);
    painter.end();
    return picture;
}
