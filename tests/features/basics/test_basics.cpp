#include "config/settings.h"
#include "domain/basics/kana_quiz.h"
#include "l10n/texts.h"
#include "learner.h"
#include "long_double_click.h"

/// The pages about kana and grammar.
class TestBasics : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void chartsShowReadingsAndStrokes();
    void drillReportsMistakes();
    void secondEnterAnswersNothing();
    void typingQuizWorksByKeyboard();
    void browsesAndSearchesGrammar();
    void homeClosesGrammar();

private:
    void go(const QString &page) { learner_->app->router.go("/settings/basics" + page); }
    void speak(AppLocale language) {
        learner_->app->settings->language.set(language).detach();
        QTRY_COMPARE(learner_->app->texts.currentLocale(), language);
    }
    /// Enter once more, out of habit.
    void pressAgain() {
        const LongDoubleClick soon;
        QTest::keyClick(&learner_->window, Qt::Key_Return);
    }
    /// Clicks the right or the first wrong choice. Returns the kana in question.
    QString choose(bool right);

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestBasics::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestBasics::init() {
    speak(AppLocale::ko);
    learner_->app->router.go("/settings");
}

void TestBasics::chartsShowReadingsAndStrokes() {
    learner_->press("settings-basics");
    learner_->press("basics-katakana");
    QCOMPARE(learner_->textOf("kana-cell-ソ"), "ソ 소");
    speak(AppLocale::en);
    QCOMPARE(learner_->textOf("kana-cell-ソ"), "ソ so");

    learner_->press("kana-cell-ソ");
    QVERIFY(learner_->sees("stroke-svg-ソ"));
    QTRY_COMPARE(learner_->find("stroke-svg-ソ")->property("progress").toDouble(), 1.0);
    learner_->app->router.back();
    learner_->app->router.back();
    QCOMPARE(learner_->location(), "/settings/basics");

    learner_->press("basics-hiragana");
    QVERIFY(learner_->sees("kana-cell-ん"));
    QVERIFY(!learner_->find("kana-cell-ン"));
    for (const char *nowhere : {"/kana/Hiragana", "/quiz/other"}) {
        go(nowhere);
        QCOMPARE(learner_->location(), "/settings/basics");
    }
}

QString TestBasics::choose(bool right) {
    const QString prompt = learner_->textOf("quiz-prompt");
    for (const Kana &kana : KanaTable::of(KanaScript::hiragana).all())
        for (int i = 0; i < 4; ++i) {
            const QString key = "quiz-choice-" + QString::number(i), choice = learner_->textOf(key);
            const bool fits = (kana.text == prompt && kana.hangul == choice) ||
                (kana.hangul == prompt && kana.text == choice);
            if (!fits) continue;
            if (right) learner_->pressKey(Qt::Key(Qt::Key_1 + i));
            else learner_->press("quiz-choice-" + QString::number((i + 1) % 4));
            return kana.text;
        }
    return {};
}

void TestBasics::drillReportsMistakes() {
    go("/quiz/hiragana");
    QVERIFY(learner_->sees("quiz-prompt"));
    QVERIFY(!learner_->find("quiz-next")->isEnabled());
    const QString missed = choose(false);
    choose(true);  // already answered
    QVERIFY(learner_->sees("quiz-choice-read-aloud-0"));
    for (int i = 1; i < 20; ++i) {
        learner_->press("quiz-next");
        QVERIFY(!choose(true).isEmpty());
    }
    learner_->press("quiz-prev");
    QVERIFY(!learner_->find("quiz-choice-0")->isEnabled());
    learner_->press("quiz-next");
    learner_->pressTwice("quiz-prev");  // each quick click counts
    learner_->press("quiz-next");
    learner_->press("quiz-prev");
    learner_->pressTwice("quiz-next");
    learner_->press("quiz-next");
    QCOMPARE(learner_->textOf("quiz-score"), "19 / 20");
    QVERIFY(learner_->find("quiz-missed-" + missed));
    learner_->press("quiz-retry");
    QVERIFY(learner_->sees("quiz-prompt"));
    QVERIFY(!learner_->find("quiz-next")->isEnabled());
}

void TestBasics::secondEnterAnswersNothing() {
    go("/quiz/katakana");
    QVERIFY(learner_->sees("quiz-prompt"));
    while (!learner_->find("quiz-choice-0")->hasActiveFocus()) learner_->pressKey(Qt::Key_Tab);
    for (int i = 0; i < 2; ++i) learner_->pressKey(Qt::Key_Return);  // the answer and "Next"
    QVERIFY(learner_->find("quiz-choice-0")->hasActiveFocus());
    pressAgain();
    QVERIFY(!learner_->find("quiz-next")->isEnabled());
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->find("quiz-next")->isEnabled());
}

static QString fullWidth(QString letters) {
    for (QChar &letter : letters) letter = QChar(letter.unicode() + 0xFEE0);
    return letters;
}

void TestBasics::typingQuizWorksByKeyboard() {
    go("/romaji-quiz");
    QVERIFY(learner_->sees("romaji-quiz-prompt"));
    QRandomGenerator random;
    QHash<QString, QString> keys;
    while (keys.size() < 104)
        for (const auto &question : buildRomajiInputQuiz(random))
            keys[question.kana.text] = question.keys;

    const QString first = learner_->textOf("romaji-quiz-prompt");
    learner_->type("QQ");
    learner_->pressKey(Qt::Key_Return);
    pressAgain();
    QVERIFY(learner_->reads("romaji-quiz-wrong", keys[first]));
    for (int i = 1; i < 20; ++i) {
        learner_->pressKey(Qt::Key_Return);
        QCOMPARE(learner_->textOf("romaji-quiz-field"), "");
        const QString typed = keys[learner_->textOf("romaji-quiz-prompt")];
        learner_->type(i % 2 ? ' ' + typed : fullWidth(typed));
        QTRY_VERIFY(learner_->find("romaji-quiz-read-aloud"));
    }
    learner_->pressKey(Qt::Key_Return);
    QCOMPARE(learner_->textOf("romaji-quiz-score"), "19 / 20");
    QVERIFY(learner_->find("romaji-quiz-missed-" + first));
    learner_->pressKey(Qt::Key_Return);  // once more than necessary
    QVERIFY(learner_->sees("romaji-quiz-retry"));
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->sees("romaji-quiz-prompt"));

    learner_->type(keys[learner_->textOf("romaji-quiz-prompt")]);
    learner_->pressKey(Qt::Key_Return);
    for (const auto key : {Qt::Key_Tab, Qt::Key_Return}) learner_->pressKey(key);
    // at the first question, the back button is disabled
    QVERIFY(learner_->find("romaji-quiz-next")->hasActiveFocus());
}

void TestBasics::browsesAndSearchesGrammar() {
    const auto rows = [&] { return learner_->find("grammar-list")->property("count").toInt(); };
    const auto asked = [&] { return server_.requests("GET", "/v1/grammar").size(); };
    go("/grammar");
    QVERIFY(learner_->sees("basics-grammar-n5"));
    learner_->press("basics-grammar-n5");
    QTRY_VERIFY(learner_->find("grammar-list") && rows() == 50);
    QQuickItem &list = *learner_->find("grammar-list");
    list.setProperty("contentY", list.property("contentHeight").toDouble() - list.height());
    QTRY_COMPARE(rows(), 52);

    learner_->type("grammar-level-search", " 하고 나서 ");
    learner_->pressKey(Qt::Key_Return);
    QTRY_COMPARE(rows(), 1);
    const auto before = asked();
    learner_->pressKey(Qt::Key_Return);
    QTest::qWait(50);
    QCOMPARE(asked(), before);

    const QString id = server_.rows("select id from grammar where slug = 'te-kara'")[0]["id"]
                           .get<std::string>()
                           .c_str();
    QCOMPARE(learner_->textOf("grammar-item-" + id), "〜てから · 〜하고 나서");
    speak(AppLocale::en);
    QCOMPARE(learner_->textOf("grammar-item-" + id), "〜てから");
    learner_->press("grammar-item-" + id);
    QVERIFY(learner_->sees("grammar-source"));

    learner_->app->router.back();
    learner_->type("grammar-level-search", "zzz");
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->sees("grammar-level-empty"));
}

void TestBasics::homeClosesGrammar() {
    go("/grammar/foundation");
    QVERIFY(learner_->sees("grammar-godan-table"));
    learner_->press("basics-home-action");
    QCOMPARE(learner_->location(), "/settings/basics");
    learner_->app->router.back();
    QCOMPARE(learner_->location(), "/settings");
}

QTEST_MAIN(TestBasics)
#include "test_basics.moc"
