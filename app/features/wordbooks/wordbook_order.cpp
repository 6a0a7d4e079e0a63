#include "wordbook_order.h"
#include <QRegularExpression>

QString nameKey(const QString &name) {
    static const QRegularExpression number("\\d+");
    QString key = name.toLower();
    for (qsizetype at = 0; (at = key.indexOf(number, at)) >= 0; at += 20) {
        const QString digits = number.match(key, at).captured();
        key.replace(at, digits.size(), digits.rightJustified(20, u'0'));
    }
    return key;
}

int systemWordbookRank(const QString &name) {
    static const QRegularExpression level(
        R"(JLPT\s*N([1-5]))", QRegularExpression::CaseInsensitiveOption);
    if (const auto found = level.match(name); found.hasMatch()) return found.captured(1).toInt();
    static const QStringList themes{"여행", "일상", "이자카야"},
        english{"travel", "everyday", "izakaya"};
    for (int i = 0; i < themes.size(); ++i)
        if (name.contains(themes[i]) || name.contains(english[i], Qt::CaseInsensitive))
            return 10 + i;
    return 99;
}
