#include "table_forms.h"
#include "core/japanese.h"
#include "entry_texts.h"
#include "kanji_rows.h"

TableForms::TableForms(
    const ItemRows &rows, const EntriesByItem &entries, const QSet<QString> &words) {
    for (const auto &row : rows) findForms(row, entries, words);
    for (qsizetype row = 0; row < rows.size(); ++row) findReadingsOfWords(rows, row, entries);
    findFormsWithoutWord(rows, entries);
}

TermSpan TableForms::wordOf(TermSpan item) const {
    const Form form = forms_[{item.line, item.start}];
    item.term = form.word;
    item.reading = form.reading;
    return item;
}

/// Finds the items that are forms of another word in their row, as in a table: する します した.
void TableForms::findForms(
    const QList<TermSpan> &row, const EntriesByItem &entries, const QSet<QString> &known) {
    QSet<QString> words;
    for (const TermSpan &item : row)
        if (known.contains(item.term)) words += item.term;
    if (words.isEmpty()) return;
    for (const TermSpan &item : row)
        if (std::ranges::any_of(wordsOfForm(item.term, entries),
                [&](const QString &word) { return words.contains(word); }))
            forms_[{item.line, item.start}];
}

/// Finds the words that a table only has as readings of their kanji: 読 よ・む.
void TableForms::findReadingsOfWords(
    const ItemRows &rows, qsizetype row, const EntriesByItem &entries) {
    for (const TermSpan &word : wordsOfReadings(rows, row)) {
        if (!isRead(word.term, *word.reading, entries)) continue;
        const QString kanji = word.term.left(1);
        const auto end = std::ranges::find(rows[row], word.start, &TermSpan::start);
        if (*word.reading != end->term) {
            // 日 ひ・にち has two readings rather than 日にち
            if (isRead(kanji, end->term, entries)) continue;
            forms_[{word.line, (end - 1)->start}];
        } else if (isReadingOfWord(word) || isRead(kanji, end->term, entries)) {
            // 明るい is seldom written 明い, nor 先 先き
            if (std::ranges::none_of(entries.value(end->term),
                    [&](const auto &entry) { return entryTerm(entry) == word.term; }))
                continue;
        }
        forms_[{word.line, word.start}] = {word.term, word.reading};
    }
}

/// Finds the forms of a word that the text lacks itself, as in して した しない. The first gives
/// way to the word.
void TableForms::findFormsWithoutWord(const ItemRows &rows, const EntriesByItem &entries) {
    static constexpr qsizetype fewest = 3;
    QMap<QString, QMap<QString, TermSpan>> forms;  // by word
    for (const TermSpan &item : rows | std::views::join)
        if (!hasKanji(item.term) && !has(item))
            for (const QString &word : wordsOfForm(item.term, entries))
                forms[word].insert(item.term, item);
    for (const auto &[word, items] : forms.asKeyValueRange()) {
        if (items.size() < fewest) continue;
        for (const TermSpan &item : items) forms_[{item.line, item.start}];
        const TermSpan &first = *std::ranges::min_element(
            items, {}, [](const TermSpan &item) { return std::pair(item.line, item.start); });
        forms_[{first.line, first.start}] = {word};
    }
}
