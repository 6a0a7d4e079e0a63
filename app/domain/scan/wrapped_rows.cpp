#include "wrapped_rows.h"
#include "core/japanese.h"
#include <QRegularExpression>

QString joinWrappedRows(const QString &text) {
    const qsizetype shortest = 10;  // length of a full row
    static const QString letter = QString("[") + readableRange + "]";
    static const QRegularExpression ends(letter + "$"), begins("^" + letter);
    QString joined, above;
    for (const QString &row : text.split('\n')) {
        const bool goesOn =
            above.size() >= shortest && above.contains(ends) && row.contains(begins);
        if (!above.isEmpty() && !goesOn) joined += '\n';
        joined += row;
        above = row;
    }
    return joined;
}
