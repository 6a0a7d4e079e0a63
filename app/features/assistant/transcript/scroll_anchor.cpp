/*
 * Stores a place in a message relative to a text item, so that it can be found again after a new
 * layout. `take` gives up the previous reply's hold, picks an item with `textAt` and measures from
 * it; `placeInMessage` adds the stored parts up again. The guarded pointers become null when their
 * items are destroyed, and then `place` falls back to the bottom of the message before.
 */
#include "scroll_anchor.h"
#include "features/assistant/replies/reply_text.h"

static QQuickItem *messageBefore(const QQuickItem *message) {
    return message ? message->parentItem()->childAt(0, message->y() - 1) : nullptr;
}

/// The first text item that extends below this height.
static QQuickItem *textAt(QQuickItem &message, double height) {
    QQuickItem *first = nullptr;
    double top = 0;
    QList<QQuickItem *> items{&message};
    for (qsizetype i = 0; i < items.size(); ++i) {
        if (!items[i]->isVisible()) continue;
        const bool isReply = qobject_cast<ReplyText *>(items[i]);
        // The list grows during the loop, so nested items are reached too.
        if (!isReply) items += items[i]->childItems();
        if (!isReply && !items[i]->inherits("QQuickText")) continue;
        const double begin = items[i]->mapToItem(&message, {}).y();
        if (begin + items[i]->height() <= height || (first && begin >= top)) continue;
        first = items[i];
        top = begin;
    }
    return first;
}

void ScrollAnchor::take(QQuickItem *message, double height) {
    if (auto *before = qobject_cast<ReplyText *>(text_)) before->hold(-1);
    before_ = messageBefore(message);
    message_ = message;
    text_ = message ? textAt(*message, height) : nullptr;
    // `placeInMessage` reads both fields below, so they must be zero first.
    part_ = 0;
    offset_ = 0;
    if (!message) return;
    offset_ = height - placeInMessage();
    auto *reply = qobject_cast<ReplyText *>(text_);
    // Other text keeps a fraction: 30 of 120 pixels is 0.25, which becomes 50 when the text grows
    // to 200.
    if (reply) offset_ -= reply->hold(offset_);
    else if (text_ && offset_ > 0) part_ = std::exchange(offset_, 0) / text_->height();
}

void ScrollAnchor::takeTopOf(QQuickItem *message) {
    take(nullptr, 0);
    before_ = messageBefore(message);
    message_ = text_ = message;
}

std::optional<double> ScrollAnchor::place() const {
    const bool isGone = !message_ || !message_->parentItem();  // it is destroyed later
    if (!isGone) return message_->y() + placeInMessage();
    return before_ ? std::optional(before_->y() + before_->height()) : std::nullopt;
}

double ScrollAnchor::placeInMessage() const {
    if (!text_) return message_->height() + offset_;
    const auto *reply = qobject_cast<ReplyText *>(text_);
    return text_->mapToItem(message_, {}).y() + offset_ +
        (reply ? reply->heldAt() : part_ * text_->height());
}
