#pragma once
#include <QSet>
#include <QString>

/// Tells which readings of a place are a new text. While a line stands there a sign may blink
/// beside it, and a picture that moves behind it makes a letter look like another: that is no news.
/// Nor are a few letters where for a moment the scenery looks like them.
class TextNews {
public:
    bool isNew(const QString &text);
    /// The picture rests, so the last reading stands, though it hardly differed.
    bool isNewAtRest();

private:
    bool take(const QString &letters);
    bool isGlimpse(const QString &letters);
    QString shown_, doubtful_;
    QSet<QString> known_;  // other readings of the line that is shown
    QSet<QString> glimpses_;
    QString glimpse_;     // the last one, until it is read again
    bool empty_ = false;  // a text box that closes for a moment doesn't end its line
};
