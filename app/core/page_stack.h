#pragma once
#include "task.h"
#include <QQmlEngine>
#include <QQuickItem>
#include <QUrlQuery>

/// A location and its parts: path parameters, query, and an object passed by the caller.
struct Location {
    QString path;
    QHash<QString, QString> parts;
    QUrlQuery query;
    QVariant extra;
    QString operator[](const char *name) const { return parts.value(QLatin1String(name)); }
};

/// The view model of a page: either owned by the page, or kept by the session or application.
struct PageModel {
    PageModel() = default;
    PageModel(QObject &kept) : model(&kept) {}
    template <class T> PageModel(std::unique_ptr<T> made)
        : own(std::move(made)), model(own.get()) {}
    std::unique_ptr<QObject> own;
    QObject *model = nullptr;
};

/// Starts compiling a QML file on another thread, so that a later `createItem` is fast.
std::unique_ptr<QQmlComponent> preloadComponent(QQmlEngine &engine, const QString &file);

/// Instantiates a QML file of the application, such as "Words/WordsPage".
std::unique_ptr<QQuickItem> createItem(
    QQmlEngine &engine, const QString &file, const QVariantMap &properties);

class ViewModel;

/// An open page, which owns its item and possibly its view model.
class Page {
public:
    /// Inside a tab, covering the tabs, or a sheet above a page that stays visible.
    enum Where { Tab, Above, Sheet };
    Page(QQmlEngine &engine, const QString &file, QVariantMap properties, Where where, Location at,
        PageModel model);
    const Where where;
    Location at;
    Promise<QVariant> closedWith;
    QQuickItem *item() const { return item_.get(); }
    bool shows(const QObject *model) const { return model_.model == model; }
    /// Whether `part` is an object inside the page.
    bool holds(const QObject *part) const;
    /// Releases its own view model if that must complete an action, else returns null.
    ViewModel *releaseBusyModel();
    /// Hides the page. A sheet with a property `leaving` first runs its closing animation.
    void leave();

private:
    PageModel model_;
    std::unique_ptr<QQuickItem> item_;
};

/// Closed pages that aren't destroyed yet. They wait for the closing animations of all sheets,
/// since a sheet may show data of the page below it.
class ClosedPages : public QObject {
    Q_OBJECT
public:
    void add(std::unique_ptr<Page> page);
    /// Whether `part` is an object inside one of them.
    bool holds(const QObject *part) const;
    /// Destroys them at once, with all actions that are running.
    void destroyAll();

private:
    void destroyHidden();
    void destroyPages();
    std::vector<std::unique_ptr<Page>> pages_;
};

/// Detached pages, the lowest first. Destroyed from top to bottom.
struct Pages {
    Pages() = default;
    Pages(Pages &&) = default;
    Pages &operator=(Pages &&) = default;
    ~Pages() {
        while (!all.empty()) all.pop_back();
    }
    /// Closes the page of this view model and those above it, if it is here.
    void close(const QObject *model, const QVariant &result, ClosedPages &closed);
    std::vector<std::unique_ptr<Page>> all;
};

/// A stack of pages. Visible are the top one and, below sheets, the page that they cover.
class PageStack : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by the router")
public:
    explicit PageStack(ClosedPages &closed) : closed_(closed) {}
    int depth() const { return int(pages_.size()); }
    const Page &at(int index) const { return *pages_[index]; }
    const Page *top() const { return pages_.empty() ? nullptr : pages_.back().get(); }
    Task<QVariant> push(std::unique_ptr<Page> page);
    void pop(const QVariant &result = {}) { truncate(depth() - 1, result); }
    /// Closes the pages from index `depth` on. The top one returns `result`.
    void truncate(int depth, QVariant result = {});
    /// Closes the page of this view model and those above it, if it is here. The page itself
    /// returns `result`, the others nothing.
    void close(const QObject *model, const QVariant &result = {});
    /// Changes the location of the page with this view model, if it is here.
    void move(const QObject *model, const Location &at);
    /// Replaces the pages and returns the previous ones, still open.
    Pages exchange(Pages pages);
    bool holds(const QObject *part) const;
    /// Brings the page that contains `asking` to the front while it asks for confirmation, by
    /// hiding the pages above it. Null restores them.
    void uncover(const QObject *asking);
    void showIn(QQuickItem *host);
    /// Resizes the pages to their container.
    void resizePages();

private:
    void arrange();
    ClosedPages &closed_;
    std::vector<std::unique_ptr<Page>> pages_;
    QPointer<const QObject> asking_;
    QPointer<QQuickItem> host_;
};

/// Displays a `PageStack`.
class PageStackView : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(PageStack *stack READ stack WRITE setStack NOTIFY stackChanged FINAL)
public:
    explicit PageStackView(QQuickItem *parent = nullptr) : QQuickItem(parent) {
        setFlag(ItemIsFocusScope);
    }
    PageStack *stack() const { return stack_; }
    void setStack(PageStack *stack);

signals:
    void stackChanged();

protected:
    void geometryChange(const QRectF &now, const QRectF &before) override;

private:
    QPointer<PageStack> stack_;
};
