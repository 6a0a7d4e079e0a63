#pragma once
#include "core/value.h"

class QTextDocument;

/// Something that stands behind, above or in the text of a reply and is no text.
struct ReplyMark {
    VALUE(ReplyMark)
    QML_VALUE_TYPE(replyMark)
    FIELD(QString, id);
    FIELD(double, x);
    FIELD(double, y);
    FIELD(double, width);
    FIELD(double, height);
    FIELD(QString, text);    // a reading, or a formula
    FIELD(int, number) = 0;  // of a source, or the size of a reading
};

/// What a document has of each kind.
struct ReplyMarks {
    QList<ReplyMark> boxes, lines, readings, citations, formulas;
};
ReplyMarks marksIn(const QTextDocument &text);
