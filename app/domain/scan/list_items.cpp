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

QList<TermSpan> listItems(const QStringList &lines) {
    static const QString letter = QString("[") + readableRange + "]";
    static const QRegularExpression pattern("(?<![0-9０-９])(?<!" + letter + ")(?<term>" + letter +
        "++)(?!。)(?:[^\\p{L}\\p{N}\\p{Ps}\\p{Pe}。!?\\n]+(?<reading>[ぁ-ゖー]+)(?!" + letter +
        "))?");
    // 今日は is hardly ever こんにちは, and 待った only a false start in sumo
    static const QString endings = "はがをにへでとものた";
    QList<TermSpan> items;
    for (int line = 0; line < lines.size(); ++line) {
        for (const auto &match : pattern.globalMatch(lines[line])) {
            const QString term = match.captured("term");
            if (std::ranges::all_of(term, isHiragana) || endings.contains(term.back())) continue;
            items += {.end = int(match.capturedEnd()),
                .line = line,
                .reading = nonEmpty(match.captured("reading")),
                .start = int(match.capturedStart()),
                .term = term};
        }
    }
    return items;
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

SegmentResponse withWholeWords(SegmentResponse segments, const QList<TermSpan> &words) {
    QSet<QString> parts;
    for (const TermSpan &word : words) {
        const auto isPart = [&](const TermSpan &span) {
            return span.line == word.line && span.start >= word.start && span.end <= word.end;
        };
        const auto isWhole = [&](const TermSpan &span) {
            return isPart(span) && span.end - span.start == word.end - word.start;
        };
        if (std::ranges::any_of(segments.spans, isWhole)) continue;
        for (const TermSpan &span : segments.spans)
            if (isPart(span)) parts += span.term;
        segments.spans.removeIf(isPart);
        segments.spans += word;
        segments.spans.last().end = word.start + int(word.term.size());
        segments.terms += {.base = word.term,
            .reading = word.reading.value_or(""),
            .isReadingGiven = word.reading.has_value()};
    }
    for (const TermSpan &span : segments.spans) parts -= span.term;
    segments.terms.removeIf([&](const SegmentedTerm &term) { return parts.contains(term.base); });
    return segments;
}
