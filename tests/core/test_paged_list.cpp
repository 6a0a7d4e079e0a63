#include "core/list_view_model.h"
#include <QtTest>

struct Pebble {
    VALUE(Pebble)
    FIELD(QString, id);
};

/// Pebbles that come when the test says so.
class Pebbles : public PagedList<Pebble> {
public:
    using PagedList::remove;
    std::vector<Answer<QList<Pebble>>> answers;
    QString shown() const {
        QString ids;
        for (const Pebble &pebble : loaded()) ids += pebble.id;
        return ids;
    }

private:
    Task<Page> fetch(int, int) override {
        const QList<Pebble> all = co_await answers.emplace_back().wait();
        co_return {all, int(all.size())};
    }
};

class TestPagedList : public QObject {
    Q_OBJECT
private slots:
    void whatWentWhileItLoadedStaysAway();
};

void TestPagedList::whatWentWhileItLoadedStaysAway() {
    Pebbles list;
    connect(&list, &ViewModel::changed, [&] { list.catchUp(); });  // as an area on screen
    list.catchUp();
    QTRY_COMPARE(list.answers.size(), 1u);
    list.answers[0].set({{"a"}, {"b"}});
    QTRY_COMPARE(list.shown(), "ab");
    list.refresh();
    QTRY_COMPARE(list.answers.size(), 2u);
    list.remove("a");
    list.answers[1].set({{"a"}, {"b"}});  // from before
    QTRY_COMPARE(list.answers.size(), 3u);
    QCOMPARE(list.shown(), "b");
    list.answers[2].set({{"b"}, {"c"}});
    QTRY_COMPARE(list.shown(), "bc");
}

QTEST_GUILESS_MAIN(TestPagedList)
#include "test_paged_list.moc"
