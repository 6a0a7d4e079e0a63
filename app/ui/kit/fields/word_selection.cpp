#include "word_selection.h"
#include <QQuickTextDocument>
#include <QTextBlock>
#include <unicode/ubrk.h>

/// The word to which a letter belongs. Letters with a joiner between them are never parted.
static std::pair<int, int> wordOf(const QString &text, int letter) {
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

void WordSelection::setEdit(QQuickItem *edit) {
    edit_ = edit;
    text_ = edit->property("textDocument").value<QQuickTextDocument *>()->textDocument();
    edit->installEventFilter(this);
}

WordSelection::Stretch WordSelection::wordAt(QPointF place) const {
    int letter = 0;
    QRectF caret;
    QMetaObject::invokeMethod(edit_, "positionAt", Q_RETURN_ARG(int, letter),
        Q_ARG(double, place.x()), Q_ARG(double, place.y()));
    QMetaObject::invokeMethod(
        edit_, "positionToRectangle", Q_RETURN_ARG(QRectF, caret), Q_ARG(int, letter));
    const QTextBlock line = text_->findBlock(letter);
    // the caret may stand behind the letter, also at the beginning of the next line
    const bool behind = caret.x() > place.x() || caret.y() > place.y();
    const int begin = line.position(), at = std::max(0, letter - begin - behind);
    const auto [from, to] = wordOf(line.text(), at);
    return {begin + from, std::min(begin + to, begin + line.length() - 1)};
}

void WordSelection::select(Stretch letters) {
    QMetaObject::invokeMethod(edit_, "select", Q_ARG(int, letters.from), Q_ARG(int, letters.to));
}

bool WordSelection::eventFilter(QObject *edit, QEvent *event) {
    switch (event->type()) {
    case QEvent::MouseButtonDblClick:
        if (static_cast<QMouseEvent *>(event)->button() != Qt::LeftButton) return false;
        edit->event(event);  // it counts the clicks: a third one takes the paragraph
        first_ = wordAt(static_cast<QMouseEvent *>(event)->position());
        select(*first_);
        return true;
    case QEvent::MouseMove:
        if (!first_) return false;
        if (const Stretch last = wordAt(static_cast<QMouseEvent *>(event)->position());
            last.from < last.to)
            select({std::min(first_->from, last.from), std::max(first_->to, last.to)});
        return true;
    case QEvent::MouseButtonRelease:
    case QEvent::UngrabMouse: first_.reset(); return false;
    default: return false;
    }
}
