#include "transcript_scroll.h"

static constexpr double nearEnd = 20;

void TranscriptScroll::turnTo(Mode mode) {
    if (std::exchange(mode_, mode) != mode) emit modeChanged();
}

void TranscriptScroll::restart() {
    turnTo(Following);
    anchor_.take(nullptr, 0);
}

void TranscriptScroll::hold(double contentY) {
    turnTo(Reading);
    remember(contentY);
}

void TranscriptScroll::showStartOf(QQuickItem *message) {
    if (mode_ != Following) return;
    turnTo(Reading);
    anchor_.takeTopOf(message);
}

void TranscriptScroll::scrolled(double contentY) {
    if (layingOut_) return;
    turnTo(below(contentY) <= nearEnd ? Following : Reading);
    releaseDistant(contentY);
    prepareVisible(contentY);
    remember(contentY);
    updateAway(contentY);
    if (contentY - messages_->y() + margin() < height()) emit olderMessagesNeeded();
}

void TranscriptScroll::layOut(double contentY, bool moving) {
    const auto read = anchor_.place();
    // a running scroll animation isn't interrupted: the messages move instead of the view
    const double top = moving && read ? contentY - *read : margin();
    const double first = top - margin(), last = top + messages_->height() - height();
    if (!moving) {
        const double kept = read ? top + *read : contentY;
        const double wanted = mode_ == Beginning ? first : mode_ == Following ? last : kept;
        contentY = std::clamp(wanted, first, last);
    }
    layingOut_ = true;
    emit placed(top, -first, top + messages_->height(), contentY);
    layingOut_ = false;
    if (mode_ == Following && read) emit pushedUp(contentY - top - *read);
    if (mode_ != Reading) remember(contentY);
    // on the way to the beginning, hundreds of messages would need too much memory
    if (mode_ == Beginning) releaseDistant(contentY);
    prepareVisible(contentY);
    updateAway(contentY);
    if (contentY <= first) emit olderMessagesNeeded();
}

/// Until the next layout, the view would clamp its position to outdated bounds.
void TranscriptScroll::geometryChange(const QRectF &now, const QRectF &before) {
    QQuickItem::geometryChange(now, before);
    if (now.height() == before.height()) return;
    layingOut_ = true;
    polish();
}

void TranscriptScroll::remember(double contentY) {
    const double y = contentY - messages_->y();
    QQuickItem *message = messages_->childAt(0, std::max(0.0, y));
    anchor_.take(message, message ? y - message->y() : y);
}

/// Distance from the visible area, or 0.
double TranscriptScroll::distance(const QQuickItem &message, double contentY) const {
    const double top = contentY - messages_->y(), bottom = top + height();
    return std::max({0.0, top - message.y() - message.height(), message.y() - bottom});
}

void TranscriptScroll::releaseDistant(double contentY) {
    for (QQuickItem *item : messages_->childItems())
        if (auto *message = qobject_cast<TranscriptMessage *>(item))
            if (distance(*message, contentY) > 3 * height()) message->setNeeded(false);
}

/// Messages are created before they come into view.
///
/// Qt looks for pointer handlers in each item of each message, except in those that clip and aren't
/// under the pointer. With hundreds of messages, each move of the mouse would take long.
void TranscriptScroll::prepareVisible(double contentY) {
    for (QQuickItem *item : messages_->childItems()) {
        const double away = distance(*item, contentY);
        item->setClip(away > 0);
        auto *message = qobject_cast<TranscriptMessage *>(item);
        if (message && away < height()) message->setNeeded(true);
    }
}

void TranscriptScroll::updateAway(double contentY) {
    const bool away = mode_ != Following && below(contentY) > nearEnd;
    if (std::exchange(away_, away) != away) emit awayChanged();
}

double TranscriptScroll::below(double contentY) const {
    return messages_->y() + messages_->height() - contentY - height();
}

/// The margin above the first message, which aligns few messages with the bottom.
double TranscriptScroll::margin() const { return std::max(16.0, height() - messages_->height()); }
