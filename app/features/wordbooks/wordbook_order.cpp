#include "wordbook_order.h"
#include "data/api/word.h"
#include <QRegularExpression>

bool WordFilter::matches(const WordResponse &word) const {
    const QStringList texts = QStringList{word.term, word.reading, word.meaning} + word.tags;
    return searchKey(texts.join('\n')).contains(query_) ||
        searchKey(word.reading).contains(reading_);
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
