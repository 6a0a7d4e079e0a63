/*
 * Runs the recognition of a game's text from end to end: a real game program on a virtual X
 * screen, requests through the same channel that the app uses, and simulated mouse and keys for
 * the selection. Answers come back in two ways, as the result of a request and as events, which
 * initTestCase() collects in texts_ and state_. Most tests share the host, the game and the
 * selected area, and they run in the order of their declaration, so each has to leave behind what
 * the next ones expect. Tests of windows that move, hide or restart use a capturer and preferences
 * of their own.
 */
#include "host/screen/game_ocr_host_bridge.h"
#include "game/played_game.h"
#include "core/lazy_library.h"
#include "core/message.h"
#include "core/picture.h"
#include "features/game_ocr/game_ocr_bridge.h"
#include "pictures_of_text.h"
#include "result_of.h"
#include <QJsonDocument>
#include <QPainter>
#include <QRasterWindow>
#include <QTemporaryDir>
#include <QtTest>
#include <qpa/qwindowsysteminterface.h>
#include <xcb/xcb.h>

/// Text recognition of a game on a virtual screen.
class TestScreenOcr : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void readsEachLineOnce();
    void reportsCompleteLine();
    void reportsOnlyNewSentence();
    void goesOnWhenScreenChanges();
    void excludesOwnWindows();
    void readsNothingButTheGame();
    void returnsCurrentTextAgain();
    void keepsAreaForEachLearner();
    void forwardsWordsAndActions();
    void readsLearnerPictures();
    void readsQrCodes();
    void readsHandwriting();
    void rejectsInvalidRequests_data();
    void rejectsInvalidRequests();
    void followsMovedGame();
    void waitsForHiddenGame();
    void findsNothingInEmptyFrame();
    void recognizesGameAfterRestart();
    void waitsUntilGameIsPainted();
    void cancelsSelection();
    void selectsAreaWithKeyboard();
    void explainsWhatWaylandHides();
    void showsNoBlackCorners();
    void endsWithMainWindow();

private:
    // Returns at once with a task. Tests can therefore act while a request is open, such as
    // dragging the mouse during a selection, and then wait with resultOf().
    Task<QVariant> ask(
        HostChannels &channels, const char *method, const QVariantMap &arguments = {}) {
        return channels.invoke("quelta/game-ocr", method, arguments);
    }
    // Gives the code of the refusal, or an empty string if the request was accepted. A result that
    // merely carries an error code counts as accepted.
    QString refusalOf(const char *method, const QVariantMap &arguments = {}) {
        try {
            resultOf(ask(app_, method, arguments));
        } catch (const ChannelFailure &refusal) { return refusal.what(); }
        return {};
    }
    /// Starts the game again. Beside the earlier one, it would be taken for another game.
    void play(const QStringList &options) {
        // Needed before the assignment, which would otherwise start the new game first and end the
        // old one afterwards, so that both were open for a moment.
        game_.reset();
        game_ = std::make_unique<PlayedGame>(options);
    }
    /// Selects an area with the mouse and returns the response.
    QString selectArea(QPoint from, QPoint to);
    /// Tolerates one or two wrong characters.
    bool reads(const QString &text) {
        // Looks at the latest text alone, and waits, since a text arrives with a later scan.
        return waitUntil(
            [&] { return !texts_.isEmpty() && wrongLetters(texts_.last(), lettersOf(text)) <= 2; });
    }

    // Members are built from top to bottom and destroyed in reverse. host_ is made from app_,
    // recognition_ and preferences_, which have to come before it, and preferences_ needs the path
    // of folder_.
    QTemporaryDir folder_;
    Preferences preferences_{folder_.path()};
    HostChannels app_;
    OcrService recognition_{app_};
    std::unique_ptr<GameOcrHostBridge> host_ =
        std::make_unique<GameOcrHostBridge>(app_, recognition_, preferences_);
    std::unique_ptr<PlayedGame> game_ = std::make_unique<PlayedGame>(QStringList{"full-screen"});
    QStringList texts_;
    GameOcrState state_;
};

/// The window in which an area is selected, once it is visible.
static QWindow *selection() {
    // Takes the last window of the list, and none until it is exposed, so that callers can wait
    // for it and then send it input.
    const auto windows = QGuiApplication::topLevelWindows();
    return windows.isEmpty() || !windows.last()->isExposed() ? nullptr : windows.last();
}

QString TestScreenOcr::selectArea(QPoint from, QPoint to) {
    const Task<QVariant> chosen = ask(app_, "selectRegion");
    // The request may also be settled without a window. Then the mouse is left out, and the code
    // of the answer tells why. If neither happens in time, the code is empty.
    if (!waitUntil([&] { return chosen.settled() || selection(); })) return {};
    if (QWindow *window = selection()) {
        QTest::mousePress(window, Qt::LeftButton, {}, from);
        QTest::mouseMove(window, to);
        QTest::mouseRelease(window, Qt::LeftButton, {}, to);
    }
    return resultOf(chosen).toMap()["code"].toString();
}

/// Selects the text box of the game.
void TestScreenOcr::initTestCase() {
    // The folder of the preferences is new, so no area is known yet.
    QCOMPARE(refusalOf("captureOnce"), "region_required");
    // Each event is tried as both types, and what doesn't fit is passed over. Texts are gathered
    // from results with the status "ok" alone; tests that need other codes subscribe for
    // themselves.
    app_.subscribe("quelta/game-ocr/events", *this, [this](const QVariantMap &event) {
        if (const auto result = fromEvent<GameOcrResult>(event); result && result->status == "ok")
            texts_ += result->text;
        if (const auto state = fromEvent<GameOcrState>(event)) state_ = *state;
    });
    QCOMPARE(selectArea({120, 800}, {1160, 960}), "region_selected");
    // The mouse gives two corners, the region a corner and a size: 1160 - 120 = 1040 and 960 - 800
    // = 160.
    QCOMPARE(state_.region, (GameOcrRegion{120, 800, 1040, 160}));
    // The shortest interval that is accepted; 749 is refused in rejectsInvalidRequests().
    resultOf(ask(app_, "start", {{"intervalMs", 750}}));
    QVERIFY(state_.running);
}

void TestScreenOcr::readsEachLineOnce() {
    for (const QString line :
        {"駅前の喫茶店で待っていた。", "約束の時間まで、あと少し。", "さあ、出発しよう!"}) {
        game_->say(line);
        QVERIFY2(reads(line), qPrintable(texts_.join('/')));
    }
    const qsizetype known = texts_.size();
    // Time for about four scans at 750 ms. One more text is tolerated, but not one for each scan.
    QTest::qWait(3000);  // an icon is blinking beside it
    QVERIFY2(texts_.size() <= known + 1, qPrintable(texts_.join('/')));
}

void TestScreenOcr::reportsCompleteLine() {
    play({"full-screen", "slowly"});
    const QString line =
        "急に雨が降り出したので、駅前の喫茶店で雨宿りをすることにした。"
        "約束の時間まで、あと少し。";
    game_->say(line);
    // Waits for the beginning first. Otherwise the state from before the line would pass as its
    // end.
    QVERIFY(waitUntil([&] { return state_.textAppearing; }));
    // texts_ can't be empty here, as earlier tests have read lines.
    const auto isWhole = [&] { return wrongLetters(texts_.last(), lettersOf(line)) <= 2; };
    QVERIFY2(waitUntil([&] { return !state_.textAppearing && isWhole(); }),
        qPrintable(texts_.join('/')));
}

/// The box of the game is a page that fills.
void TestScreenOcr::reportsOnlyNewSentence() {
    play({"full-screen"});
    QString page;
    for (const char *sentence : {"私がこの村に来たのは、十年ぶりのことだった。",
             "駅前には誰もいない。", "さあ、出発しよう!"}) {
        // The game gets the whole page so far, but the last text has to match the new sentence
        // alone. After the second step, the box holds two sentences and just the second may be
        // reported.
        game_->say(page += sentence);
        QVERIFY2(reads(sentence), qPrintable(texts_.join('/')));
        QVERIFY(waitUntil([&] { return !state_.textAppearing; }));  // it counts as complete
    }
}

/// Many games change the resolution of the screen. The reading follows them, and the overlay stays
/// within reach.
void TestScreenOcr::goesOnWhenScreenChanges() {
    const QRect whole = QGuiApplication::primaryScreen()->geometry(), small(0, 0, 1280, 720);
    const auto resizeScreen = [](const QRect &to) {
        // Tells Qt of another screen size, as its platform plugin would. The X screen and the game
        // on it stay as they are.
        QWindowSystemInterface::handleScreenGeometryChange(
            QGuiApplication::primaryScreen(), to, to);
        // Delivers the change right away, as the checks after it look at the state without
        // waiting.
        QCoreApplication::processEvents();
    };
    resultOf(ask(app_, "showOverlay"));
    QWindow *overlay = QGuiApplication::topLevelWindows()[0];
    // Reaches to x = 1540 and y = 840, so it doesn't fit into the small screen of 1280 x 720 and
    // has to be moved.
    overlay->setGeometry(900, 500, 640, 340);
    resizeScreen(small);
    QVERIFY(state_.running && !state_.gameMissing);
    QVERIFY(waitUntil([&] { return small.contains(overlay->geometry()); }));
    resultOf(ask(app_, "hideOverlay"));
    // The box is at y = 800 to 960, below the edge of the small screen, but the game hasn't moved
    // and is still read.
    game_->say("約束の時間まで、あと少し。");
    QVERIFY2(reads("約束の時間まで、あと少し。"), qPrintable(texts_.join('/')));
    resizeScreen(whole);
    QVERIFY(state_.running && !state_.gameMissing);

    // an area without a game waits for its screen, also while the learner reads a picture
    game_.reset();
    // With no game at this place, the area belongs to the screen and has to go when the screen
    // changes.
    QCOMPARE(selectArea({120, 800}, {1160, 960}), "region_selected");
    if (!state_.running) resultOf(ask(app_, "start", {{"intervalMs", 750}}));
    resizeScreen(small);
    QVERIFY(!state_.region);
    QImage page(200, 80, QImage::Format_RGB32);
    page.fill(Qt::white);
    // The request is still open when the old size returns. Reading a picture must not keep the
    // area and the scans from coming back.
    const auto reading = ask(app_, "readImage", {{"bytes", pngOf(page)}});
    resizeScreen(whole);
    resultOf(reading);
    QTRY_VERIFY(state_.running && state_.region);

    resizeScreen(small);
    // Stopped while the area waits for its screen. The return of the screen must not start the
    // scans again.
    resultOf(ask(app_, "stop"));
    QVERIFY(!state_.running);
    resizeScreen(whole);
    QVERIFY(!state_.running);
    // Restores the game, the area and the scans for the tests that follow.
    play({"full-screen"});
    QCOMPARE(selectArea({120, 800}, {1160, 960}), "region_selected");
    resultOf(ask(app_, "start", {{"intervalMs", 750}}));
}

void TestScreenOcr::excludesOwnWindows() {
    QRasterWindow above;
    above.setFlags(Qt::Tool | Qt::BypassWindowManagerHint);
    // Covers the text box at (120, 800) to (1160, 960) completely, so the line can be read just if
    // this window is left out of the picture.
    above.setGeometry(100, 700, 1200, 300);
    above.show();
    QVERIFY(QTest::qWaitForWindowExposed(&above));
    game_->say("窓の下にも、言葉がある。");
    QVERIFY2(reads("窓の下にも、言葉がある。"), qPrintable(texts_.join('/')));
}

/// Windows above the game, or in its place after it was closed, may be private.
void TestScreenOcr::readsNothingButTheGame() {
    const QString messenger = folder_.filePath("messenger");
    // The same program under another name, so that its window counts as that of another program.
    QVERIFY(QFile::link(PlayedGame::program(), messenger));
    PlayedGame message({"full-screen"}, messenger);
    message.say("誰にも言わないでね、秘密だよ。");
    PlayedGame other({"full-screen"});  // of the same program
    other.say("秘密の部屋を見つけた。");
    game_->say("次の町まで、まだ遠い。");
    QVERIFY2(reads("次の町まで、まだ遠い。"), qPrintable(texts_.join('/')));
    // The window of the same program is still open at the same place and must not be taken for the
    // game that was closed.
    game_.reset();
    QVERIFY(waitUntil([&] { return state_.gameMissing; }));
    // Two scans at 750 ms, in which the text of the other windows could turn up.
    QTest::qWait(1500);
    QVERIFY(state_.running);
    QVERIFY2(!texts_.join("").contains("秘密"), qPrintable(texts_.join('/')));
    play({"full-screen"});
    game_->say("また会えて、うれしいよ。");
    QVERIFY2(reads("また会えて、うれしいよ。"), qPrintable(texts_.join('/')));
    QVERIFY(!state_.gameMissing);
    // Ends the scans, so that none adds a text while the next test counts them.
    resultOf(ask(app_, "stop"));
    QVERIFY(!state_.running);
}

// Qt's own connection to the X server. Requests are held back in its buffer, which is why the
// tests call xcb_flush after changes.
static xcb_connection_t *connection() {
    return qGuiApp->nativeInterface<QNativeInterface::QX11Application>()->connection();
}

// Asks the server and waits for the answer. With false, a name that the server doesn't know yet is
// created. The reply is allocated by xcb and has to be released with free.
static xcb_atom_t atom(const std::string &name) {
    const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&free)> reply(
        xcb_intern_atom_reply(connection(),
            xcb_intern_atom(connection(), false, uint16_t(name.size()), name.data()), nullptr),
        &free);
    return reply->atom;
}

static xcb_window_t lastWindow(IdleReleasedWorker<ScreenCapturer> &capturer) {
    const auto windows =
        resultOf(capturer.run([](ScreenCapturer &screen) { return screen.windows(); }));
    // The number of the window is the third part of the id, between colons and in decimal: a:b:123
    // gives 123. The last window of the list is taken, so tests call this while the window they
    // mean is in that position.
    return windows.last().id.section(':', 2).toUInt();
}

void TestScreenOcr::returnsCurrentTextAgain() {
    const QVariantMap read = resultOf(ask(app_, "captureOnce")).toMap();
    QCOMPARE(read.keys(), (QStringList{"code", "lines", "source", "status", "text"}));
    QCOMPARE(read["text"], texts_.last());
    const qsizetype known = texts_.size();
    // The box hasn't changed, so the answer must be equal in each field, and no further text may
    // be published.
    QCOMPARE(resultOf(ask(app_, "captureOnce")).toMap(), read);
    QCOMPARE(texts_.size(), known);
}

void TestScreenOcr::keepsAreaForEachLearner() {
    GameOcrBridge quelta(app_);
    quelta.open("minji");
    // The area was selected before a learner was opened, and the first one has to have it.
    const auto area = state_.region;
    QVERIFY(area);
    quelta.open("jun");
    QVERIFY(!state_.region);
    quelta.open("minji");
    // The state is compared without waiting, so open() has to have its effect before it returns.
    QCOMPARE(state_.region, area);
}

void TestScreenOcr::forwardsWordsAndActions() {
    resultOf(ask(app_, "publishVocabulary",
        toEvent(GameVocabularySnapshot{.revision = 3, .rows = {{"a", "語"}}, .total = 1})));
    QStringList heard;
    QObject listener;
    app_.subscribe("quelta/game-ocr/events", listener,
        [&](const QVariantMap &event) { heard += event["kind"].toString(); });
    // Nothing was requested after subscribing: a new listener is given the latest event of each
    // kind at once, in this order.
    QCOMPARE(heard, (QStringList{"state", "config", "ocr", "vocabulary"}));
    QCOMPARE(refusalOf("publishVocabulary", {{"kind", "vocabulary"}}), "invalid_vocabulary");
    GameVocabularySnapshot words;
    // each word may have this length, but not all of them
    for (const char *code : {"", "invalid_vocabulary"}) {
        // The first round makes 100 rows with 100,000 characters, which are accepted; the second
        // adds as many, and 200,000 are refused. The number of rows so far serves as the id, so
        // that no id occurs twice.
        for (int i = 0; i < 100; ++i)
            words.rows += {QString::number(words.rows.size()), "語", {}, QString(1000, u'語')};
        QCOMPARE(refusalOf("publishVocabulary", toEvent(words)), code);
    }
    resultOf(ask(app_, "resetSession"));
    QCOMPARE(heard.last(), "ocr");
}

void TestScreenOcr::readsLearnerPictures() {
    const QByteArray file =
        contentsOf(QUrl::fromLocalFile(QFINDTESTDATA("host/pictures/sign.jpg")));
    const QVariantMap read = resultOf(ask(app_, "readImage", {{"bytes", file}})).toMap();
    QCOMPARE(read["source"], "image");
    QVERIFY2(read["text"].toString().contains("東京駅"), qPrintable(read["text"].toString()));
    // Bytes that are no picture lead to a result with a code here, not to a refusal as with
    // readQrImage.
    QCOMPARE(resultOf(ask(app_, "readImage", {{"bytes", "no picture"}})).toMap()["code"],
        "invalid_image");
}

void TestScreenOcr::readsQrCodes() {
    const QByteArray file = contentsOf(QUrl::fromLocalFile(QFINDTESTDATA("host/qr.png")));
    QCOMPARE(resultOf(ask(app_, "readQrImage", {{"bytes", file}})).toStringList(),
        QStringList("言葉 https://quelta.example/words"));
    QVERIFY_THROWS_EXCEPTION(
        ChannelFailure, resultOf(ask(app_, "readQrImage", {{"bytes", "no picture"}})));
}

/// One of the alternatives is right.
void TestScreenOcr::readsHandwriting() {
    const QImage picture = pictureOfText({200, 200}, "Noto Sans CJK JP", 150,
        [&](QPainter &painter) { painter.drawText(painter.viewport(), Qt::AlignCenter, "末"); });
    const QStringList texts =
        resultOf(ask(app_, "readHandwriting", {{"bytes", pngOf(picture)}})).toStringList();
    // Both characters have the same strokes and differ in which of the two upper ones is longer,
    // so a reader can't be sure and has to offer both, in a list of five at most.
    QVERIFY2(texts.contains("末") && texts.contains("未") && texts.size() <= 5,
        qPrintable(texts.join('/')));
}

void TestScreenOcr::rejectsInvalidRequests_data() {
    QTest::addColumn<QVariantMap>("arguments");
    QTest::addColumn<QString>("code");
    const auto row = [](const char *method, const QVariantMap &arguments, const char *code) {
        // The tag of a row starts with the method, from where the test takes it again. The
        // arguments make it unique for each row.
        QTest::addRow("%s %s", method,
            qPrintable(QJsonDocument::fromVariant(arguments).toJson(QJsonDocument::Compact)))
            << arguments << code;
    };
    // The first two lie just outside the range, and the others have the wrong type. A true must
    // not pass as 1, nor the text "750" as a number.
    for (const QVariant &interval : QVariantList{749, 10'001, 750.5, true, "750", {}})
        row("start", {{"intervalMs", interval}}, "invalid_scan_interval");
    // 5.0 is a whole number, but stored as a double, and is refused too.
    for (const QVariant &sequence : QVariantList{-1, 5.0, true})
        row("imageForSequence", {{"sequence", sequence}}, "invalid_sequence");
    row("imageForSequence", {{"sequence", 1}, {"extra", 1}}, "invalid_sequence");
    row("configure", {{"locale", "ja"}, {"theme", "dark"}}, "invalid_configuration");
    row("configureLiveAi", {{"enabled", false}, {"running", true}}, "invalid_configuration");
    row("configureProfileCapture", {{"active", true}}, "invalid_configuration");
    row("vocabularyAction", {}, "overlay_endpoint_required");
    row("selectTerm", {{"term", "word"}}, "invalid_term");
    row("readHandwriting", {}, "invalid_image");
    row("dance", {}, "not_implemented");
}

void TestScreenOcr::rejectsInvalidRequests() {
    QFETCH(QVariantMap, arguments);
    QFETCH(QString, code);
    // The method is the tag up to its first space: "start {...}" gives "start".
    QCOMPARE(refusalOf(QByteArray(QTest::currentDataTag()).split(' ')[0], arguments), code);
}

void TestScreenOcr::followsMovedGame() {
    play({"still"});
    IdleReleasedWorker<ScreenCapturer> capturer(
        [] { return resolveFunction<ScreenCapturer *()>("system_screen", "openScreen")(); });
    // The place of the game at this point of the screen, asked anew each time. The point has to
    // lie within the window after each move and change of size.
    const auto find = [&] {
        return resultOf(capturer.run(
            [](ScreenCapturer &screen) { return screen.gameAt({800, 500}, "small_game").place; }));
    };
    const auto configure = [&](uint16_t what, uint32_t first, uint32_t second) {
        const QRect before = find();
        // X reads the values in the order of the bits in the mask, x before y and width before
        // height, so the callers have to pass them that way.
        const uint32_t place[]{first, second};
        xcb_configure_window(connection(), lastWindow(capturer), what, place);
        xcb_flush(connection());
        // X carries the change out later, so this waits until the capturer sees another place. A
        // call that changes nothing would run into the time limit and fail.
        return waitUntil([&] { return find() != before; });
    };
    const auto moveTo = [&](uint32_t x, uint32_t y) {
        return configure(XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y, x, y);
    };
    QVERIFY(moveTo(30, 40));
    QTemporaryDir folder;
    Preferences preferences(folder.path());
    SelectedArea area(preferences);
    AreaCapture capture(capturer, area);
    area.select({200, 400, 900, 200});
    const QImage before = resultOf(capture.capture());
    QVERIFY(!before.isNull());
    QVERIFY(moveTo(250, 130));
    // The window went 220 to the right and 90 down, and the area with it, so the picture must be
    // the same to the pixel.
    QCOMPARE(resultOf(capture.capture()), before);
    const auto resizeTo = [&](uint32_t width, uint32_t height) {
        return configure(XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, width, height);
    };
    QVERIFY(resizeTo(960, 540));
    // The window shrinks from 1280 x 720, and the area of 900 x 200 with it, to 675 x 150.
    QCOMPARE(resultOf(capture.capture()).size(), before.size() * 0.75);

    QVERIFY(resizeTo(1280, 720));
    game_->say("約束の時間まで、あと少し。");
    // The window is at (250, 130) by now, so the text box at (120, 520) within it is at (370, 650)
    // on the screen.
    area.select({370, 650, 1040, 160});  // its text box, which always has the same size
    const QSize textBox(1040, 160);
    QTRY_COMPARE(resultOf(capture.capture()).size(), textBox);
    QVERIFY(resizeTo(1340, 860));
    // Plain stretching would give 1089 x 191. The true size is learned from several pictures, so
    // the capture is repeated until it fits.
    QTRY_COMPARE(resultOf(capture.capture()).size(), textBox);
}

/// What Quelta sees of the selected area between its start and its end.
struct Watch {
    // capture is made from the two members above it, so it has to be declared last.
    IdleReleasedWorker<ScreenCapturer> capturer{
        [] { return resolveFunction<ScreenCapturer *()>("system_screen", "openScreen")(); }};
    SelectedArea area;
    AreaCapture capture{capturer, area};
    // Opens the learner's area as stored in the preferences. A second Watch with the same
    // preferences therefore stands for the program after a restart.
    explicit Watch(Preferences &preferences) : area(preferences) { area.open("minji"); }
    // A capture without a visible game gives a null picture, not an error.
    bool sees() { return !resultOf(capture.capture()).isNull(); }
};

/// Other windows of its program may be private.
void TestScreenOcr::waitsForHiddenGame() {
    const auto open = [](const QString &title) {
        auto game = std::make_unique<PlayedGame>(QStringList{"still", "-qwindowtitle", title});
        game->say("秘密");
        return game;
    };
    game_ = open("冒険");
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    Watch watch(preferences);
    watch.area.select({500, 400, 500, 200});
    const auto isSeen = [&] { return watch.sees(); };
    QVERIFY(isSeen());
    const xcb_window_t window = lastWindow(watch.capturer);
    xcb_unmap_window(connection(), window), xcb_flush(connection());
    QVERIFY(waitUntil([&] { return !isSeen(); }));
    // Has the same program and title as the hidden game. As the window of the game still exists,
    // this one must not take its place.
    auto other = open("冒険");
    QVERIFY(!isSeen());
    xcb_map_window(connection(), window), xcb_flush(connection());
    QVERIFY(waitUntil(isSeen));
    game_.reset();
    QVERIFY(waitUntil([&] { return !isSeen(); }));
    // Closes the earlier window as well. The new one has the right program but another title, so
    // it isn't the game.
    other = open("日記");
    QVERIFY(!isSeen());
    game_ = open("冒険");
    // With the title of the selection, a new window counts as the game started again.
    QVERIFY(waitUntil(isSeen));
}

/// Opens a window that hasn't painted yet.
static xcb_window_t openWindow(xcb_window_t parent, const QByteArray &program, uint32_t unmanaged) {
    // The window is 1200 x 800 at the upper left of its parent. With unmanaged set, a window
    // manager leaves it alone.
    xcb_connection_t *x = connection();
    const xcb_window_t window = xcb_generate_id(x);
    // The values name no background, so the server doesn't fill the window and its content is left
    // to whoever draws in it.
    xcb_create_window(x, XCB_COPY_FROM_PARENT, window, parent, 0, 0, 1200, 800, 0,
        XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, XCB_CW_OVERRIDE_REDIRECT, &unmanaged);
    // The property holds two names with a zero between them, so its length is passed along, as
    // counting up to the first zero would lose the second name.
    if (!program.isEmpty())
        xcb_change_property(x, XCB_PROP_MODE_REPLACE, window, XCB_ATOM_WM_CLASS, XCB_ATOM_STRING, 8,
            uint32_t(program.size()), program.data());
    xcb_map_window(x, window), xcb_flush(x);
    return window;
}

static xcb_window_t rootWindow() {
    return xcb_setup_roots_iterator(xcb_get_setup(connection())).data->root;
}

/// A window manager hides a game first, and its frame a moment later.
void TestScreenOcr::findsNothingInEmptyFrame() {
    // The frame has no program name and the window inside it has one, as with a window manager
    // that puts frames around windows.
    const xcb_window_t frame = openWindow(rootWindow(), {}, true),
                       client = openWindow(frame, QByteArray("game\0Framed_Game", 17), false);
    // Destroys the window inside along with its frame, also if a check ends the test early.
    const auto close =
        qScopeGuard([&] { xcb_destroy_window(connection(), frame), xcb_flush(connection()); });
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    Watch watch(preferences);
    watch.area.select({500, 400, 500, 200});
    QTRY_VERIFY(watch.sees());
    // The second name of the property, found at the window inside the frame.
    QCOMPARE(watch.area.game().program, "Framed_Game");
    // Hides the inner window alone. The frame is still visible at the same place, but must not be
    // read as the game.
    xcb_unmap_window(connection(), client), xcb_flush(connection());
    QTRY_VERIFY(!watch.sees());
    QVERIFY(watch.capture.isGameMissing());
}

/// Quelta is started again, while the game has another size and title than at the selection.
void TestScreenOcr::recognizesGameAfterRestart() {
    play({"still", "-qwindowtitle", "第一章"});
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    auto quelta = std::make_unique<Watch>(preferences);
    quelta->area.select({500, 400, 500, 200});
    QVERIFY(quelta->sees());
    const xcb_window_t window = lastWindow(quelta->capturer);
    const auto rename = [&](const std::string &title) {
        xcb_change_property(connection(), XCB_PROP_MODE_REPLACE, window, XCB_ATOM_WM_NAME,
            XCB_ATOM_STRING, 8, uint32_t(title.size()), title.data());
        // Window titles may be stored under two names, and this newer one would go on showing the
        // old title.
        xcb_delete_property(connection(), window, atom("_NET_WM_NAME"));
        xcb_flush(connection());
    };
    const uint32_t size[]{960, 540};
    xcb_configure_window(
        connection(), window, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
    rename("Chapter 2");
    // Waits until the new size and title are noted, since the next Watch must recognize the window
    // by what was stored until then.
    QVERIFY(waitUntil([&] {
        return quelta->sees() && quelta->area.game().latestPlace.size() == QSize(960, 540) &&
            quelta->area.game().latestTitle == "Chapter 2";
    }));
    quelta.reset();
    quelta = std::make_unique<Watch>(preferences);
    QVERIFY(quelta->sees());

    quelta.reset();
    // Renamed while no Watch exists, so this title was not seen before. It resembles the title at
    // the selection, which differs in one character.
    rename("第三章");
    quelta = std::make_unique<Watch>(preferences);
    QVERIFY(quelta->sees());

    quelta.reset();
    // Resembles neither of the earlier titles. Though it is the same window, it must not be read.
    rename("Diary");  // a browser may show something private by now
    quelta = std::make_unique<Watch>(preferences);
    QVERIFY(!quelta->sees());
}

/// Before that, X shows in a window what lay below it.
void TestScreenOcr::waitsUntilGameIsPainted() {
    play({"full-screen"});
    game_->say("秘密");
    IdleReleasedWorker<ScreenCapturer> capturer(
        [] { return resolveFunction<ScreenCapturer *()>("system_screen", "openScreen")(); });
    lastWindow(capturer);  // it has started before the game
    xcb_connection_t *x = connection();
    const xcb_window_t window = openWindow(rootWindow(), QByteArray("new\0New_Game", 12), false);

    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    SelectedArea area(preferences);
    AreaCapture capture(capturer, area);
    // The new window may come to the top a little later, so the area is selected until the game
    // found there is the new one.
    QVERIFY(waitUntil([&] {
        area.select({500, 400, 500, 200});  // again, since the old game may still be on top
        resultOf(capture.findGame());
        return area.game().program == "New_Game";
    }));
    const auto capturedWindow = [&] {
        return resultOf(capturer.run(
            [id = area.game().id](ScreenCapturer &screen) { return screen.captureWindow(id); }));
    };
    // Both ways of taking the picture have to wait for the game to draw, that of the area and that
    // of the whole window.
    QVERIFY(resultOf(capture.capture()).isNull());
    QVERIFY(capturedWindow().isNull());

    const uint32_t color = 0x123456;
    xcb_gcontext_t pen = xcb_generate_id(x);
    xcb_create_gc(x, pen, window, XCB_GC_FOREGROUND, &color);
    const xcb_rectangle_t whole{0, 0, 1200, 800};
    xcb_poly_fill_rectangle(x, window, pen, 1, &whole), xcb_flush(x);
    // The area lies within the filled window, so it has one color throughout, and a single pixel
    // of the game below would show.
    QImage painted(500, 200, QImage::Format_RGB32);
    painted.fill(color);
    QCOMPARE(resultOf(capture.capture()), painted);
    QVERIFY(!capturedWindow().isNull());
    xcb_destroy_window(x, window), xcb_flush(x);
}

void TestScreenOcr::cancelsSelection() {
    QObject listener;
    QStringList codes;
    app_.subscribe("quelta/game-ocr/events", listener, [&](const QVariantMap &event) {
        if (const auto result = fromEvent<GameOcrResult>(event)) codes += result->code;
    });
    // Subscribing has already delivered the latest result, which doesn't belong to this test.
    codes.clear();
    const Task<QVariant> chosen = ask(app_, "selectRegion");
    QVERIFY(waitUntil([] { return !QGuiApplication::topLevelWindows().isEmpty(); }));
    // Sent while the selection is open. It has to end the selection too, and the open request gets
    // its answer by that.
    resultOf(ask(app_, "stop"));
    QCOMPARE(resultOf(chosen).toMap()["code"], "capture_cancelled");
    QCOMPARE(state_.region, (GameOcrRegion{120, 800, 1040, 160}));  // unchanged
    QCOMPARE(codes, QStringList());                                 // the text stays
}

/// A screen reader says where the area is.
void TestScreenOcr::selectsAreaWithKeyboard() {
    // Kept, since this test selects another area and has to restore the first one at its end.
    const GameOcrRegion before = *state_.region;
    QObject listener;
    QStringList told;
    connect(host_.get(), &GameOcrHostBridge::told, &listener,
        [&](const QString &text) { told += text; });
    const Task<QVariant> chosen = ask(app_, "selectRegion");
    QVERIFY(waitUntil([] { return selection(); }));
    const auto press = [](Qt::Key key, Qt::KeyboardModifiers held = {}) {
        QTest::keyClick(selection(), key, held);
    };
    // value(0) gives an empty text as long as nothing was told, so this can wait for the
    // instructions.
    QVERIFY(waitUntil([&] { return told.value(0).contains("Esc"); }));
    press(Qt::Key_Return);  // shows the area
    press(Qt::Key_Up);
    // Shares of the screen. The upper and the lower edge both go up by one, 70 to 69 and 95 to 94,
    // so the key moves the area and leaves its size alone. The instructions come first in the list
    // and are skipped.
    QCOMPARE(told.mid(1),
        (QStringList{
            "왼쪽 10%, 위 70%, 오른쪽 90%, 아래 95%", "왼쪽 10%, 위 69%, 오른쪽 90%, 아래 94%"}));
    for (int i = 0; i < 12; ++i) press(Qt::Key_Right);  // stops at the edge
    press(Qt::Key_Left, Qt::ShiftModifier);
    press(Qt::Key_Down, Qt::ShiftModifier);
    press(Qt::Key_Return);
    QCOMPARE(resultOf(chosen).toMap()["code"], "region_selected");
    QCOMPARE(state_.region, (GameOcrRegion{320, 690, 1264, 260}));
    QCOMPARE(selectArea({before.x, before.y}, {before.x + before.width, before.y + before.height}),
        "region_selected");
}

/// There, the place of most windows looks empty.
void TestScreenOcr::explainsWhatWaylandHides() {
    qputenv("WAYLAND_DISPLAY", "wayland-0");
    // Removes the variable again even if a check ends the test early, as it would change the
    // results of the tests after this one.
    const auto end = qScopeGuard([] { qunsetenv("WAYLAND_DISPLAY"); });
    QObject listener;
    QStringList codes;
    app_.subscribe("quelta/game-ocr/events", listener, [&](const QVariantMap &event) {
        if (const auto result = fromEvent<GameOcrResult>(event)) codes += result->code;
    });
    game_.reset();
    QCOMPARE(selectArea({10, 900}, {110, 980}), "selection_cancelled");  // nothing can be selected
    // Taken out of the list, so that the same code below must come from the next selection.
    QCOMPARE(codes.takeLast(), "wayland");

    play({"still"});  // not in the area
    game_->say("待つ");
    // The game is open but lies elsewhere. The selection is accepted, and the explanation comes as
    // an event beside it.
    QCOMPARE(selectArea({10, 900}, {110, 980}), "region_selected");
    QCOMPARE(codes.takeLast(), "wayland");
    QCOMPARE(resultOf(ask(app_, "captureOnce")).toMap()["code"], "wayland");
    QCOMPARE(refusalOf("captureImage"), "wayland");
    codes.clear();
    resultOf(ask(app_, "start", {{"intervalMs", 750}}));
    QVERIFY(waitUntil([&] { return !codes.isEmpty(); }));
    // The scan has to report the reason, and nothing else along with it.
    QCOMPARE(codes, QStringList("wayland"));
    QVERIFY(state_.running);  // the game may be opened later
    resultOf(ask(app_, "stop"));
}

/// The overlay has rounded corners, which need a mask without a compositor.
void TestScreenOcr::showsNoBlackCorners() {
    resultOf(ask(app_, "showOverlay"));
    const QWindow *overlay = QGuiApplication::topLevelWindows()[0];
    // In Qt, an empty mask means that the window has none, so it is ruled out before looking at
    // the corner.
    const auto isCut = [&] {
        return !overlay->mask().isEmpty() && !overlay->mask().contains({0, 0});
    };
    QVERIFY(isCut());
    xcb_connection_t *x = connection();
    // By convention, a compositor for screen 0 owns the selection of this name. Whether one is
    // running can be seen from its owner.
    const xcb_atom_t compositor = atom("_NET_WM_CM_S0");
    const auto setCompositor = [&](xcb_window_t window) {
        xcb_set_selection_owner(x, window, compositor, XCB_CURRENT_TIME), xcb_flush(x);
    };
    // It just matters that the selection has an owner, so the overlay's own window serves as one.
    setCompositor(xcb_window_t(overlay->winId()));
    QVERIFY(waitUntil([&] { return !isCut(); }));
    // Without an owner, the compositor counts as ended, and the mask has to return.
    setCompositor(XCB_NONE);
    QVERIFY(waitUntil(isCut));
}

/// Otherwise it would continue unnoticed.
void TestScreenOcr::endsWithMainWindow() {
    QRasterWindow window;
    host_->endWith(window);
    window.show();
    resultOf(ask(app_, "showOverlay"));
    resultOf(ask(app_, "start", {{"intervalMs", 750}}));
    QVERIFY(state_.running && state_.overlayVisible);
    // Runs once exec() has started the event loop, so the window is closed as a user would do it,
    // with the scans and the overlay still active.
    QTimer::singleShot(0, &window, &QWindow::close);
    // Ends the loop with 1 if closing the window doesn't end it, so that the check below fails
    // instead of hanging.
    QTimer::singleShot(20000, &window, [] { QCoreApplication::exit(1); });
    QCOMPARE(QCoreApplication::exec(), 0);
    QVERIFY(!state_.running && !state_.overlayVisible);
}

int main(int count, char **arguments) {
    // Has to exist before the application, which connects to a screen when it is built. The test
    // comes last, as its members start the game and use Qt.
    VirtualScreen screen;
    QGuiApplication program(count, arguments);
    TestScreenOcr test;
    return QTest::qExec(&test, count, arguments);
}
#include "test_screen_ocr.moc"
