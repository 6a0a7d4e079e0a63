/*
 * Shows painted pictures of a game window to a ResizedArea and checks where it expects the text
 * box once the window has another size. choose() sets the box and the size it belongs to. After
 * that, pictures come in turn: as long as isResized() holds for their size, follow() gets the
 * whole picture, and remember() gets the part at the place assumed by then. placeIn() tells the
 * place for a size. Each test makes its own ResizedArea, so that nothing learned in one helps
 * another.
 */
#include "game/text_box.h"
#include "host/screen/resized_area.h"
#include <QtTest>

/// The text box of a game whose window is resized.
class TestResizedArea : public QObject {
    Q_OBJECT
private slots:
    void findsTextBoxAgain_data();
    void findsTextBoxAgain();
    void keepsPlaceWhenGameGoesOn_data() { findsTextBoxAgain_data(); }
    void keepsPlaceWhenGameGoesOn();
    void learnsNothingFromOldPicture_data();
    void learnsNothingFromOldPicture();
    void learnsNothingAtFirstSize();
    void recognizesBars();
    void waitsForLight();
    void findsContentBetweenBars_data();
    void findsContentBetweenBars();
};

static const QSize original(1280, 720);
static const QRect box(120, 520, 1040, 160);

/// A window whose text box is at this place.
static QImage gameWith(const QString &said, const QRect &place, QSize window) {
    QImage picture(window, QImage::Format_RGB32);
    QPainter painter(&picture);
    QLinearGradient sky(0, 0, 0, window.height());
    sky.setColorAt(0, "#24365a");
    sky.setColorAt(1, "#c98a6b");
    painter.fillRect(picture.rect(), sky);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    // A box of another height is drawn at its original size and then scaled, letters included. At
    // the same height it is drawn as large as its place: at 1560 x 160, the box gets wider and the
    // letters keep their size.
    const bool isScaled = place.height() != box.height();
    painter.drawImage(place, textBox(said, isScaled ? box.size() : place.size()));
    return picture;
}

static void see(ResizedArea &area, const QImage &picture) {
    // follow() comes first, since it may change the place from which the next line cuts its
    // picture. One call of see() follows a picture once at most, even if the size isn't settled by
    // that.
    if (area.isResized(picture.size())) area.follow(picture);
    area.remember(picture.copy(area.placeIn(picture.size())));
}

/// Until the layout is known.
static void seeAtLength(ResizedArea &area, const QImage &picture) {
    while (area.isResized(picture.size())) area.follow(picture);
    // By now isResized() is false for this size, so this just remembers the picture.
    see(area, picture);
}

void TestResizedArea::findsTextBoxAgain_data() {
    QTest::addColumn<QSize>("window");
    QTest::addColumn<QRect>("place");
    // Both directions have their own factor: 1600 / 1280 = 1.25 and 800 / 720 = 1.11, so x becomes
    // 150 and y 578.
    QTest::newRow("stretched") << QSize(1600, 800) << QRect(150, 578, 1300, 178);
    QTest::newRow("smaller") << QSize(960, 540) << QRect(90, 390, 780, 120);
    // The game grows by 1.5 to 1920 x 1080, which leaves bars of 60 above and below: y is 60 + 520
    // * 1.5 = 840.
    QTest::newRow("between bars") << QSize(1920, 1200) << QRect(180, 840, 1560, 240);
    // The box keeps its size and its distance of 40 from the lower edge: 900 - 700 - 160 = 40.
    QTest::newRow("at the lower edge") << QSize(1500, 900) << QRect(120, 700, 1040, 160);
    QTest::newRow("at the lower edge, as wide as the window")
        << QSize(1920, 1080) << QRect(180, 880, 1560, 160);
    // The window is 220 wider, and half of that is added on the left: 120 + 110 = 230.
    QTest::newRow("in the middle") << QSize(1500, 720) << QRect(230, 520, 1040, 160);
}

void TestResizedArea::findsTextBoxAgain() {
    QFETCH(QSize, window);
    QFETCH(QRect, place);
    ResizedArea area;
    area.choose(box, original);
    const double across = double(window.width()) / original.width(),
                 down = double(window.height()) / original.height();
    // The plain guess, without regard to bars or edges. It has to hold as long as no line was seen
    // at both sizes.
    const QRect stretched(qRound(box.x() * across), qRound(box.y() * down),
        qRound(box.width() * across), qRound(box.height() * down));
    QCOMPARE(area.placeIn(original), box);
    seeAtLength(area, gameWith("はい", box, original));
    seeAtLength(
        area, gameWith("急に雨が降り出したので、喫茶店で雨宿りをすることにした。", place, window));
    QCOMPARE(area.placeIn(window), stretched);  // the game went on meanwhile
    seeAtLength(area, gameWith("約束の時間まで、あと少し。", box, original));
    // But for its last character, this line was seen at the original size just before. That has to
    // be enough to find the box.
    seeAtLength(area, gameWith("約束の時間まで、あと少し。~", place, window));
    const QRect found = area.placeIn(window);
    // The deviations in x and y are added, so each corner may be off by two pixels in one
    // direction or by one in both.
    QVERIFY2((found.topLeft() - place.topLeft()).manhattanLength() <= 2 &&
            (found.bottomRight() - place.bottomRight()).manhattanLength() <= 2,
        qPrintable(QDebug::toString(found)));
    seeAtLength(area, gameWith("はい", box, original));
    QCOMPARE(area.placeIn(original), box);
    // The place was learned for this window size, so it must hold when the size returns, though
    // this line was not seen at the original size.
    seeAtLength(area, gameWith("さあ、出発しよう！", place, window));
    QCOMPARE(area.placeIn(window), found);
}

/// The next line is there right after the window was resized.
void TestResizedArea::keepsPlaceWhenGameGoesOn() {
    QFETCH(const QSize, window);
    QFETCH(const QRect, place);
    for (const QString next :
        {"はい", "急に雨が降り出したので、喫茶店で雨宿りをすることにした。\nもう夕方だ。"}) {
        // A new area for each line, or the second would profit from the place learned with the
        // first.
        ResizedArea area;
        area.choose(box, original);
        const QString line = "約束の時間まで、あと少し。";
        for (int i = 0; i < 8; ++i) see(area, gameWith(line, box, original));
        // The one picture that has the same line as before at the new size. Afterwards the box is
        // empty and then shows something else, so the place must come from this picture or hold
        // without it.
        see(area, gameWith(line, place, window));
        see(area, gameWith("", place, window));
        for (int i = 0; i < 5; ++i) see(area, gameWith(next, place, window));
        const QRect found = area.placeIn(window);
        QVERIFY2((found.topLeft() - place.topLeft()).manhattanLength() <= 2 &&
                (found.bottomRight() - place.bottomRight()).manhattanLength() <= 2,
            qPrintable(next + QDebug::toString(found)));
    }
}

void TestResizedArea::learnsNothingFromOldPicture_data() {
    // The share of the free space that lies left of and above the old picture: at 0.5 it starts at
    // (160, 90), as the window grows by 320 x 180. The next column tells how often it is shown.
    QTest::addColumn<double>("place");
    QTest::addColumn<int>("looks");
    QTest::addColumn<QString>("next");
    const QString line = "急に雨が降り出したので、喫茶店で雨宿りをすることにした。";
    QTest::newRow("at the upper left") << 0. << 1 << line;
    QTest::newRow("in the middle") << 0.5 << 5 << line;
    QTest::newRow("until the next line") << 0. << 3 << "約束の時間まで、あと少し。";
}

/// The game draws its text anew in the larger window, with letters of whole pixels. Until then, the
/// old picture stands there.
void TestResizedArea::learnsNothingFromOldPicture() {
    QFETCH(const double, place);
    QFETCH(const int, looks);
    QFETCH(const QString, next);
    const auto draw = [](const QString &said, QSize window) {
        const double scale = window.height() / 540.;
        QImage picture = gameWith(
            "", QRectF(90 * scale, 390 * scale, 780 * scale, 120 * scale).toRect(), window);
        QPainter painter(&picture);
        painter.setPen(Qt::white);
        QFont font("Noto Sans CJK JP");
        // Cuts off the fraction: at a scale of 4 / 3, 19 becomes 25 and not 25.3. The letters
        // therefore grow a little less than the box around them.
        font.setPixelSize(int(19 * scale));
        painter.setFont(font);
        painter.drawText(QPointF(110 * scale, 430 * scale), said);
        return picture;
    };
    const QSize small(960, 540), large(1280, 720);
    ResizedArea area;
    area.choose({90, 390, 780, 120}, small);
    const QString line = "急に雨が降り出したので、喫茶店で雨宿りをすることにした。";
    const QImage old = draw(line, small);
    for (int i = 0; i < 8; ++i) see(area, old);
    QImage moved(large, QImage::Format_RGB32);
    moved.fill(Qt::black);
    QPainter(&moved).drawImage(
        QPointF(place * (large.width() - small.width()), place * (large.height() - small.height())),
        old);
    // The old picture has the known line in its known size, an ideal match at the wrong place. If
    // it were learned, the box would stay 780 x 120.
    for (int i = 0; i < looks; ++i) see(area, moved);
    for (int i = 0; i < 8; ++i) see(area, draw(next, large));
    // The selected area times 4 / 3 is the box of the other tests: 90 becomes 120 and 390 becomes
    // 520.
    QCOMPARE(area.placeIn(large), box);
}

/// The window keeps its shape, as that of a film, and each picture has another line.
void TestResizedArea::learnsNothingAtFirstSize() {
    const QSize larger(1600, 900);
    const QRect place(150, 650, 1300, 200);
    ResizedArea area;
    area.choose(box, original);
    seeAtLength(area, gameWith("約束の時間まで、あと少し。", box, original));
    area.follow(gameWith("約束の時間まで、あと少し。", place, larger));  // only for a moment
    seeAtLength(area, gameWith("明日の朝には、出発しよう。", box, original));
    // Exactly the box times 1.25, without the tolerance of the other tests: a single look at the
    // larger window must not shift it.
    QCOMPARE(area.placeIn(larger), place);
}

/// The game was started in full-screen mode, so that there is no picture of before.
void TestResizedArea::recognizesBars() {
    for (const bool hasBars : {true, false}) {
        const QSize screen(1920, 1200);
        QImage picture(screen, QImage::Format_RGB32);
        picture.fill(Qt::black);
        // The painter is a temporary, so it has finished with the picture at the end of this
        // statement, before the picture is used.
        QPainter(&picture).drawImage(hasBars ? QRect(0, 60, 1920, 1080) : picture.rect(),
            gameWith("約束の時間まで、あと少し。", box, original));
        ResizedArea area;
        area.choose(box, original);
        QVERIFY(area.isResized(screen));
        area.follow(picture);
        // With bars, y is 60 + 520 * 1.5 = 840. Without them, the height is stretched by 1200 /
        // 720, and 520 becomes 867.
        QCOMPARE(area.placeIn(screen),
            hasBars ? QRect(180, 840, 1560, 240) : QRect(180, 867, 1560, 267));
    }
}

/// The window is resized while the scene is dark, as during a fade.
void TestResizedArea::waitsForLight() {
    const QRect lowered(120, 700, 1040, 160);
    const QString said = "約束の時間まで、あと少し。";
    ResizedArea area;
    area.choose(box, original);
    for (int i = 0; i < 10; ++i) see(area, gameWith(said, box, original));
    QImage dark({1500, 900}, QImage::Format_RGB32);
    dark.fill(Qt::black);
    for (int i = 0; i < 10; ++i) see(area, dark);
    // The width grows by 1500 / 1280 = 1.17, so the game would be 844 high with bars of 28: y is
    // 28 + 609, rounded to 638.
    QCOMPARE(area.placeIn(dark.size()), QRect(141, 638, 1219, 188));  // as if there were bars
    // The guess made in the dark must give way once the line can be seen again.
    for (int i = 0; i < 10; ++i) see(area, gameWith(said, lowered, dark.size()));
    QCOMPARE(area.placeIn(dark.size()), lowered);
}

void TestResizedArea::findsContentBetweenBars_data() {
    QTest::addColumn<QSize>("window");
    QTest::addColumn<QRect>("game");
    QTest::newRow("as large as the game") << QSize(1024, 768) << QRect(0, 0, 1024, 768);
    // At 4:3, a height of 1040 allows a width of 1386, which leaves 267 on each side.
    QTest::newRow("maximized") << QSize(1920, 1040) << QRect(267, 0, 1386, 1040);
    QTest::newRow("high") << QSize(900, 900) << QRect(0, 113, 900, 676);
    QTest::newRow("another screen") << QSize(1280, 720) << QRect(160, 0, 960, 720);
}

/// The area was selected while a game of 4:3 filled a wider screen.
void TestResizedArea::findsContentBetweenBars() {
    QFETCH(QSize, window);
    QFETCH(QRect, game);
    const auto show = [](QSize window, const QRect &game) {
        QImage picture(window, QImage::Format_RGB32);
        picture.fill(Qt::black);
        QPainter(&picture).drawImage(game, gameWith("はい", {100, 700, 1000, 200}, {1200, 900}));
        return picture;
    };
    const QSize screen(1920, 1080);
    ResizedArea area;
    area.choose({360, 840, 1200, 240}, screen);
    while (area.isResized(screen)) area.follow(show(screen, {240, 0, 1440, 1080}));
    QCOMPARE(area.placeIn(screen), QRect(360, 840, 1200, 240));
    while (area.isResized(window)) area.follow(show(window, game));
    // The place is measured from the corner of the game, not of the window: 360 - 240 = 120 on the
    // first screen. In a window of 1280 x 720 the scale is 2 / 3, and x becomes 160 + 80 = 240.
    const double scale = game.height() / 1080.;
    const QRect found = area.placeIn(window),
                right(game.x() + qRound(120 * scale), game.y() + qRound(840 * scale),
                    qRound(1200 * scale), qRound(240 * scale));
    QVERIFY2((found.topLeft() - right.topLeft()).manhattanLength() <= 2 &&
            (found.bottomRight() - right.bottomRight()).manhattanLength() <= 2,
        qPrintable(QDebug::toString(found)));
}

// Painting text needs an application object, which this macro creates.
QTEST_MAIN(TestResizedArea)
#include "test_resized_area.moc"
