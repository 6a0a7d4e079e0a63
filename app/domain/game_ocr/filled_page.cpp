#include "filled_page.h"
#include "letter_distance.h"

static bool endsSentence(QChar sign) { return QStringView(u"。．.！!？?」』♪").contains(sign); }

static constexpr qsizetype longest = 20;

/// A piece of a text without blanks, and where it ends.
struct Piece {
    QString signs;
    qsizetype end;
};

/// The pieces up to each end of a sentence. They are long enough to be found again.
static QList<Piece> sentencesIn(const QString &text) {
    QList<Piece> ends;
    QString signs;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i].isSpace()) continue;
        signs += text[i];
        if (endsSentence(text[i])) ends += {signs.right(longest), i + 1};
    }
    return ends;
}

/// Whether both end alike. The rows above may have scrolled away.
static bool isSameEnd(const QString &a, const QString &b, int misread) {
    const qsizetype size = std::min(a.size(), b.size()), shortest = 8;
    return size >= shortest && misread <= size / 6 &&
        isWithin(misread, QStringView(a).right(size), QStringView(b).right(size));
}

/// What follows in a text after the last sentence of a page, some letters of which may be read
/// otherwise. Empty if the text is that of another page.
static QString textAfter(const QString &page, const QString &text) {
    const qsizetype blinkingSign = 1;
    const QList<Piece> before = sentencesIn(page), now = sentencesIn(text);
    if (before.isEmpty() || before.last().end < page.size() - blinkingSign) return {};
    for (int misread = 0; misread <= longest / 6; ++misread) {
        const auto found = std::ranges::find_if(now, [&](const Piece &piece) {
            return isSameEnd(piece.signs, before.last().signs, misread);
        });
        if (found == now.end()) continue;
        const QString rest = text.mid(found->end).trimmed();
        return rest.size() > blinkingSign ? rest : QString();
    }
    return {};
}

QString FilledPage::newIn(const QString &text) const {
    const QString rest = textAfter(above_, text);
    return rest.isEmpty() ? text : rest;
}

QString FilledPage::newIn(const QString &text, bool isSameLineAgain) {
    if (!isSameLineAgain && !textAfter(text_, text).isEmpty()) above_ = text_;
    text_ = text;
    return newIn(text);
}
