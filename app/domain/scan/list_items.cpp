#include "list_items.h"
#include "core/japanese.h"
#include <QRegularExpression>

ItemRows listItems(const QStringList &lines) {
    static const QString letter = QString("[") + readableRange + "]";
    static const QRegularExpression pattern(
        "(?<![0-9０-９])(?<!" + letter + ")(?<term>" + letter + "+)。?");
    ItemRows rows;
    for (int line = 0; line < lines.size(); ++line) {
        int begin = 0;
        for (const QString &row : lines[line].split('\n')) {
            rows += QList<TermSpan>();
            for (const auto &match : pattern.globalMatch(row))
                rows.last() += {.end = begin + int(match.capturedEnd()),
                    .line = line,
                    .start = begin + int(match.capturedStart()),
                    .term = match.captured("term")};
            begin += int(row.size()) + 1;
        }
    }
    return rows;
}

QList<TermSpan> withSimilarLetters(const QList<TermSpan> &items) {
    static const QHash<QChar, QChar> meant{{u'井', u'丼'}, {u'汗', u'汁'}, {u'人', u'入'},
        {u'日', u'白'}, {u'遺', u'遣'}, {u'東', u'束'}};
    QList<TermSpan> all;
    for (const TermSpan &item : items) {
        all += item;
        for (qsizetype i = 0; i < item.term.size(); ++i) {
            if (!meant.contains(item.term[i])) continue;
            all += item;
            all.last().term[i] = meant[item.term[i]];
        }
    }
    return all;
}
