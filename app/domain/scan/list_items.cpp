#include "list_items.h"
#include "core/japanese.h"
#include <QRegularExpression>
#include <QSet>

/// Each row has the names of one column.
static constexpr auto columns = R"(
単語 語彙 言葉 단어 어휘 word vocabulary
漢字 한자 kanji
日本語 일본어 japanese
読み 読み方 よみ よみかた ふりがな 振り仮名 읽기 발음 reading furigana
かな 仮名 ひらがな 히라가나 kana hiragana
意味 뜻 의미 meaning
訳 翻訳 번역 translation
韓国語 한국어 korean
英語 영어 english
品詞 품사
例文 예문 example)";

/// The column with this name, or -1.
static qsizetype columnOf(const QString &name) {
    static const QStringList all = QString(columns).trimmed().split('\n');
    const auto column = std::ranges::find_if(
        all, [&](const QString &names) { return names.split(' ').contains(name.toLower()); });
    return column == all.end() ? -1 : column - all.begin();
}

QStringList withoutHeader(QStringList lines) {
    static const QRegularExpression separator("[^\\p{L}\\p{N}]+");
    const QString text = lines.join('\n'), row = text.section('\n', 0, 0);
    const QStringList names = row.split(separator, Qt::SkipEmptyParts);
    QSet<qsizetype> found;
    for (const QString &name : names) found += columnOf(name);
    // 意味 의미 is a word with its meaning
    const bool isHeader = names.size() > 1 && found.size() == names.size() && !found.contains(-1);
    if (isHeader && text.size() > row.size())
        lines[0].replace(0, row.size(), QString(row.size(), ' '));
    return lines;
}

QStringList withoutSenders(QStringList lines) {
    static const QRegularExpression sender(
        "^[^\\p{L}\\n]*[0-9]{1,2}:[0-9]{2}\\]?[ \\t]+\\K([^\\t\\n:]+(?=[\\t:])|\\S+(?= ))",
        QRegularExpression::MultilineOption),
        day("^[0-9]{4}[年/.-][0-9]{1,2}[月/.-][0-9]{1,2}日? ?\\(?[月火水木金土日](曜日)?\\)?$",
            QRegularExpression::MultilineOption);
    QHash<QString, int> messages;
    for (const QString &line : lines)
        for (const auto &match : sender.globalMatch(line)) ++messages[match.captured()];
    const auto isRepeated = [&](const QString &name) { return messages[name] > 1; };
    // in a timetable, most rows differ
    if (std::ranges::count_if(messages.keys(), isRepeated) * 2 <= messages.size()) return lines;
    for (QString &line : lines) {
        const QString text = line;
        for (const QRegularExpression &pattern : {sender, day})
            for (const auto &match : pattern.globalMatch(text))
                line.replace(match.capturedStart(), match.capturedLength(),
                    QString(match.capturedLength(), ' '));
    }
    return lines;
}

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
    static const QHash<QChar, QChar> meant{
        {u'井', u'丼'}, {u'汗', u'汁'}, {u'人', u'入'}, {u'日', u'白'}, {u'遺', u'遣'}};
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
