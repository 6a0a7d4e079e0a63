#pragma once
#include <QList>
#include <QString>

class QTextDocument;

/// What is written in a document, as a learner would type it, and where each letter of it stands
/// there. Readings and citations are no part of it, formulas are TeX, and the cells of a table are
/// parted by tabs.
struct PlainText {
    QString text;
    QList<int> places;
};
PlainText plainTextOf(const QTextDocument &document, int from = 0, int to = -1);
