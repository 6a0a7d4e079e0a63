#pragma once
#include "data/api/dictionary_api.h"

/// The readings that a text gives for its words: 辛い（からい） or 食（た）べる, or in the column
/// of a table before or after them.
struct WrittenReadings {
    struct Reading {
        int line, end;      // where its word or kanji ends in `lines`
        int start, length;  // of the bracket or column that was there
        QString kana;
    };
    QStringList lines;  // without the readings
    QList<Reading> readings;

    /// The reading of a term at this place in `lines`. Empty if the text doesn't tell.
    QString of(const TermSpan &place) const;
    /// Converts places in `lines` to those in the text with the readings.
    QList<TermSpan> inText(QList<TermSpan> places) const;
};
WrittenReadings writtenReadings(const QStringList &lines);
