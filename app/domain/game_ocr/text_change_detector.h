#pragma once
#include <QElapsedTimer>
#include <QSet>
#include <QString>

/// Detects whether the recognized text is new. Ignores small differences to the current line, which
/// come from blinking icons or a moving background, and very short texts, which are often noise.
class TextChangeDetector {
public:
    /// Whether both texts are the same line with recognition errors.
    static bool isSameLine(const QString &text, const QString &shown);
    /// A reliable result isn't replaced by an unreliable one of the same line.
    bool isNew(const QString &text, bool isSure = true);
    /// Called when the image has stopped changing: then the last result counts despite small
    /// differences.
    bool isNewWhenStill();
    /// Whether the line may still be incomplete: many games show it letter by letter.
    bool isAppearing() const { return isAppearing_; }
    /// Whether the last new text is the line before it, read further or with other kanji.
    bool isSameLineAgain() const { return isSameLineAgain_; }
    /// Whether the last result was too short to count yet.
    bool isUnconfirmed() const { return !unconfirmed_.isEmpty(); }

private:
    bool takeDoubtful();
    bool ignoreFirst(const QString &letters);
    QString shown_, doubtful_;
    bool isShownSure_ = false, isDoubtfulSure_ = false;
    QSet<QString> known_;  // other recognition results of the current line
    QSet<QString> seenShort_;
    QString unconfirmed_;  // the last short text, until it is confirmed
    bool isAppearing_ = false, isSameLineAgain_ = false;
    bool empty_ = false;  // a text box that closes briefly doesn't end its line
    QElapsedTimer gone_;  // since it is empty
};
