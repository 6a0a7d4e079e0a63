#include "assistive_technology.h"
#include "data/api/dictionary_api.h"
#include "data/api/word.h"
#include "data/repositories/examples.h"
#include "viewer.h"
#include "write_as_object.h"

class TestWordCards : public QObject {
    Q_OBJECT
private slots:
    void initTestCase() {
        writeAsObject<WordResponse, ExampleSentence, DictionaryEntrySiblingResponse>();
        viewer = std::make_unique<Viewer>(server);
    }
    void init() { failOnWarnings(); }
    void distinguishesPresses_data();
    void distinguishesPresses();
    void resetsExamplesPerWord();
    void scrollsToFocus();
    void largeAnswerStaysInSight();
    void blursHiddenText();
    void appliesListSettings_data();
    void appliesListSettings();
    void openingDoesNotReveal();
    void showsFocusRing();
    void hiddenAnswersAreNotReadAloud_data();
    void hiddenAnswersAreNotReadAloud();
    void answersAreSaidOnceRevealed_data();
    void answersAreSaidOnceRevealed();
    void hiddenAnswersKeepTheirSpace();
    void cleanupTestCase() { viewer.reset(); }

private:
    void showStudyCard() {
        viewer->show(R"(StudyCard {
            width: 720; height: 640; tapKey: "quiz-card-tap"; wordId: "1"; revealed: true
            term: "勉強する"; reading: "べんきょうする"; meaning: "to study"; showWritingPractice: true
            examples: [{ sentence: "勉強している。", reading: "べんきょうしている。", meaning: "I am studying." }]
            onTapped: revealed = !revealed
        })");
    }
    bool is(const char *property) const { return viewer->shown->property(property).toBool(); }
    DevServer server;
    std::unique_ptr<Viewer> viewer;
};

void TestWordCards::distinguishesPresses_data() {
    QTest::addColumn<std::function<void(Viewer &)>>("press");
    QTest::addColumn<bool>("turns");
    QTest::addColumn<QString>("kanji");
    const auto row = [](const char *name, std::function<void(Viewer &)> press, bool turns,
                         const QString &kanji = {}) {
        QTest::newRow(name) << press << turns << kanji;
    };
    const auto letter = [](const char *text, int position) {
        return [=](Viewer &viewer) {
            viewer.pressAt(viewer.letter(*viewer.find(text), position).center());
        };
    };
    row("empty space", [](Viewer &viewer) { viewer.pressAt({320, 120}); }, true);
    row("kana of the word", letter("study-card-term", 2), true);
    row("kanji of the word", letter("study-card-term", 1), false, "強");
    row(
        "between two buttons",
        [](Viewer &viewer) {
            viewer.pressAt(viewer.find("quiz-show-examples")->mapToScene({-4, 20}));
        },
        false);
    row("voice", [](Viewer &viewer) { viewer.press("quiz-read-aloud-term"); }, false);
    row("example", [](Viewer &viewer) { viewer.press("quiz-example-row-0"); }, false);
    row(
        "kanji of an example",
        [](Viewer &viewer) {
            viewer.pressAt(viewer.find("quiz-example-row-0")->mapToScene({20, 22}));
        },
        false, "勉");
    row(
        "Space",
        [](Viewer &viewer) {
            viewer.find("quiz-card-tap")->forceActiveFocus(Qt::TabFocusReason);
            viewer.pressKey(Qt::Key_Space);
        },
        true);
}

void TestWordCards::distinguishesPresses() {
    QFETCH(std::function<void(Viewer &)>, press);
    QFETCH(bool, turns);
    QFETCH(QString, kanji);
    showStudyCard();
    viewer->press("quiz-show-examples");
    QVERIFY(viewer->sees("quiz-example-row-0"));
    viewer->window.grabWindow();  // the layout is complete
    press(*viewer);
    QCOMPARE(is("revealed"), !turns);
    QCOMPARE(viewer->openKanjiCard(), kanji);
    if (!kanji.isEmpty()) viewer->pressKey(Qt::Key_Escape);
}

void TestWordCards::resetsExamplesPerWord() {
    showStudyCard();
    for (const auto &[property, value, open] : {std::tuple("meaning", "to learn", true),
             std::tuple("wordId", "2", false), std::tuple("revealed", "", false)}) {
        viewer->shown->setProperty("revealed", true);
        viewer->press("quiz-show-examples");
        QVERIFY(is("examplesOpen"));
        viewer->shown->setProperty(property, QString(value));
        QCOMPARE(is("examplesOpen"), open);
        viewer->shown->setProperty("examplesOpen", false);
    }
}

void TestWordCards::scrollsToFocus() {
    showStudyCard();
    viewer->shown->setHeight(300);
    viewer->press("quiz-show-examples");
    const QQuickItem *example = viewer->find("quiz-example-row-0");
    const auto isInSight = [&] {
        const QRectF place = example->mapRectToItem(
            viewer->shown.get(), {0, 0, example->width(), example->height()});
        return place.top() >= 0 && place.bottom() <= 300;
    };
    QTRY_VERIFY(isInSight());
    QTest::qWait(400);  // until all have opened
    viewer->find("quiz-card-tap")->forceActiveFocus(Qt::TabFocusReason);
    QVERIFY(isInSight());  // since the card fills the view already
    for (int i = 0; i < 10 && !example->hasActiveFocus(); ++i) viewer->pressKey(Qt::Key_Tab);
    QVERIFY(isInSight());
}

void TestWordCards::largeAnswerStaysInSight() {
    showStudyCard();
    viewer->app->kit.appearance.setSystem({.reducedMotion = true, .textScale = 1.6});
    viewer->shown->setHeight(330);
    const QQuickItem *last = viewer->find("quiz-show-examples");
    const auto end = [&] {
        viewer->window.grabWindow();  // completes the layout
        return last->mapToItem(viewer->shown.get(), {0, last->height()}).y();
    };
    QTRY_VERIFY2(end() <= 330, qPrintable(QString::number(end())));
    viewer->app->kit.appearance.setSystem({.reducedMotion = true});
}

void TestWordCards::blursHiddenText() {
    viewer->show(
        "ExampleRow { width: 500; index: 0; example: ({ sentence: 'ああ', reading: null, meaning: "
        "'I study at the library every day.' }) }");
    const auto contrast = [&] {
        const QImage picture = viewer->window.grabWindow().copy(310, 140, 200, 16);
        int darkest = 255, lightest = 0;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x) {
                const int gray = qGray(picture.pixel(x, y));
                darkest = std::min(darkest, gray);
                lightest = std::max(lightest, gray);
            }
        return lightest - darkest;
    };
    const int veiled = contrast();
    viewer->press("quiz-example-row-0");
    QVERIFY2(veiled > 10 && veiled < 60 && contrast() > 100,
        qPrintable(QString("%1, then %2").arg(veiled).arg(contrast())));
}

void TestWordCards::appliesListSettings_data() {
    QTest::addColumn<bool>("reading");
    QTest::addColumn<bool>("meaning");
    QTest::addColumn<int>("lines");
    QTest::newRow("neither") << false << false << 0;
    QTest::newRow("reading") << true << false << 1;
    QTest::newRow("meaning") << false << true << 1;
    QTest::newRow("both") << true << true << 2;
}

void TestWordCards::appliesListSettings() {
    QFETCH(bool, reading);
    QFETCH(bool, meaning);
    QFETCH(int, lines);
    viewer->show(
        "WordCard { width: 600; word: ({ term: '約束', reading: 'やくそく', meaning: 'promise', "
        "leech: false }) }");
    viewer->shown->setProperty("showReading", reading);
    viewer->shown->setProperty("showMeaning", meaning);
    const auto seen = [&] {
        return int(!!viewer->find("word-card-reading")) + int(!!viewer->find("word-card-meaning"));
    };
    QTRY_COMPARE(seen(), lines);
    QCOMPARE(viewer->find("word-card-reveal") != nullptr, lines < 2);
    if (lines < 2) viewer->press("word-card-reveal");
    QTRY_COMPARE(seen(), 2);
}

void TestWordCards::openingDoesNotReveal() {
    viewer->show(
        "WordCard { width: 600; property int openings: 0; onOpened: ++openings; word: ({ term: "
        "'約束', reading: 'やくそく', meaning: 'promise', leech: true }) }");
    viewer->press("word-card-reveal");
    QVERIFY(is("revealed"));
    QCOMPARE(viewer->shown->property("openings").toInt(), 0);
    viewer->press("word-card-meaning");
    QCOMPARE(viewer->shown->property("openings").toInt(), 1);
    viewer->shown->setProperty("openable", false);
    viewer->press("word-card-term");
    QCOMPARE(viewer->shown->property("openings").toInt(), 1);
}

void TestWordCards::showsFocusRing() {
    viewer->show(
        "WordCard { width: 400; word: ({ term: '水', reading: 'みず', meaning: 'water', leech: "
        "false }) }");
    const auto besideTheCard = [&] { return viewer->window.grabWindow().copy(297, 110, 2, 20); };
    const QImage before = besideTheCard();
    viewer->find("word-card-term")->forceActiveFocus(Qt::TabFocusReason);
    QVERIFY(besideTheCard() != before);
}

void TestWordCards::hiddenAnswersAreNotReadAloud_data() {
    QTest::addColumn<QString>("card");
    const auto row = [](const char *type, const char *values) {
        QTest::newRow(type)
            << QString("%1 { width: 600; height: 400; revealed: false; %2 }").arg(type, values);
    };
    row("StudyCard", "term: '約束'; reading: 'やくそく'; meaning: 'promise'");
    row("WordDetailHero",
        "sibling: ({ id: 'e', term: '約束', reading: 'やくそく', meanings: ['promise', 'vow'] })");
    row("WordCard", "word: ({ term: '約束', reading: 'やくそく', meaning: 'promise' })");
    row("WordExampleCard", "text: '約束'; reading: 'やくそく'; meaning: 'promise'");
    row("ExampleRow",
        "index: 0; example: ({ sentence: '約束', reading: 'やくそく', meaning: 'promise' })");
    row("ExampleCardLayout",
        "masked: '____'; choices: [{ term: '約束', reading: 'やくそく', meaning: 'promise' }]");
}

void TestWordCards::hiddenAnswersAreNotReadAloud() {
    QFETCH(QString, card);
    viewer->show(card.toUtf8());
    const auto tells = [&](const char *answer) {
        return ScreenReader().read(viewer->window).contains(answer);
    };
    QVERIFY(tells("約束") && !tells("やくそく") && !tells("promise"));
    viewer->shown->setProperty("revealed", true);
    QTRY_VERIFY(tells("やくそく") && tells("promise"));
}

void TestWordCards::answersAreSaidOnceRevealed_data() {
    QTest::addColumn<QByteArray>("card");
    QTest::addColumn<QString>("key");
    QTest::addColumn<QString>("said");
    const auto row = [](const char *type, const char *values, const char *key, const char *said) {
        QTest::newRow(type) << QByteArray(type) + " { width: 600; " + values + " }" << key << said;
    };
    row("WordDetailHero",
        "revealed: false; onToggled: revealed = true; word: ({ term: 'やくそく', reading: "
        "'やくそく', meaning: 'promise' })",
        "word-detail-eye-toggle", "やくそく, promise");
    row("WordCard", "word: ({ term: '約束', reading: 'やくそく', meaning: 'promise' })",
        "word-card-reveal", "やくそく, promise");
    row("WordExampleCard",
        "objectName: 'card'; text: '約束'; reading: 'やくそく'; meaning: 'promise'; linked: "
        "['指切り']",
        "card", "やくそく, promise, Linked words: 指切り");
    row("ExampleRow",
        "index: 0; example: ({ sentence: '約束', reading: 'やくそく', meaning: 'promise' })",
        "quiz-example-row-0", "やくそく, promise");
}

void TestWordCards::answersAreSaidOnceRevealed() {
    QFETCH(QByteArray, card);
    QFETCH(QString, key);
    const ScreenReader reader;
    viewer->show(card);
    viewer->find(key)->forceActiveFocus(Qt::TabFocusReason);
    QTest::qWait(20);
    QVERIFY(!reader.announced.join("").contains("promise"));
    reader.announced.clear();
    viewer->pressKey(Qt::Key_Space);
    QFETCH(QString, said);
    QTRY_COMPARE(reader.announced, QStringList(said));
    const auto *control = QAccessible::queryAccessibleInterface(viewer->find(key));
    QVERIFY(control->state().checkable && control->state().checked);

    if (card.startsWith("WordDetailHero")) return;  // says which word its page is about
    viewer->find(key)->setFocus(false);             // another page is shown
    for (const bool visible : {false, true}) viewer->window.contentItem()->setVisible(visible);
    QTest::qWait(50);
    QCOMPARE(reader.announced, QStringList(said));
}

void TestWordCards::hiddenAnswersKeepTheirSpace() {
    viewer->show(
        "WordDetailHero { width: 300; revealed: false; word: ({ term: '約束', reading: 'やくそく', "
        "meaning: 'a promise that takes more than a single line' }) }");
    const auto places = [&] {
        viewer->window.grabWindow();
        return QPointF(
            viewer->find("word-detail-term")->mapToScene({}).y(), viewer->shown->implicitHeight());
    };
    const QPointF hidden = places();
    viewer->shown->setProperty("revealed", true);
    QVERIFY(viewer->sees("word-detail-meaning"));
    QCOMPARE(places(), hidden);
}

QTEST_MAIN(TestWordCards)
#include "test_word_cards.moc"
