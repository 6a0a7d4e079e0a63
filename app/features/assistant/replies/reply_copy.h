#pragma once
#include <QList>
#include <QString>

class QTextDocument;

/// The plain text of a document for copying, with the document position of each character. Omits
/// furigana and citations. Formulas become TeX, and table cells are separated by tabs.
struct PlainText {
    QString text;
    QList<int> places;
};
PlainText plainTextOf(const QTextDocument &document, int from = 0, int to = -1);
/// The same for screen readers, which don't say furigana: with the readings that the model wrote.
QString spokenTextOf(const QTextDocument &document);
