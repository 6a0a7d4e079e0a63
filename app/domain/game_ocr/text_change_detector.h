#pragma once
#include <QHash>
#include <QImage>
#include <QString>

/// Detects whether the recognized text is new. A line is recognized again and again while it
/// stands, with small differences, which come from blinking icons or a moving background: only a
/// reading that is clearly better replaces the one before. Very short texts, which are often noise,
/// must be read twice.
class TextChangeDetector {
public:
    /// Whether both texts are the same line with recognition errors.
    static bool isSameLine(const QString &text, const QString &shown);
    /// By the `picture`, another reading of a line beside a blinking icon is told from another
    /// line.
    bool isNew(const QString &text, bool isSure = true, const QImage &picture = {});
    /// Called when the image has stopped changing: then the last result counts despite small
    /// differences.
    bool isNewWhenStill();
    /// Whether the line may still be incomplete: many games show it letter by letter.
    bool isAppearing() const;
    /// Whether the last new text is the line before it, read further or better.
    bool isSameLineAgain() const { return isSameLineAgain_; }
    /// Whether the last result may be another line, but must be read again to count.
    bool isUnconfirmed() const;

private:
    struct Reading {
        int times = 0;
        bool isSure = false;
        int worth() const { return isSure ? 2 * times : times; }
    };
    bool count(int times);
    bool hasOtherEnd() const;
    bool isBesideIcon() const;
    bool isBetter(const Reading &now, const Reading &before) const;
    bool isWorse(const Reading &now, const Reading &before) const;
    QString shown_, last_;              // only letters
    QString sentence_, lastSentence_;   // the same with the ends of sentences
    QImage picture_, lastPicture_;      // in which these were read
    int still_ = 0;                     // how often the picture was the same since
    bool isRedrawn_ = true;             // more than a blinking icon has changed between them
    int counted_ = 0;                   // how often the current line was read before it counted
    int running_ = 0;                   // how often the last text was read in a row
    QHash<QString, Reading> readings_;  // of the current line, since text is visible
    bool isGone_ = false;               // the text was hidden after the current line
    bool isComplete_ = false;           // the current line has stood for longer than a pause
    bool isSameLineAgain_ = false;
};
