#pragma once
#include "rows.h"
#include "view_model.h"
#include "waiting.h"

/// The interface between a view model and its list view.
class ListViewModel : public ViewModel {
    QML_CREATED_IN_CPP
    Q_PROPERTY(RowModel *rows READ rows CONSTANT FINAL)
    Q_PROPERTY(int total READ total NOTIFY changed FINAL)
    Q_PROPERTY(bool appending READ appending NOTIFY changed FINAL)
    Q_PROPERTY(bool empty READ empty NOTIFY changed FINAL)
public:
    virtual RowModel *rows() = 0;
    /// The number of rows on the server.
    int total() const { return total_; }
    /// Whether the next page of rows is loading.
    bool appending() const { return appending_; }
    /// Whether everything is loaded and no row is visible.
    virtual bool empty() const = 0;
    /// Loads the next page of rows, if there is one. Called when the end of the list comes into
    /// view.
    virtual void fetchMore() = 0;
    /// Loads all further rows, thousands at a time.
    Q_INVOKABLE virtual void fetchRest() = 0;

signals:
    /// The rows have another filter or order now.
    void rearranged();

protected:
    int total_ = 0;
    bool appending_ = false;
};

/// Base class of a list: `class WordList : public PAGED_LIST(WordResponse)`. The macro hides the
/// template from moc.
#ifdef Q_MOC_RUN
#define PAGED_LIST(Row) ListViewModel
#else
#define PAGED_LIST(Row) PagedList<Row>
#endif

/// A list that is loaded in pages while the learner scrolls.
template <class Row>
class PagedList : public ListViewModel {
public:
    PagedList() {
        connect(this, &ViewModel::changed, this, [this] {
            if (needsAll()) fetchMore();
        });
    }
    RowModel *rows() override { return &rows_; }
    bool empty() const override { return loaded_.size() >= total_ && rows_.rowCount() == 0; }
    void fetchMore() override { fetchNext(needsAll()); }
    void fetchRest() override { fetchNext(true); }

protected:
    struct Page {
        QList<Row> rows;
        int total = 0;
    };
    static constexpr int largestPage = 4000;
    /// Loads that many rows from `offset` on: a page, or more to restore them after a refresh.
    virtual Task<Page> fetch(int offset, int wanted) = 0;
    virtual int pageSize() const { return 30; }
    /// Whether the visible rows depend on all rows, as in a search. Then all are loaded, thousands
    /// at a time, so that the first results are visible at once.
    virtual bool needsAll() const { return false; }
    /// Filters and sorts the loaded rows.
    virtual QList<Row> visible(const QList<Row> &loaded) const { return loaded; }

    const QList<Row> &loaded() const { return loaded_; }
    /// Whether the row was loaded since the last refresh, even if it was removed since.
    bool wasLoaded(const QString &id) const { return loadedIds_.contains(id); }
    /// Updates the visible rows when the result of `visible` has changed.
    void arrange() {
        rows_.show(visible(loaded_));
        emit changed();
    }
    /// The same after the learner has chosen another filter or order.
    void rearrange() {
        arrange();
        emit rearranged();
    }
    void edit(QList<Row> loaded, int total) {
        loaded_ = std::move(loaded);
        total_ = total;
        arrange();
        restartLoad();
    }
    void replace(const Row &row) {
        QList<Row> next = loaded_;
        for (Row &each : next)
            if (each.id == row.id) each = row;
        edit(next, total_);
    }
    /// Returns the index that the row had, or -1.
    qsizetype remove(const QString &id) {
        const auto place = std::ranges::find(loaded_, id, &Row::id) - loaded_.begin();
        if (place == loaded_.size()) return -1;
        QList<Row> next = loaded_;
        next.removeAt(place);
        edit(next, total_ - 1);
        return place;
    }
    /// Applies the changes that a repository signals.
    template <class Repository>
    void follow(const Repository &source) {
        refreshAfter(source, &Repository::added);
        connect(&source, &Repository::changed, this, [this](const Row &row) { replace(row); });
        connect(&source, &Repository::removed, this, [this](const QString &id) { remove(id); });
    }

private:
    /// Reloads as many rows as before, so that the scroll position stays valid.
    Task<> load(Run) override {
        appending_ = false;
        // re-evaluated, since `fetchMore` may load further rows meanwhile
        const auto wanted = [this] { return isBeingReplaced() ? 0 : int(loaded_.size()); };
        Page all = co_await fetch(0, std::max(wanted(), pageSize()));
        while (all.rows.size() < std::min(wanted(), all.total)) {
            const Page next = co_await fetch(int(all.rows.size()), wanted() - int(all.rows.size()));
            if (next.rows.isEmpty()) break;
            all.rows += next.rows;
        }
        loadedIds_.clear();
        for (const Row &row : all.rows) loadedIds_ += row.id;
        loaded_ = all.rows;
        total_ = all.total;
        arrange();
        finishLoading();
    }
    void fetchNext(bool all) {
        // the more of the loaded rows are hidden, the more are loaded at once
        const int hidden = int(loaded_.size()) - rows_.rowCount();
        if (status() == Ready && !isBeingReplaced() && !appending_ && loaded_.size() < total_)
            append(loads_.running(), all ? largestPage : std::max(pageSize(), hidden)).detach();
    }
    /// Rows that were removed meanwhile, here or on another device, shift the offsets. To miss
    /// none, the response must overlap with the loaded rows. After others were added, the list is
    /// reloaded.
    Task<Page> fetchAfterLoaded(int wanted) {
        for (int again = 5;; again *= 2) {
            const int from = std::max(0, int(loaded_.size()) - again);
            const Page next = co_await fetch(from, wanted + again);
            if (from == 0 || (!next.rows.isEmpty() && wasLoaded(next.rows.first().id)))
                co_return next;
        }
    }
    Task<> append(Run, int wanted) {
        appending_ = true;
        emit changed();
        std::optional<Page> next;
        try {
            next = co_await fetchAfterLoaded(wanted);
        } catch (const std::exception &) {}
        // retried when the view asks again, after a delay
        if (!next) co_await pause(*this, std::chrono::seconds(3));
        appending_ = false;
        if (!next) co_return emit changed();
        // noted at once, since a hidden list reloads later, and would ask again until then
        if (std::exchange(total_, next->total) < next->total) co_return refresh();
        next->rows.removeIf([this](const Row &row) { return wasLoaded(row.id); });
        add(next->rows, next->rows.isEmpty() ? int(loaded_.size()) : next->total);
        if (loaded_.size() > next->total) refresh();  // with rows that no longer exist
    }
    /// Appends in place if `visible` changes nothing, so that the cost doesn't grow with the list.
    void add(const QList<Row> &next, int total) {
        for (const Row &row : next) loadedIds_ += row.id;
        if (!rows_.isShowing(loaded_) || !visible(next).isSharedWith(next))
            return edit(loaded_ + next, total);
        loaded_.clear();
        rows_.append(next);
        loaded_ = rows_.all();
        total_ = total;
        emit changed();
    }

    Rows<Row> rows_{this};
    QList<Row> loaded_;
    QSet<QString> loadedIds_;
};
