#pragma once
#include "list_items.h"
#include "listed_forms.h"
#include "furigana.h"

/// An item that is a word or, without a term, only the reading of one.
struct ListedItem : TermSpan {
    bool isListed;         // in a list or with a reading, so that it's no part of a sentence
    bool isMeant = false;  // according to what stands beside it
    QString pos = {};      // if the list tells that
};

/// The items of a text that are words, whatever else they consist of: 生年月日, or 親子丼 in
/// 親子丼 650円.
struct ListedWords {
    QList<ListedItem> items;
    QList<Furigana::Reading> readings;
    QList<TermSpan> unknown = {};  // items in kana that are no words, such as misread ones

    /// Whether a list has the term, which is no fragment then: もの, はは.
    bool lists(const QString &term) const;
    /// Whether a word of a list stands there, which the server may have written otherwise.
    bool hasItemAt(const TermSpan &place) const;
    /// Whether the list tells what the term means, so that no other word is meant.
    bool explains(const QString &term) const;
    /// Whether a term was only found in unknown items that have more than words and particles, so
    /// that they may be misread: おおでぜい doesn't say 出る. `places` are those of all terms.
    bool isFragment(const QString &term, const QList<TermSpan> &places) const;
    /// The reading that the list gives for it, if any.
    QString readingOf(const ListedItem &item) const;
};
ListedWords listedWords(
    const ItemRows &rows, const QStringList &lines, const EntriesByItem &entries);

/// Replaces the parts that the server has found in these words, such as 生 and 年月日.
SegmentResponse withWholeWords(SegmentResponse segments, const ListedWords &listed);
