#include "word_selection.h"
#include "text_pieces.h"
#include <QAbstractTextDocumentLayout>
#include <QQuickTextDocument>
#include <QTextBlock>

void WordSelection::setEdit(QQuickItem *edit) {
    edit_ = edit;
    text_ = edit->property("textDocument").value<QQuickTextDocument *>()->textDocument();
    edit->installEventFilter(this);
}

/// Moves a point to the nearest line. Between paragraphs, in the space for furigana, Qt would
/// return the start or end of a paragraph.
static QPointF onLine(const QTextDocument &text, QPointF place) {
    std::pair nearest(std::numeric_limits<double>::max(), 0.0);  // vertical and horizontal distance
    double y = place.y();
    for (QTextBlock block = text.begin(); block.isValid(); block = block.next()) {
        const QTextLayout &lines = *block.layout();
        const QRectF box = text.documentLayout()->blockBoundingRect(block);
        for (int i = 0; i < lines.lineCount(); ++i) {
            const QRectF line = lines.lineAt(i).naturalTextRect().translated(box.topLeft());
            const double on = std::clamp(place.y(), line.top() + 1, line.bottom() - 1);
            const std::pair far(std::abs(place.y() - on),
                std::max({0.0, line.left() - place.x(), place.x() - line.right()}));
            if (line.height() > 2 && far < nearest) nearest = far, y = on;
        }
    }
    return {place.x(), y};
}

int WordSelection::letterAt(QPointF place) const {
    place = onLine(*text_, place);
    int letter = 0;
    QMetaObject::invokeMethod(edit_, "positionAt", Q_RETURN_ARG(int, letter),
        Q_ARG(double, place.x()), Q_ARG(double, place.y()));
    return letter;
}

WordSelection::Range WordSelection::wordAt(QPointF place) const {
    place = onLine(*text_, place);
    const int letter = letterAt(place);
    QRectF caret;
    QMetaObject::invokeMethod(
        edit_, "positionToRectangle", Q_RETURN_ARG(QRectF, caret), Q_ARG(int, letter));
    const QTextBlock line = text_->findBlock(letter);
    // the returned cursor position may be after the character, or at the start of the next line
    const bool behind = caret.x() > place.x() || caret.y() > place.y();
    const int begin = line.position(), at = std::max(0, letter - begin - behind);
    const auto [from, to] = wordOf(line.text(), at);
    return {begin + from, std::min(begin + to, begin + line.length() - 1)};
}

void WordSelection::select(Range letters) {
    QMetaObject::invokeMethod(edit_, "select", Q_ARG(int, letters.from), Q_ARG(int, letters.to));
}

bool WordSelection::eventFilter(QObject *edit, QEvent *event) {
    switch (event->type()) {
    case QEvent::MouseButtonDblClick:
        if (static_cast<QMouseEvent *>(event)->button() != Qt::LeftButton) return false;
        begin_.reset();
        edit->event(event);  // the field counts the clicks: a triple click selects the paragraph
        first_ = wordAt(static_cast<QMouseEvent *>(event)->position());
        select(*first_);
        return true;
    case QEvent::MouseButtonPress: {
        const auto &press = *static_cast<QMouseEvent *>(event);
        if (press.button() != Qt::LeftButton || press.modifiers() & Qt::ShiftModifier ||
            !edit->property("readOnly").toBool())
            return false;
        edit->event(event);
        if (!edit->property("selectedText").toString().isEmpty()) return true;  // triple click
        begin_ = letterAt(press.position());
        edit->setProperty("cursorPosition", *begin_);
        return true;
    }
    case QEvent::MouseMove:
        if (begin_) {
            edit->event(event);
            select({*begin_, letterAt(static_cast<QMouseEvent *>(event)->position())});
            return true;
        }
        if (!first_) return false;
        if (const Range last = wordAt(static_cast<QMouseEvent *>(event)->position());
            last.from < last.to)
            select({std::min(first_->from, last.from), std::max(first_->to, last.to)});
        return true;
    case QEvent::MouseButtonRelease:
    case QEvent::UngrabMouse:
        first_.reset();
        begin_.reset();
        return false;
    default: return false;
    }
}
