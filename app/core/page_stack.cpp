#include "page_stack.h"

Page::Page(QQmlEngine &engine, App &app, const Route &route, Location at)
    : route(route), at(std::move(at)), model_(route.model(app, this->at)) {
    QQmlComponent component(&engine, QUrl("qrc:/Quelta/" + route.page + ".qml"));
    if (component.isReady()) {
        item_.reset(qobject_cast<QQuickItem *>(component.createWithInitialProperties({{"model", QVariant::fromValue(model_.model)}})));
    }
    if (!item_) qFatal("%s", qPrintable(component.errorString()));
}

Task<QVariant> PageStack::push(std::unique_ptr<Page> page) {
    auto closed = page->closedWith.wait();
    pages_.push_back(std::move(page));
    arrange();
    return closed;
}

// A page often closes itself, from a handler that still runs: it ends when control is back in the event loop.
void PageStack::cut(int depth, const QVariant &result) {
    if (depth < 0 || depth >= this->depth()) return;
    pages_.back()->closedWith.set(result);
    while (this->depth() > depth) {
        pages_.back()->closedWith.set({});
        pages_.back()->item()->setVisible(false);
        closed_.push_back(std::move(pages_.back()));
        pages_.pop_back();
    }
    QMetaObject::invokeMethod(this, &PageStack::finish, Qt::QueuedConnection);
    arrange();
}

void PageStack::showIn(QQuickItem *host) {
    host_ = host;
    arrange();
}

void PageStack::arrange() {
    bool seen = true;
    for (auto page = pages_.rbegin(); page != pages_.rend(); ++page) {
        QQuickItem *item = (*page)->item();
        item->setParentItem(host_);
        item->setZ(std::distance(page, pages_.rend()));
        item->setVisible(seen);
        item->setEnabled(page == pages_.rbegin());  // neither the keyboard nor the pointer reaches what lies below
        if (host_) item->setSize(host_->size());
        seen = seen && (*page)->route.where == Route::Sheet;
    }
    if (host_ && top()) top()->item()->setFocus(true);
}

void PageStackView::setStack(PageStack *stack) {
    if (stack_ == stack) return;
    if (stack_) stack_->showIn(nullptr);
    stack_ = stack;
    if (stack_) stack_->showIn(this);
    emit stackChanged();
}

void PageStackView::geometryChange(const QRectF &now, const QRectF &before) {
    QQuickItem::geometryChange(now, before);
    for (auto *page : childItems()) page->setSize(now.size());
}
