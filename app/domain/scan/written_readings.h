#pragma once
#include <QStringList>

/// The readings that a text gives for its words, as lists of vocabulary do: 辛い（からい）, or in
/// the next column of a table.
struct WrittenReadings {
    QStringList lines;                            // with blanks in place of the readings
    QList<std::pair<QString, QString>> readings;  // each with the text before it

    /// Empty if the text doesn't tell.
    QString of(const QString &term) const;
};
WrittenReadings writtenReadings(const QStringList &lines);
