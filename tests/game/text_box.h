#pragma once
#include <QPainter>

/// Renders the text box of a game. "~" stands for the blinking icon, "^" for its other position,
/// and "_" for a flat one.
inline QImage textBox(const QString &said) {
    QImage picture(1040, 160, QImage::Format_RGB32);
    picture.fill("#101828");
    QPainter painter(&picture);
    painter.setPen(Qt::white);
    QFont font("Noto Sans CJK JP");
    font.setPixelSize(28);
    painter.setFont(font);
    painter.drawText(32, 52, QString(said).remove('~').remove('^').remove('_'));
    if (said.contains('_')) painter.fillRect(992, 130, 14, 8, Qt::white);
    if (said.contains('~') || said.contains('^'))
        painter.drawText(992, said.contains('^') ? 130 : 138, "▽");
    return picture;
}
