#pragma once
#include "list_items.h"
#include "listed_forms.h"
#include <QSet>

/// The items of a table that are forms or readings of its words: します and した beside する, or
/// よ・む beside 読.
class TableForms {
public:
    TableForms() = default;
    /// `words` are the items that are words themselves.
    TableForms(const ItemRows &rows, const EntriesByItem &entries, const QSet<QString> &words);
    bool has(const TermSpan &item) const { return forms_.contains({item.line, item.start}); }
    /// Whether it is or ends the reading of a word that has the kanji, such as よむ or よ・む.
    bool isReadingOfWord(const TermSpan &item) const {
        return forms_.value({item.line, item.start}).reading.has_value();
    }
    /// The word to list in place of a form. Without a term if another place has it.
    TermSpan wordOf(TermSpan item) const;

private:
    void findForms(
        const QList<TermSpan> &row, const EntriesByItem &entries, const QSet<QString> &known);
    void findReadingsOfWords(const ItemRows &rows, qsizetype row, const EntriesByItem &entries);
    void findFormsWithoutWord(const ItemRows &rows, const EntriesByItem &entries);

    struct Form {
        QString word = {};
        std::optional<QString> reading = {};
    };
    QHash<std::pair<int, int>, Form> forms_;  // by line and start
};
