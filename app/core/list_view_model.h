#pragma once
#include "rows.h"
#include "view_model.h"

/// What a list on the screen needs to know of its view model.
class ListViewModel : public ViewModel {
    QML_CREATED_IN_CPP
    Q_PROPERTY(RowModel *rows READ rows CONSTANT FINAL)
    Q_PROPERTY(int total READ total NOTIFY changed FINAL)
    Q_PROPERTY(bool appending READ appending NOTIFY changed FINAL)
    Q_PROPERTY(bool empty READ empty NOTIFY changed FINAL)
public:
    virtual RowModel *rows() = 0;
    /// How many rows the server has.
    int total() const { return total_; }
    /// Further rows are on their way.
    bool appending() const { return appending_; }
    /// Everything is loaded, and nothing of it is shown.
    virtual bool empty() const = 0;
    /// The end comes into sight: fetches what follows, if anything does.
    virtual void more() = 0;

protected:
    int total_ = 0;
    bool appending_ = false;
};

/// The base class of a list: `class WordList : public PAGED_LIST(WordResponse)`. The tools of QML
/// don't know templates.
#ifdef Q_MOC_RUN
#define PAGED_LIST(Row) ListViewModel
#else
#define PAGED_LIST(Row) PagedList<Row>
#endif

/// Rows that the server gives page by page, fetched as the learner comes near their end.
template <class Row>
class PagedList : public ListViewModel {
public:
    RowModel *rows() override { return &rows_; }
    bool empty() const override { return loaded_.size() >= total_ && rows_.rowCount() == 0; }
    void more() override {
        if (status() == Ready && !isOutdated() && !appending_ && loaded_.size() < total_)
            append(loads_.running()).start();
    }

protected:
    struct Page {
        QList<Row> rows;
        int total = 0;
    };
    /// The rows from `offset` on. `wanted` is how many there were before a refresh, or 0 for a page
    /// of the usual size.
    virtual Task<Page> fetch(int offset, int wanted) = 0;
    /// Which of the loaded rows are shown, and in which order.
    virtual QList<Row> visible(const QList<Row> &loaded) const { return loaded; }

    const QList<Row> &loaded() const { return loaded_; }
    /// Whether the row has been loaded since the last refresh. It may have gone meanwhile.
    bool hasMet(const QString &id) const { return met_.contains(id); }
    /// Shows the loaded rows as they are now: what `visible` looks at has changed.
    void arrange() {
        rows_.show(visible(loaded_));
        emit changed();
    }
    void edit(QList<Row> loaded, int total) {
        loaded_ = std::move(loaded);
        total_ = total;
        arrange();
        if (!loading_) return;
        loads_.start();  // the answer that is on its way may not know of it
        refresh();
    }
    void replace(const Row &row) {
        QList<Row> next = loaded_;
        for (Row &each : next)
            if (each.id == row.id) each = row;
        edit(next, total_);
    }
    /// Gives the place where the row was, or -1.
    qsizetype remove(const QString &id) {
        const auto place = std::ranges::find(loaded_, id, &Row::id) - loaded_.begin();
        if (place == loaded_.size()) return -1;
        QList<Row> next = loaded_;
        next.removeAt(place);
        edit(next, total_ - 1);
        return place;
    }
    /// Keeps up with what the repository tells of its rows, whoever changed them.
    template <class Repository>
    void follow(const Repository &source) {
        connect(&source, &Repository::added, this, [this] { refresh(); });
        connect(&source, &Repository::changed, this, [this](const Row &row) { replace(row); });
        connect(&source, &Repository::removed, this, [this](const QString &id) { remove(id); });
    }

private:
    /// Loads as much as there was before, so that nothing jumps under the learner's eyes.
    Task<> load(Run) override {
        loading_ = true;
        appending_ = false;
        // more may come meanwhile
        const auto wanted = [this] { return isOutdated() ? 0 : int(loaded_.size()); };
        Page all = co_await fetch(0, wanted());
        while (all.rows.size() < std::min(wanted(), all.total)) {
            const Page next = co_await fetch(int(all.rows.size()), wanted() - int(all.rows.size()));
            if (next.rows.isEmpty()) break;
            all.rows += next.rows;
        }
        loading_ = false;
        met_.clear();
        for (const Row &row : all.rows) met_ += row.id;
        edit(all.rows, all.total);
        announce();
    }
    /// What the learner has already is left out: rows move down when others come before them.
    Task<> append(Run) {
        appending_ = true;
        emit changed();
        std::optional<Page> next;
        try {
            next = co_await fetch(int(loaded_.size()), 0);
        } catch (const std::exception &) {}
        // the next attempt comes by itself, but not at once
        if (!next) co_await pause(*this, std::chrono::seconds(3));
        appending_ = false;
        if (!next) co_return emit changed();
        next->rows.removeIf([this](const Row &row) { return hasMet(row.id); });
        add(next->rows, next->rows.isEmpty() ? int(loaded_.size()) : next->total);
    }
    /// A list that hides and moves nothing grows in place, and so as quickly at its end as at its
    /// beginning.
    void add(const QList<Row> &next, int total) {
        for (const Row &row : next) met_ += row.id;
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
    bool loading_ = false;
    QSet<QString> met_;
};
