#include "blank_out.h"
#include <QRegularExpression>

void blankOut(QStringList &lines, const QRegularExpression &pattern, const QStringList &only) {
    for (QString &line : lines)
        for (const auto &match : pattern.globalMatch(QString(line)))
            if (only.isEmpty() || only.contains(match.captured()))
                line.replace(match.capturedStart(), match.capturedLength(),
                    QString(match.capturedLength(), ' '));
}
