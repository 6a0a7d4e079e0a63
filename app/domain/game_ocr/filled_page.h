#pragma once
#include <QString>

/// Finds the new sentences of a text. Visual novels may fill a page, where each sentence is added
/// below the others.
class FilledPage {
public:
    /// `isSameLineAgain`: whether the text is the one before, read further or better. The result is
    /// the end of the text.
    QString newIn(const QString &text, bool isSameLineAgain);
    /// The same for another reading of the current text.
    QString newIn(const QString &text) const;

private:
    QString above_;  // what stood on the page before the current sentence
    QString text_;
};
