#include "text_pieces.h"
#include <QTextBoundaryFinder>
#include <unicode/ubrk.h>

std::pair<int, int> wordOf(const QString &text, int letter) {
    constexpr QChar joiner(0x2060);
    QString plain;
    QList<int> places;
    for (int i = 0; i < text.size(); ++i)
        if (text[i] != joiner) plain += text[i], places += i;
    const auto at = std::ranges::upper_bound(places, letter) - places.begin() - 1;
    UErrorCode failure = U_ZERO_ERROR;
    const icu::LocalUBreakIteratorPointer words(ubrk_open(UBRK_WORD, "ja",
        reinterpret_cast<const UChar *>(plain.utf16()), int(plain.size()), &failure));
    if (at < 0 || U_FAILURE(failure)) return {letter, letter + 1};
    const int end = ubrk_following(words.getAlias(), int(at)),
              begin = ubrk_previous(words.getAlias());
    int from = places[begin], to = places[end - 1] + 1;
    while (from > 1 && text[from - 1] == joiner) from -= 2;
    while (to + 1 < text.size() && text[to] == joiner) to += 2;
    return {from, to};
}

static std::pair<int, int> paragraphAt(const QString &text, int place) {
    const auto end = text.indexOf(u'\n', place);
    return {int(QStringView(text).first(place).lastIndexOf(u'\n')) + 1,
        int(end < 0 ? text.size() : end + 1)};
}

std::pair<int, int> pieceAt(const QString &text, int place, QAccessible::TextBoundaryType type) {
    const int end = int(text.size());
    if (type == QAccessible::NoBoundary) return {0, end};
    if (type == QAccessible::LineBoundary || type == QAccessible::ParagraphBoundary)
        return paragraphAt(text, place);
    if (place == end && (!end || type == QAccessible::CharBoundary)) return {end, end};
    const int letter = std::min(place, end - 1);
    const auto [begin, behind] = paragraphAt(text, letter);
    const QString paragraph = text.mid(begin, behind - begin);
    if (type == QAccessible::WordBoundary) {
        const auto [from, to] = wordOf(paragraph, letter - begin);
        return {begin + from, begin + to};
    }
    QTextBoundaryFinder pieces(type == QAccessible::CharBoundary ? QTextBoundaryFinder::Grapheme
                                                                 : QTextBoundaryFinder::Sentence,
        paragraph);
    pieces.setPosition(letter - begin + 1);
    const int from = begin + int(pieces.toPreviousBoundary());
    return {from, begin + int(pieces.toNextBoundary())};
}
