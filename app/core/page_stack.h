#pragma once
#include "task.h"
#include <QQmlEngine>
#include <QQuickItem>
#include <QUrlQuery>

/// Where a page was asked for: its path, the parts named in the route, and what was handed along.
struct Location {
    QString path;
    QHash<QString, QString> parts;
    QUrlQuery query;
    QVariant extra;
    QString operator[](const char *name) const { return parts.value(QLatin1String(name)); }
};

/// The view model of a page: one of its own, or one that the session or the application keeps.
struct PageModel {
    PageModel() = default;
    PageModel(QObject &kept) : model(&kept) {}
    template <class T> PageModel(std::unique_ptr<T> made)
        : own(std::move(made)), model(own.get()) {}
    std::unique_ptr<QObject> own;
    QObject *model = nullptr;
};

/// Reads a QML file on another thread, so that `makeItem` need not wait for it.
std::unique_ptr<QQmlComponent> readAhead(QQmlEngine &engine, const QString &file);

/// Makes an item of a QML file of the application, such as "Words/WordsPage".
std::unique_ptr<QQuickItem> makeItem(
    QQmlEngine &engine, const QString &file, const QVariantMap &properties);

/// One open page: its item and its view model, which end together with it.
class Page {
public:
    /// In its tab, above the tabs, or above what stays in sight below it.
    enum Where { Tab, Above, Sheet };
    Page(QQmlEngine &engine, const QString &file, QVariantMap properties, Where where, Location at,
        PageModel model);
    const Where where;
    Location at;
    Promise<QVariant> closedWith;
    QQuickItem *item() const { return item_.get(); }
    bool shows(const QObject *model) const { return model_.model == model; }
    /// Whether it is a part of the page, or of one that lies inside.
    bool holds(const QObject *part) const;
    /// Takes the page away. A sheet with a property `leaving` is told instead, and hides itself
    /// when it has moved out of sight.
    void leave();

private:
    PageModel model_;
    std::unique_ptr<QQuickItem> item_;
};

/// Closed pages. While a sheet moves out of sight all of them wait for it, since it shows what
/// belongs to the page below it.
class ClosedPages : public QObject {
    Q_OBJECT
public:
    void take(std::unique_ptr<Page> page);
    /// Ends them now instead of later, the sheets first.
    void end();

private:
    void endUnseen();
    std::vector<std::unique_ptr<Page>> pages_;
};

/// Pages that were put aside, the lowest first. They end in the order in which they close.
struct Pages {
    Pages() = default;
    Pages(Pages &&) = default;
    Pages &operator=(Pages &&) = default;
    ~Pages() {
        while (!all.empty()) all.pop_back();
    }
    /// Closes the page of this view model, if it is here, and what lies above it.
    void close(const QObject *model, const QVariant &result, ClosedPages &closed);
    std::vector<std::unique_ptr<Page>> all;
};

/// Pages above one another. Seen is the top one, and what a sheet leaves free below it.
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
    void pop(const QVariant &result = {}) { cut(depth() - 1, result); }
    /// Closes the pages from `depth` on; the top one answers with `result`.
    void cut(int depth, QVariant result = {});
    /// Closes the page of this view model, if it is here, and what lies above it. Only the page
    /// itself answers with `result`.
    void close(const QObject *model, const QVariant &result = {});
    /// The page of this view model, if it is here, shows what lies at another location from now on.
    void move(const QObject *model, const Location &at);
    /// Shows these pages instead, and gives those that were shown as they are.
    Pages exchange(Pages pages);
    /// While a part of a page asks something, the page is in sight: what lies above it stays open,
    /// but only the question is seen there. Nothing shows all as usual.
    void uncover(const QObject *asking);
    void showIn(QQuickItem *host);
    /// Gives the pages the size that fits where they are shown.
    void fit();

private:
    void arrange();
    ClosedPages &closed_;
    std::vector<std::unique_ptr<Page>> pages_;
    QPointer<const QObject> asking_;
    QPointer<QQuickItem> host_;
};

/// Shows the pages of a stack.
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
