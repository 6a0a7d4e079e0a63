#pragma once
#include <QSet>
#include <QString>

/// Tells which readings of a place are a new text. While a line stands there a sign may blink
/// beside it, and a picture that moves behind it makes a letter look like another: that is no news.
/// Nor are a few letters where for a moment the scenery looks like them.
class TextChangeDetector {
public:
    /// Whether a text is another reading of the line that was shown.
    static bool isSameLine(const QString &text, const QString &shown);
    bool isNew(const QString &text);
    /// The picture rests, so the last reading stands, though it hardly differed.
    bool isNewAtRest();
    /// The last reading was so short that it counts only when it is read again.
    bool isInDoubt() const { return !glimpse_.isEmpty(); }

private:
    bool take(const QString &letters);
    bool isGlimpse(const QString &letters);
    QString shown_, doubtful_;
    QSet<QString> known_;  // other readings of the line that is shown
    QSet<QString> glimpses_;
    QString glimpse_;     // the last one, until it is read again
    bool empty_ = false;  // a text box that closes for a moment doesn't end its line
};
