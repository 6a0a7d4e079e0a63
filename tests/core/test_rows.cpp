#include "core/rows.h"
#include "core/value.h"
#include <QAbstractItemModelTester>
#include <QRandomGenerator>
#include <QtTest>

struct Pebble {
    VALUE(Pebble)
    FIELD(QString, id);
    FIELD(int, weight) = 0;
};

static QList<Pebble> pebbles(const QString &ids) {
    QList<Pebble> all;
    for (const QChar id : ids) all += {id};
    return all;
}

/// Reconstructs the list only from the model's signals.
class Listener {
public:
    explicit Listener(RowModel &model) {
        QObject::connect(&model, &RowModel::rowsInserted, [&](auto, int first, int last) {
            ++steps;
            for (int i = first; i <= last; ++i) seen.insert(i, at(model, i));
        });
        QObject::connect(&model, &RowModel::rowsRemoved, [&](auto, int first, int last) {
            ++steps;
            seen.remove(first, last - first + 1);
        });
        QObject::connect(&model, &RowModel::rowsMoved, [&](auto, int from, int, auto, int to) {
            ++steps;
            seen.move(from, to > from ? to - 1 : to);
        });
        QObject::connect(&model, &RowModel::dataChanged, [&](auto index) {
            ++steps;
            seen[index.row()] = at(model, index.row());
        });
        QObject::connect(&model, &RowModel::modelReset, [&] {
            ++steps;
            seen.clear();
            for (int i = 0; i < model.rowCount(); ++i) seen += at(model, i);
        });
    }
    QList<Pebble> seen;
    int steps = 0;

private:
    static Pebble at(RowModel &model, int row) {
        return model.data(model.index(row), Qt::UserRole).value<Pebble>();
    }
};

class TestRows : public QObject {
    Q_OBJECT
private slots:
    void signalsOnlyDifferences_data();
    void signalsOnlyDifferences();
    void viewStaysConsistent();
};

void TestRows::signalsOnlyDifferences_data() {
    QTest::addColumn<QString>("before");
    QTest::addColumn<QString>("after");
    QTest::addColumn<int>("steps");
    QTest::newRow("nothing") << "abcdef" << "abcdef" << 0;
    QTest::newRow("opened") << "" << "abcdef" << 1;
    QTest::newRow("next page") << "abc" << "abcdef" << 1;
    QTest::newRow("some gone") << "abcdef" << "abf" << 1;
    QTest::newRow("all gone") << "abcdef" << "" << 1;
    QTest::newRow("one moved up") << "abcdef" << "eabcdf" << 1;
    QTest::newRow("one moved down") << "abcdef" << "bcdeaf" << 1;
    QTest::newRow("gone and come") << "abcdef" << "axydef" << 2;
}

void TestRows::signalsOnlyDifferences() {
    QFETCH(QString, before);
    QFETCH(QString, after);
    QFETCH(int, steps);
    Rows<Pebble> rows(nullptr);
    rows.show(pebbles(before));
    Listener listener(rows);
    listener.seen = pebbles(before);
    rows.show(pebbles(after));
    QCOMPARE(listener.seen, pebbles(after));
    QCOMPARE(listener.steps, steps);
}

void TestRows::viewStaysConsistent() {
    QRandomGenerator random(7);
    Rows<Pebble> rows(nullptr);
    QAbstractItemModelTester tester(&rows, QAbstractItemModelTester::FailureReportingMode::QtTest);
    Listener listener(rows);
    QList<Pebble> now;
    for (int round = 0; round < 600; ++round) {
        if (round % 50 == 0) std::shuffle(now.begin(), now.end(), random);
        for (int changes = random.bounded(1, 6); changes > 0; --changes) {
            const int place = random.bounded(int(now.size()) + 1);
            const int kind = now.isEmpty() || place == now.size() ? 0 : random.bounded(4);
            if (kind == 0) now.insert(place, {QString::number(random.generate())});
            if (kind == 1) now.remove(place);
            if (kind == 2) now.move(place, random.bounded(int(now.size())));
            if (kind == 3) ++now[place].weight;
        }
        rows.show(now);
        QCOMPARE(listener.seen, now);
    }
}

QTEST_GUILESS_MAIN(TestRows)
#include "test_rows.moc"
