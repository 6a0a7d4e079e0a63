/*
 * Builds line boxes by hand and compares what dropFurigana and putInReadingOrder make of them with
 * the expected list. The data functions write the lines down in the order in which they should be
 * read, so one list serves as input and result. Before the call, the input is disturbed, by added
 * furigana or by sorting. Lines are told apart by their middles alone.
 */
#include "host/picture_reader/reading_order.h"
#include <QtTest>

using Lines = std::vector<LineBox>;

// For a column, length runs downwards and height is its thickness from left to right. column(100,
// 90, 700) has its middle at (115, 440) and ends at x = 130, so furigana at x = 132 lies close
// beside it.
static LineBox column(double left, double top, double length, double width = 30) {
    return {.middle = {left + width / 2, top + length / 2},
        .length = length,
        .height = width,
        .angle = M_PI / 2,
        .column = true};
}

static LineBox row(double left, double top, double length, double height = 30) {
    return {.middle = {left + length / 2, top + height / 2},
        .length = length,
        .height = height,
        .angle = 0};
}

class TestReadingOrder : public QObject {
    Q_OBJECT
private slots:
    void dropsOnlyFurigana_data();
    void dropsOnlyFurigana();
    void readsLinesInOrder_data();
    void readsLinesInOrder();
};

void TestReadingOrder::dropsOnlyFurigana_data() {
    QTest::addColumn<Lines>("lines");
    QTest::addColumn<Lines>("furigana");
    QTest::newRow("beside a column")
        << Lines{column(100, 90, 700)} << Lines{column(132, 200, 60, 14)};
    QTest::newRow("above a row") << Lines{row(90, 100, 700)} << Lines{row(200, 84, 60, 14)};
    // These furigana are longer than their columns, 700 against 400, 300 and 200, so length can't
    // tell them apart; their width of 14 against 30 can.
    QTest::newRow("as long as the page")
        << Lines{column(300, 90, 400), column(230, 90, 300), column(160, 90, 200)}
        << Lines{column(332, 90, 700, 14), column(262, 90, 700, 14), column(192, 90, 700, 14)};
    // The neighbours are narrower than the middle column, 30 against 44, but must stay.
    QTest::newRow("a column beside one whose box has furigana in it")
        << Lines{column(216, 90, 280), column(160, 90, 750, 44), column(104, 120, 750)} << Lines{};
    QTest::newRow("a row above one whose box has furigana in it")
        << Lines{row(90, 100, 210), row(90, 140, 560, 46), row(90, 200, 560)} << Lines{};
    QTest::newRow("the first of two rows, if only the second has furigana in its box")
        << Lines{row(90, 100, 560, 24), row(90, 135, 420, 34)} << Lines{};
}

void TestReadingOrder::dropsOnlyFurigana() {
    QFETCH(Lines, lines);
    QFETCH(Lines, furigana);
    Lines left = lines;
    // What is left is compared in sequence, so dropFurigana must also keep its order.
    left.insert(left.begin(), furigana.begin(), furigana.end());
    dropFurigana(left);
    QVERIFY(std::ranges::equal(left, lines, {}, &LineBox::middle, &LineBox::middle));
}

void TestReadingOrder::readsLinesInOrder_data() {
    QTest::addColumn<Lines>("lines");
    QTest::newRow("rows") << Lines{row(90, 100, 700), row(90, 160, 200), row(90, 220, 700)};
    const auto text = [](double left, double top) {
        return Lines{row(left, top, 400), row(left, top + 60, 390), row(left, top + 120, 400),
            row(left, top + 180, 90)};
    };
    Lines article{row(90, 100, 700)};
    // The tops of the two texts alternate, 200, 230, 260, 290, so sorting by top would mix them.
    // The gap from x = 490 to 550 has to part them.
    for (const Lines &part : {text(90, 200), text(550, 230), Lines{row(90, 500, 800)}})
        article.insert(article.end(), part.begin(), part.end());
    QTest::newRow("texts side by side below a heading") << article;
    // Here the gap from x = 490 to 600 must not part the sides: each price follows the entry at
    // its height.
    QTest::newRow("a menu with prices") << Lines{row(90, 100, 400), row(600, 100, 80),
        row(90, 160, 200), row(600, 160, 80), row(90, 220, 300), row(600, 220, 80)};
    QTest::newRow("two speech bubbles") << Lines{
        column(500, 100, 200), column(455, 100, 90), column(200, 100, 90), column(155, 100, 200)};
    QTest::newRow("a page with wide space between its columns")
        << Lines{column(500, 134, 700), column(432, 100, 90, 24), column(364, 100, 200, 26),
               column(296, 134, 700), column(228, 100, 60, 22)};
    QTest::newRow("two pages with furigana between their columns") << Lines{
        column(800, 100, 900), column(715, 100, 800), column(300, 100, 700), column(215, 100, 200)};
    // The part from 230 to 290 still belongs to the right column, despite the gap of 40, and comes
    // before the column at x = 450.
    QTest::newRow("a column with a space in it")
        << Lines{column(500, 100, 90), column(500, 230, 60), column(450, 100, 90)};
    QTest::newRow("two tiers") << Lines{
        column(500, 100, 300), column(432, 100, 60), column(500, 500, 300), column(432, 500, 60)};
}

void TestReadingOrder::readsLinesInOrder() {
    QFETCH(Lines, lines);
    Lines mixed = lines;
    std::ranges::sort(mixed, {}, &LineBox::length);
    putInReadingOrder(mixed);
    QVERIFY(std::ranges::equal(mixed, lines, {}, &LineBox::middle, &LineBox::middle));
}

QTEST_APPLESS_MAIN(TestReadingOrder)
#include "test_reading_order.moc"
