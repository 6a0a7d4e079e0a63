#pragma once
#include "core/value.h"

class QTextDocument;

/// A decoration of a reply that QML draws, such as a box or furigana.
struct ReplyMark {
    VALUE(ReplyMark)
    QML_VALUE_TYPE(replyMark)
    FIELD(QString, id);
    FIELD(double, x);
    FIELD(double, y);
    FIELD(double, width);
    FIELD(double, height);
    FIELD(QString, text);    // furigana or TeX
    FIELD(int, number) = 0;  // index of a source, or font size of furigana
};

/// All decorations of a document by type.
struct ReplyMarks {
    QList<ReplyMark> boxes, lines, readings, citations, formulas;
};
ReplyMarks marksIn(const QTextDocument &text);
