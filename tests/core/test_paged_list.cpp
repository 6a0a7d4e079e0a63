#include "core/list_view_model.h"
#include <QtTest>

struct Pebble {
    VALUE(Pebble)
    FIELD(QString, id);
};

/// A list whose responses are triggered by the test.
class Pebbles : public PagedList<Pebble> {
public:
    using PagedList::remove;
    std::vector<Promise<QList<Pebble>>> answers;
    int there = 2;
    QString shown() const {
        QString ids;
        for (const Pebble &pebble : loaded()) ids += pebble.id;
        return ids;
    }

private:
    Task<Page> fetch(int, int) override {
        co_return {co_await answers.emplace_back().wait(), there};
    }
};

/// Has 20,000 rows, of which only the last is visible.
class Haystack : public PagedList<Pebble> {
public:
    int requests = 0;

private:
    Task<Page> fetch(int offset, int wanted) override {
        ++requests;
        const int total = 20'000;
        Page page{.total = total};
        for (int i = offset; i < std::min(offset + wanted, total); ++i)
            page.rows += Pebble{QString::number(i)};
        co_return page;
    }
    QList<Pebble> visible(const QList<Pebble> &loaded) const override {
        QList<Pebble> shown = loaded;
        shown.removeIf([](const Pebble &pebble) { return pebble.id != "19999"; });
        return shown;
    }
};

/// Another device can add rows at its beginning.
class Growing : public PagedList<Pebble> {
public:
    using PagedList::loaded;
    QList<Pebble> there;
    int requests = 0;
    void grow(int count) {
        for (int i = 0; i < count; ++i) there.prepend({QString::number(there.size())});
    }

private:
    Task<Page> fetch(int offset, int wanted) override {
        ++requests;
        co_await pause(*this, std::chrono::milliseconds(1));
        co_return {there.mid(offset, wanted), int(there.size())};
    }
};

class TestPagedList : public QObject {
    Q_OBJECT
private slots:
    void removalDuringLoadPersists();
    void removalDuringLoadPersistsWhenHidden();
    void additionDuringLoadPersists();
    void findsLastRowInFewRequests();
    void showsRowsAddedElsewhere();
    void asksOnceForRowsAddedElsewhere();
};

void TestPagedList::removalDuringLoadPersists() {
    Pebbles list;
    connect(&list, &ViewModel::changed, [&] { list.loadIfStale(); });  // like a visible area
    list.loadIfStale();
    QTRY_COMPARE(list.answers.size(), 1u);
    list.answers[0].set({{"a"}, {"b"}});
    QTRY_COMPARE(list.shown(), "ab");
    list.refresh();
    QTRY_COMPARE(list.answers.size(), 2u);
    list.remove("a");
    list.answers[1].set({{"a"}, {"b"}});  // an outdated response
    QTRY_COMPARE(list.answers.size(), 3u);
    QCOMPARE(list.shown(), "b");
    list.answers[2].set({{"b"}, {"c"}});
    QTRY_COMPARE(list.shown(), "bc");
}

void TestPagedList::removalDuringLoadPersistsWhenHidden() {
    Pebbles list;
    list.loadIfStale();
    QTRY_COMPARE(list.answers.size(), 1u);
    list.answers[0].set({{"a"}, {"b"}});
    QTRY_COMPARE(list.shown(), "ab");
    list.refresh();
    list.loadIfStale();
    QTRY_COMPARE(list.answers.size(), 2u);
    list.remove("a");
    list.answers[1].set({{"a"}, {"b"}});  // an outdated response
    QTest::qWait(10);
    QCOMPARE(list.shown(), "b");
}

void TestPagedList::additionDuringLoadPersists() {
    Pebbles list;
    list.there = 4;
    connect(&list, &ViewModel::changed, &list, &ViewModel::loadIfStale);
    const auto answer = [&](size_t place, const QList<Pebble> &rows) {
        QTRY_COMPARE(list.answers.size(), place + 1);
        list.answers[place].set(rows);
    };
    list.loadIfStale();
    answer(0, {{"a"}, {"b"}});
    QTRY_COMPARE(list.shown(), "ab");
    list.refresh();
    QTRY_COMPARE(list.answers.size(), 2u);
    list.fetchMore();  // scrolls to the next page
    answer(2, {{"c"}, {"d"}});
    QTRY_COMPARE(list.shown(), "abcd");
    list.answers[1].set({{"a"}, {"b"}});
    answer(3, {{"c"}, {"d"}});
    QTest::qWait(10);
    QCOMPARE(list.shown(), "abcd");
}

void TestPagedList::findsLastRowInFewRequests() {
    Haystack list;
    list.loadIfStale();
    const auto finds = [&] {
        list.fetchMore();  // as the view does while it isn't full
        return list.rows()->rowCount() == 1;
    };
    QTRY_VERIFY(finds());
    QVERIFY(list.requests <= 20);
}

void TestPagedList::showsRowsAddedElsewhere() {
    Growing list;
    connect(&list, &ViewModel::changed, &list, &ViewModel::loadIfStale);  // like a visible area
    list.grow(200);
    list.loadIfStale();
    QTRY_COMPARE(list.loaded().size(), 30);
    list.fetchMore();
    QTRY_COMPARE(list.loaded().size(), 60);
    list.grow(70);  // more than a page
    QTRY_VERIFY((list.fetchMore(), list.loaded() == list.there));
}

/// A word's page is open above its list, and asks for the next words.
void TestPagedList::asksOnceForRowsAddedElsewhere() {
    Growing list;
    list.grow(200);
    list.loadIfStale();
    QTRY_COMPARE(list.loaded().size(), 30);
    connect(&list, &ViewModel::changed, [&] {
        if (list.loaded().size() < 40) list.fetchMore();
    });
    list.grow(1);
    list.fetchMore();
    QTRY_VERIFY(list.loaded().size() >= 40);
    QVERIFY(list.requests < 10);
}

QTEST_GUILESS_MAIN(TestPagedList)
#include "core/waiting.h"
#include "test_paged_list.moc"
