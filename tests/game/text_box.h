#pragma once
#include "domain/game_ocr/seen_text.h"
#include <QPainter>
#include <QRegularExpression>

/// What is to be read in the text box below.
inline QString lettersOfBox(QString said) { return said.remove(QRegularExpression("[~^_#]")); }

inline int leftOf(const QString &said) { return said.contains('#') ? 400 : 32; }

/// Renders the text box of a game. "~" stands for the blinking icon, "^" for its other position,
/// and "_" for a flat one. "#" is a menu that covers the text box.
inline QImage textBox(const QString &said, QSize size = {1040, 160}) {
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(said.contains('#') ? "#405060" : "#101828");
    QPainter painter(&picture);
    painter.setPen(Qt::white);
    QFont font("Noto Sans CJK JP");
    font.setPixelSize(28);
    painter.setFont(font);
    int row = 52;
    for (const QString &text : lettersOfBox(said).split('\n'))
        painter.drawText(leftOf(said), std::exchange(row, row + 32), text);
    const int x = size.width() - 48, y = size.height() - 30;
    if (said.contains('_')) painter.fillRect(x, y, 24, 12, Qt::white);
    if (said.contains('~') || said.contains('^'))
        painter.drawText(x, said.contains('^') ? y : y + 8, "▽");
    return picture;
}

/// The rows of the text box, recognized as `read`. Blanks may indent them.
inline QList<SeenRow> rowsIn(const QString &said, const QString &read) {
    QList<SeenRow> rows;
    const QStringList texts = read.split('\n', Qt::SkipEmptyParts);
    int row = 52;
    for (const QString &text : lettersOfBox(said).split('\n')) {
        const qsizetype number = rows.size();
        const double letters = double(text.trimmed().size()),
                     indent = double(text.size()) - letters;
        if (letters > 0 && number < texts.size())
            rows += {.text = texts[number].trimmed(),
                .box = QRectF(leftOf(said) + 28 * indent, row - 24, 28 * letters, 27)};
        row += 32;
    }
    return rows;
}
