#pragma once
#include "core/value.h"
#include <QImage>

/// A row of recognized text, or a column.
struct SeenRow {
    VALUE(SeenRow)
    FIELD(QString, text);
    FIELD(QRectF, box);  // in the image
    FIELD(bool, isColumn) = false;
};

/// The text of a game, and the image in which it was recognized.
struct SeenText {
    QList<SeenRow> rows;
    bool isSure = true;  // that no letter is misread
    QImage picture;

    QString text() const {
        QStringList texts;
        for (const SeenRow &row : rows) texts += row.text;
        return texts.join('\n').trimmed();
    }
};
