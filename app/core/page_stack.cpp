#include "page_stack.h"
#include "view_model.h"
#include <QAccessible>
#include <QQmlProperty>

static QUrl urlOf(const QString &file) { return "qrc:/Quelta/" + file + ".qml"; }

std::unique_ptr<QQmlComponent> preloadComponent(QQmlEngine &engine, const QString &file) {
    return std::make_unique<QQmlComponent>(&engine, urlOf(file), QQmlComponent::Asynchronous);
}

std::unique_ptr<QQuickItem> createItem(
    QQmlEngine &engine, const QString &file, const QVariantMap &properties) {
    QQmlComponent component(&engine, urlOf(file));
    if (!component.isReady()) qFatal("%s", qPrintable(component.errorString()));
    return std::unique_ptr<QQuickItem>(
        qobject_cast<QQuickItem *>(component.createWithInitialProperties(properties)));
}

/// Screen readers say the name of what the focus enters, but only if it has a role.
static void letReadersNotice(QQuickItem &page) {
    const QQmlProperty role(&page, "Accessible.role", qmlContext(&page));
    if (role.read().toInt() == QAccessible::NoRole) role.write(int(QAccessible::LayeredPane));
}

Page::Page(QQmlEngine &engine, const QString &file, QVariantMap properties, Where where,
    Location at, PageModel model)
    : where(where), at(std::move(at)), model_(std::move(model)) {
    if (model_.model) properties["model"] = QVariant::fromValue(model_.model);
    item_ = createItem(engine, file, properties);
    // restores the focus within the page when it is shown again
    item_->setFlag(QQuickItem::ItemIsFocusScope);
    letReadersNotice(*item_);
}

bool Page::holds(const QObject *part) const {
    while (part && !part->isQuickItemType()) part = part->parent();
    const auto *item = static_cast<const QQuickItem *>(part);
    return item && (item == item_.get() || item_->isAncestorOf(item));
}

ViewModel *Page::releaseBusyModel() {
    auto *model = qobject_cast<ViewModel *>(model_.own.get());
    if (!model || !model->mustComplete()) return nullptr;
    model_.own.release();
    return model;
}

void Page::leave() {
    if (where != Sheet || !item_->setProperty("leaving", true)) item_->setVisible(false);
}

// A page often closes itself from one of its own handlers, so it is destroyed later, from the event
// loop.
void ClosedPages::add(std::unique_ptr<Page> page) {
    page->leave();
    connect(page->item(), &QQuickItem::visibleChanged, this, &ClosedPages::destroyHidden,
        Qt::QueuedConnection);
    pages_.push_back(std::move(page));
    QMetaObject::invokeMethod(this, &ClosedPages::destroyHidden, Qt::QueuedConnection);
}

bool ClosedPages::holds(const QObject *part) const {
    return std::ranges::any_of(pages_, [=](const auto &page) { return page->holds(part); });
}

void ClosedPages::destroyHidden() {
    if (std::ranges::any_of(pages_, [](const auto &page) { return page->item()->isVisible(); }))
        return;
    for (const auto &page : pages_) {
        ViewModel *model = page->releaseBusyModel();
        if (!model) continue;
        model->setParent(this);
        model->completeWithoutPage();
    }
    destroyPages();
}

void ClosedPages::destroyAll() {
    destroyPages();
    qDeleteAll(findChildren<ViewModel *>(Qt::FindDirectChildrenOnly));
}

/// Sheets first.
void ClosedPages::destroyPages() {
    auto ending = std::exchange(pages_, {});  // destructors may close other pages
    std::erase_if(ending, [](const auto &page) { return page->where == Page::Sheet; });
}

Task<QVariant> PageStack::push(std::unique_ptr<Page> page) {
    auto closed = page->closedWith.wait();
    // a page below a sheet can't take the focus
    connect(page->item(), &QQuickItem::focusChanged, this, [this, item = page->item()](bool focus) {
        if (focus && top() && top()->item() != item) top()->item()->setFocus(true);
    });
    pages_.push_back(std::move(page));
    arrange();
    return closed;
}

void PageStack::truncate(int depth, QVariant result) {
    if (depth < 0 || depth >= this->depth()) return;
    while (this->depth() > depth) {
        pages_.back()->closedWith.set(std::exchange(result, {}));
        auto page = std::move(pages_.back());
        pages_.pop_back();
        closed_.add(std::move(page));
    }
    arrange();
}

static size_t placeOf(const QObject *model, const auto &pages) {
    return std::ranges::find_if(pages, [&](const auto &page) { return page->shows(model); }) -
        pages.begin();
}

void PageStack::close(const QObject *model, const QVariant &result) {
    const int place = int(placeOf(model, pages_));
    truncate(place + 1);
    truncate(place, result);
}

void Pages::close(const QObject *model, const QVariant &result, ClosedPages &closed) {
    for (const size_t place = placeOf(model, all); all.size() > place; all.pop_back()) {
        all.back()->closedWith.set(all.size() == place + 1 ? result : QVariant());
        closed.add(std::move(all.back()));
    }
}

void PageStack::move(const QObject *model, const Location &at) {
    for (const auto &page : pages_)
        if (page->shows(model)) page->at = at;
}

Pages PageStack::exchange(Pages pages) {
    for (const auto &page : pages_) {
        page->item()->setVisible(false);
        page->item()->setParentItem(nullptr);
    }
    std::swap(pages_, pages.all);
    arrange();
    return pages;
}

bool PageStack::holds(const QObject *part) const {
    return std::ranges::any_of(pages_, [=](const auto &page) { return page->holds(part); });
}

void PageStack::uncover(const QObject *asking) {
    asking_ = asking;
    arrange();
}

void PageStack::showIn(QQuickItem *host) {
    host_ = host;
    arrange();
}

/// Pages fill the window, so that scroll bars and the mouse wheel work at its edges. The content
/// limits its own width.
void PageStack::resizePages() {
    for (const auto &page : pages_) page->item()->setSize(host_->size());
}

void PageStack::arrange() {
    const auto asks =
        std::ranges::find_if(pages_, [this](const auto &page) { return page->holds(asking_); });
    bool seen = true;
    for (auto page = pages_.rbegin(); page != pages_.rend(); ++page) {
        QQuickItem *item = (*page)->item();
        item->setParentItem(host_);
        item->setZ(std::distance(page, pages_.rend()));
        const bool aside = page.base() - 1 > asks && !(*page)->shows(asking_);
        item->setVisible(seen && !aside);
        seen = seen && (aside || (*page)->where == Page::Sheet);
    }
    if (!host_ || !top()) return;
    resizePages();
    top()->item()->setFocus(true);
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
    if (stack_) stack_->resizePages();
}
