#include "filled_page.h"
#include "letter_distance.h"

static bool endsSentence(QChar sign) { return QStringView(u"。．.！!？?」』♪…").contains(sign); }

static constexpr qsizetype longest = 20;

namespace {
/// The last letters before the end of a sentence, and where that is. Marks may appear later, or be
/// misread.
struct SentenceEnd {
    QString letters;
    qsizetype end;
};
}  // namespace

/// Whether this sign is another mark of the sentence that ends before `end`, as in 行く？」, not
/// the beginning of the next one: 行く。……いや。
static bool belongsTo(qsizetype end, const QString &text, qsizetype sign) {
    const auto opens = [](QChar letter) { return QStringView(u"「『（(").contains(letter); };
    return std::ranges::none_of(QStringView(text).sliced(end, sign - end), opens) &&
        (text[sign] != u'…' || text[end - 1] == u'…');
}

static QList<SentenceEnd> endsIn(const QString &text) {
    QList<SentenceEnd> ends;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (!endsSentence(text[i])) continue;
        const QString last = withPlainKana(lettersOf(text.left(i)).right(longest));
        if (ends.isEmpty() || ends.last().letters != last) ends += {last, i + 1};
        else if (belongsTo(ends.last().end, text, i)) ends.last().end = i + 1;
    }
    return ends;
}

/// Whether both end alike. The rows above may have scrolled away. In a short sentence, another
/// letter is another sentence: 薬草を手に入れた, 毒草を手に入れた.
static bool isSameEnd(const QString &a, const QString &b, int misread) {
    const qsizetype size = std::min(a.size(), b.size()), enough = 8;
    if (size < enough) return a == b && size > 0;
    return (misread == 0 || size == longest) &&
        isWithin(misread, QStringView(a).right(size), QStringView(b).right(size));
}

/// What follows in a text after the last sentence of a page, some letters of which may be read
/// otherwise. Empty if the text is that of another page.
static QString textAfter(const QString &page, const QString &text) {
    const qsizetype blinkingSign = 1;
    const QList<SentenceEnd> before = endsIn(page), now = endsIn(text);
    const bool isComplete = !before.isEmpty() && before.last().end >= page.size() - blinkingSign;
    const QString last =
        isComplete ? before.last().letters : withPlainKana(lettersOf(page).right(longest));
    for (int misread = 0; misread <= longest / 6; ++misread) {
        const auto found = std::ranges::find_if(
            now, [&](const SentenceEnd &each) { return isSameEnd(each.letters, last, misread); });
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
    if (!isSameLineAgain) {
        if (!textAfter(text_, text).isEmpty()) above_ = text_;
        else if (!lettersOf(text).isEmpty() && textAfter(above_, text).isEmpty()) above_.clear();
    }
    text_ = text;
    return newIn(text);
}
