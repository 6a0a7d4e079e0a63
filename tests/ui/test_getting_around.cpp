#include "assistive_technology.h"
#include "common_texts.h"
#include "data/repositories/wordbook_repository.h"
#include "dialogs.h"
#include "features/settings/profile/profile_form.h"
#include "features/wordbooks/wordbook_import_args.h"
#include "learner.h"
#include "long_double_click.h"
#include "quiz_due_count.h"
#include "routing/locations.h"
#include "session.h"
#include "session_end.h"
#include "settings_texts.h"
#include "ui/assistant/assistant_tab_entry.h"
#include <QStyleHints>

using namespace std::chrono_literals;

class TestGettingAround : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init() {
        learner_->app->router.go("/wordbooks");
        learner_->app->router.go("/words");
    }
    void tabsKeepTheirPages();
    void aPageLiesAboveThoseThatLeadToIt_data();
    void aPageLiesAboveThoseThatLeadToIt();
    void whoOpensAPageHearsWhatItClosedWith();
    void workThatEndsLaterClosesItsOwnPage();
    void newsOfTheLearnerLeavesThePageOpen();
    void aPageMayObjectToBeingLeft_data();
    void aPageMayObjectToBeingLeft();
    void whatWasWrittenIsNotLostWithoutAQuestion_data();
    void whatWasWrittenIsNotLostWithoutAQuestion();
    void aQuestionEndsWithItsPage();
    void onePageSpeaksForAllOfItsTab();
    void leavingWaitsForWhatIsBeingSaved_data();
    void leavingWaitsForWhatIsBeingSaved();
    void leavingAsksWhenSavingTakesLong();
    void theWindowStaysUntilAllAgree();
    void loggingOutOfTheDesktopAsksFirst();
    void theProgramCompletesChanges();
    void anAddressFromOutsideAsksWhoWouldClose();
    void signingOutAsksAllPages();
    void theWayBackLeadsOutOfWhatIsOnTop();
    void nothingIsForward();
    void backspaceErasesAndLeavesNoPage();
    void identifiersStayOnePart();
    void theAssistantHearsWhoComesIn();
    void aPressBesideTheControlsEndsTheTyping();
    void impatientPressesDoNotReachWhatTheyDoNotMean_data();
    void impatientPressesDoNotReachWhatTheyDoNotMean();
    void tabbingOnAfterADialogPressesAtOnce();
    void keysPressOnceForAScreenReaderBesideAnOverlay();
    void tabStaysOnThePageThatHasTheKeys();
    void comingBackCountsTheDueCardsAgain();
    void aPressBesideTheControlsOfADialogEndsTheTyping();
    void onlyTheGameTabForgetsWhereItWasTyped_data();
    void onlyTheGameTabForgetsWhereItWasTyped();
    void largeLettersCutOffNoTab();
    void narrowWindowsHaveABar();
    void pagesStayReadableOnWideScreens();
    void ourOwnFileWindowSpeaksTheLearnersLanguage();

private:
    Router &router() { return learner_->app->router; }
    QStringList stack(const PageStack &pages) const {
        QStringList paths;
        for (int i = 0; i < pages.depth(); ++i) paths += pages.at(i).at.path;
        return paths;
    }
    QObject *putIntoPage(const QByteArray &qml) {
        const PageStack &above = *router().root();
        QQuickItem *page =
            (above.depth() > 1 ? above : router().tabStack(router().tab())).top()->item();
        QQmlComponent component(qmlEngine(page));
        component.setData("import Quelta; import Quelta.Kit\n" + qml, {});
        QObject *made = component.create();
        if (!made) qFatal("%s", qPrintable(component.errorString()));
        made->setParent(page);
        return made;
    }
    DevServer server_;
    QString word_;  // the location of a word
    std::unique_ptr<Learner> learner_;
};

void TestGettingAround::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42");
    word_ = "/words/" +
        QString::fromStdString(
            server_.rows("select id from words order by rowid desc limit 1")[0]["id"]);
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestGettingAround::tabsKeepTheirPages() {
    router().push(word_);
    learner_->press("desktop-navigation-1");
    QCOMPARE(learner_->location(), "/wordbooks");
    learner_->press("desktop-navigation-0");
    QCOMPARE(learner_->location(), word_);
    router().push("/settings/about");  // covers the tabs
    QVERIFY(!learner_->find("desktop-navigation-0"));
    learner_->press("quelta-header-back");
    QCOMPARE(learner_->location(), word_);
    learner_->press("desktop-navigation-0");
    QCOMPARE(learner_->location(), "/words");
}

void TestGettingAround::aPageLiesAboveThoseThatLeadToIt_data() {
    QTest::addColumn<QString>("location");
    QTest::addColumn<int>("tab");
    QTest::addColumn<QStringList>("inTab");
    QTest::addColumn<QStringList>("above");
    QTest::newRow("a word") << word_ << 0 << QStringList{"/words", word_} << QStringList{"tabs"};
    QTest::newRow("told apart from a word")
        << "/words/scan-text" << 0 << QStringList{"/words", "/words/scan-text"}
        << QStringList{"tabs"};
    QTest::newRow("a deep setting")
        << "/settings/basics/grammar/n5" << 4 << QStringList{"/settings"}
        << QStringList{"tabs", "/settings/basics", "/settings/basics/grammar",
               "/settings/basics/grammar/n5"};
    QTest::newRow("listening in the quiz")
        << "/quiz/listen" << 3 << QStringList{"/quiz"} << QStringList{"tabs", "/quiz/listen"};
    QTest::newRow("an unknown level")
        << "/settings/basics/grammar/n9/to-omou" << 4 << QStringList{"/settings"}
        << QStringList{"tabs", "/settings/basics", "/settings/basics/grammar"};
    QTest::newRow("a place that moved")
        << "/settings/ai-recovery-key" << 4 << QStringList{"/settings"}
        << QStringList{"tabs", "/settings/ai-model"};
    QTest::newRow("a book without its data")
        << "/wordbooks/browse/7" << 1 << QStringList{"/wordbooks", "/wordbooks/browse"}
        << QStringList{"tabs"};
}

void TestGettingAround::aPageLiesAboveThoseThatLeadToIt() {
    QFETCH(QString, location);
    QFETCH(int, tab);
    router().go(location);
    QCOMPARE(router().tab(), tab);
    QTEST(stack(router().tabStack(tab)), "inTab");
    QTEST(stack(*router().root()), "above");
}

static Task<> remember(QObject &, Task<QVariant> closed, QVariantList &answers) {
    answers += co_await closed;
}

void TestGettingAround::whoOpensAPageHearsWhatItClosedWith() {
    QVariantList answers;
    remember(*this, router().open("/words/7"), answers).detach();
    router().pop("seen");
    QTRY_COMPARE(answers, QVariantList{"seen"});
    remember(*this, router().open("/words/7"), answers).detach();
    router().go("/quiz");
    router().go("/words");  // closed by navigating elsewhere
    QTRY_COMPARE(answers, (QVariantList{"seen", QVariant()}));
}

void TestGettingAround::workThatEndsLaterClosesItsOwnPage() {
    router().push("/words/7");
    const QVariant model = router().tabStack(0).top()->item()->property("model");
    router().go("/wordbooks/create");
    router().close(model.value<QObject *>());
    QCOMPARE(learner_->location(), "/wordbooks/create");
    learner_->press("desktop-navigation-0");
    QCOMPARE(learner_->location(), "/words");
}

void TestGettingAround::newsOfTheLearnerLeavesThePageOpen() {
    // redirects without its argument
    router().push("/wordbooks/browse/7", QVariant::fromValue(WordbookImportArgs()));
    QSignalSpy news(&learner_->app->auth, &AuthController::changed);
    learner_->app->auth.loadSession().detach();
    QVERIFY(news.wait());
    QTest::qWait(0);
    QCOMPARE(learner_->location(), "/wordbooks/browse/7");
}

void TestGettingAround::aPageMayObjectToBeingLeft_data() {
    QTest::addColumn<std::function<void()>>("leave");
    const auto way = [](const char *name, std::function<void()> leave) {
        QTest::newRow(name) << leave;
    };
    way("the arrow", [this] { learner_->press("quelta-header-back"); });
    way("the back key",
        [this] { QTest::keyClick(&learner_->window, Qt::Key_Left, Qt::AltModifier); });
    way("the mouse's back button",
        [this] { QTest::mouseClick(&learner_->window, Qt::BackButton, {}, {600, 400}); });
    way("its own tab", [this] { learner_->press("desktop-navigation-0"); });
}

void TestGettingAround::aPageMayObjectToBeingLeft() {
    QFETCH(std::function<void()>, leave);
    router().push("/words/create");
    putIntoPage("LeaveConfirmation { }");
    leave();
    QCOMPARE(learner_->location(), "/words");  // no unsaved changes

    router().push("/words/create");
    putIntoPage("LeaveConfirmation { when: true }");
    learner_->press("desktop-navigation-1");  // switching tabs closes nothing
    QCOMPARE(learner_->location(), "/wordbooks");
    learner_->press("desktop-navigation-0");
    leave();
    QVERIFY(learner_->sees("quelta-confirm-cancel"));
    learner_->pressKey(Qt::Key_Return);  // ignored, since the dialog has just appeared
    QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
    QCOMPARE(learner_->location(), "/words/create");
    leave();
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->comesTo("/words"));
}

void TestGettingAround::whatWasWrittenIsNotLostWithoutAQuestion_data() {
    QTest::addColumn<QString>("page");
    QTest::addColumn<QString>("field");
    QTest::newRow("a text with new words") << "/words/scan-text" << "scan-text-input";
    QTest::newRow("a wordbook") << "/wordbooks/create" << "wordbook-form-name-input";
    QTest::newRow("a survey") << "/settings/survey/3" << "survey-pain-input";
    QTest::newRow("a name") << "/settings/profile" << "profile-nickname-input";
}

void TestGettingAround::whatWasWrittenIsNotLostWithoutAQuestion() {
    QFETCH(QString, page);
    QFETCH(QString, field);
    router().go(page);
    QVERIFY(learner_->sees(field));
    router().back();
    QVERIFY(learner_->location() != page);

    router().go(page);
    learner_->type(field, "本");
    router().back();
    QVERIFY(learner_->sees("quelta-confirm-accept"));
    learner_->press("quelta-confirm-accept");
    QTRY_VERIFY(learner_->location() != page);
}

void TestGettingAround::aQuestionEndsWithItsPage() {
    router().push("/words/create");
    putIntoPage("LeaveConfirmation { when: true }");
    const auto model = router().tabStack(0).top()->item()->property("model");
    learner_->press("quelta-header-back");
    QVERIFY(learner_->sees("quelta-confirm-accept"));
    router().close(model.value<QObject *>());  // saved meanwhile
    QTRY_VERIFY(!learner_->find("quelta-confirm-accept"));
    QCOMPARE(learner_->location(), "/words");

    router().push("/words/create");
    putIntoPage("LeaveConfirmation { when: true }");
    QVERIFY(!learner_->window.close());
    router().close(router().tabStack(0).top()->item()->property("model").value<QObject *>());
    QTRY_VERIFY(!learner_->window.isVisible());  // nothing blocks closing the window
    learner_->window.show();
}

void TestGettingAround::onePageSpeaksForAllOfItsTab() {
    router().push("/words/create");
    putIntoPage("LeaveConfirmation { when: true; title: 'Discard word?' }");
    const QQuickItem *unsaved = router().tabStack(0).top()->item();
    router().push("/words/scan-text");
    putIntoPage("LeaveConfirmation { when: true }");
    learner_->press("desktop-navigation-0");
    QVERIFY(learner_->sees("quelta-confirm-accept"));
    QCOMPARE(router().root()->top()->item()->property("title"), "Discard word?");
    QVERIFY(unsaved->isVisible());  // the page is visible behind its question
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->comesTo("/words"));
}

void TestGettingAround::leavingWaitsForWhatIsBeingSaved_data() {
    QTest::addColumn<QString>("page");
    QTest::addColumn<QString>("field");
    QTest::addColumn<QString>("save");
    QTest::addColumn<std::string>("request");
    QTest::newRow("a wordbook") << "/wordbooks/create" << "wordbook-form-name-input"
                                << "wordbook-form-submit" << std::string("/v1/wordbooks");
    QTest::newRow("a name") << "/settings/profile" << "profile-nickname-input"
                            << "profile-save-button" << std::string("/v1/profile");
}

void TestGettingAround::leavingWaitsForWhatIsBeingSaved() {
    QFETCH(QString, page);
    QFETCH(QString, field);
    QFETCH(QString, save);
    QFETCH(std::string, request);
    router().go(page);
    learner_->type(field, "本");
    server_.injectFault({.path = request, .delay = 300ms, .status = 500});
    learner_->press(save);
    router().back();
    QVERIFY(!learner_->find("quelta-confirm-accept"));
    QVERIFY(learner_->sees("quelta-confirm-accept"));  // it failed
    learner_->press("quelta-confirm-cancel");
    QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
    QCOMPARE(learner_->location(), page);
    server_.clearFaults();

    server_.injectFault({.path = request, .delay = 300ms, .times = 1});
    learner_->press(save);
    QVERIFY(!learner_->window.close());
    QTRY_VERIFY(!learner_->window.isVisible());  // without a question
    learner_->window.show();
    router().go("/words");
    QVERIFY(!learner_->find("quelta-confirm-accept"));
}

/// The question says so, and ends with the result.
void TestGettingAround::leavingAsksWhenSavingTakesLong() {
    router().go("/wordbooks/create");
    learner_->type("wordbook-form-name-input", "Slow");
    server_.injectFault({.method = "POST", .path = "/v1/wordbooks", .delay = 3s, .times = 1});
    router().longestSaving = 200ms;
    learner_->press("wordbook-form-submit");
    router().back();
    QVERIFY(learner_->sees("quelta-confirm-accept"));
    QCOMPARE(router().root()->top()->item()->property("title"),
        CommonTexts(learner_->app->texts).stillSavingTitle());
    QTRY_VERIFY(!learner_->find("quelta-confirm-accept"));
    QVERIFY(learner_->comesTo("/wordbooks"));

    router().go("/wordbooks/create");
    learner_->type("wordbook-form-name-input", "Slower");
    server_.injectFault({.method = "POST", .path = "/v1/wordbooks", .delay = 1s, .times = 1});
    learner_->press("wordbook-form-submit");
    router().back();
    learner_->press("desktop-navigation-0");
    QTest::qWait(500);
    QVERIFY(!learner_->find("quelta-confirm-accept"));  // it belongs to the other page
    router().longestSaving = 5s;
}

void TestGettingAround::theWindowStaysUntilAllAgree() {
    QWindow &window = learner_->window;
    router().push("/words/create");
    putIntoPage("LeaveConfirmation { when: true }");
    learner_->press("desktop-navigation-4");
    router().push("/settings/about");
    const int pages = router().root()->depth();
    const auto asked = [&] { return router().root()->depth() - pages; };

    QVERIFY(!window.close());
    QVERIFY(!window.close());
    QCOMPARE(asked(), 1);
    learner_->press("quelta-confirm-cancel");
    QTRY_COMPARE(asked(), 0);
    QVERIFY(window.isVisible());
    router().pop();
    // brought to the front with its question
    QCOMPARE(learner_->location(), "/words/create");

    router().back();
    QVERIFY(!window.close());  // while the question of the back button is open
    QCOMPARE(router().root()->depth(), pages);
    learner_->press("quelta-confirm-accept");
    QTRY_VERIFY(!window.isVisible());
    QCOMPARE(learner_->location(), "/words");

    window.show();
    router().push("/words/create");
    QObject *question = putIntoPage("LeaveConfirmation { when: true }");
    QVERIFY(!window.close());  // asks again
    learner_->press("quelta-confirm-cancel");
    question->setProperty("when", false);
    QVERIFY(window.close());
    window.show();
}

void TestGettingAround::loggingOutOfTheDesktopAsksFirst() {
    SessionEnd desktop;
    QVERIFY(desktop.logOut());  // there is nothing to ask
    QCOMPARE(desktop.questions, 0);

    router().push("/words/create");
    QObject *unsaved = putIntoPage("LeaveConfirmation { when: true }");
    const auto answer = [&](const char *button) {
        QTimer::singleShot(0, learner_->app.get(), [=, this] { learner_->press(button); });
    };
    answer("quelta-confirm-cancel");
    QVERIFY(!desktop.logOut());
    answer("quelta-confirm-accept");
    QVERIFY(desktop.logOut());
    QCOMPARE(desktop.questions, 2);
    QVERIFY(desktop.logOut());  // some desktops ask again before they end the programs
    QCOMPARE(desktop.questions, 2);
    QVERIFY(learner_->window.close());

    learner_->window.show();
    answer("quelta-confirm-accept");
    QVERIFY(desktop.logOut());
    learner_->pressKey(Qt::Key_Shift);  // another program has kept the desktop from ending
    QVERIFY(!learner_->window.close());
    learner_->press("quelta-confirm-cancel");
    unsaved->setProperty("when", false);
}

/// Closing the window cancels no change, however slow the server is.
void TestGettingAround::theProgramCompletesChanges() {
    server_.injectFault({.method = "POST", .path = "/v1/wordbooks", .delay = 500ms, .times = 1});
    QTimer::singleShot(0, [&] {
        learner_->app->session->service<WordbookRepository>().create({.name = "Verbs"}).detach();
        QVERIFY(learner_->window.close());
    });
    const QObject limit;
    QTimer::singleShot(20s, &limit, [] { QCoreApplication::exit(1); });
    QCOMPARE(QGuiApplication::exec(), 0);
    QCOMPARE(server_.rows("select 1 from wordbooks where name = 'Verbs'").size(), 1u);
    learner_->window.show();
}

void TestGettingAround::anAddressFromOutsideAsksWhoWouldClose() {
    const auto visit = [&](const QString &location) { router().openExternal(location).detach(); };
    router().push("/words/create");
    putIntoPage("LeaveConfirmation { when: true }");
    visit("/settings/about");  // closes nothing
    QCOMPARE(learner_->location(), "/settings/about");

    putIntoPage("LeaveConfirmation { when: true }");
    visit("/words/create");
    learner_->press("quelta-confirm-cancel");
    QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
    QCOMPARE(learner_->location(), "/settings/about");
    visit("/words/create");
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->comesTo("/words/create"));

    visit("/no/such/page");  // redirects to the words
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->comesTo("/words"));
}

void TestGettingAround::signingOutAsksAllPages() {
    router().push("/words/create");
    putIntoPage("LeaveConfirmation { when: true }");
    learner_->press("desktop-navigation-4");
    learner_->press("settings-account-card");
    const QQuickItem *unsaved = router().tabStack(0).top()->item(),
                     *profile = router().root()->top()->item();
    learner_->press("settings-logout-button");
    QVERIFY(learner_->sees("quelta-confirm-cancel"));
    QVERIFY(unsaved->isVisible() && !profile->isVisible());
    QCOMPARE(
        learner_->textOf("quelta-confirm-accept"), SettingsTexts(learner_->app->texts).signOut());
    learner_->press("quelta-confirm-cancel");
    QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
    QVERIFY(profile->isVisible());
    QCOMPARE(learner_->location(), "/settings/profile");

    // closing the window meanwhile has a question of its own
    learner_->press("settings-logout-button");
    QVERIFY(learner_->sees("quelta-confirm-cancel"));
    QVERIFY(!learner_->window.close());
    learner_->press("quelta-confirm-cancel");
    QTRY_COMPARE(
        learner_->textOf("quelta-confirm-accept"), CommonTexts(learner_->app->texts).leave());
    learner_->press("quelta-confirm-cancel");
    QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
    QVERIFY(learner_->window.isVisible());

    learner_->press("settings-logout-button");
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));

    // somebody leaves without an answer
    router().push("/words/create");
    putIntoPage("LeaveConfirmation { when: true }");
    learner_->press("desktop-navigation-4");
    learner_->press("settings-account-card");
    router().root()->top()->item()->property("model").value<ProfileForm *>()->timeToAnswer = 1s;
    learner_->press("settings-logout-button");
    QVERIFY(learner_->sees("quelta-confirm-cancel"));
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

/// A row of a list would take Alt+Right for an arrow, which offers to change its word.
void TestGettingAround::nothingIsForward() {
    router().push(word_);
    auto *row = qobject_cast<QQuickItem *>(putIntoPage(
        "import QtQuick\nItem { property int presses; Keys.onRightPressed: ++presses }"));
    row->setParentItem(learner_->find("quelta-header-back")->parentItem());
    row->forceActiveFocus();
    QTest::keyClick(&learner_->window, Qt::Key_Right, Qt::AltModifier);
    QCOMPARE(row->property("presses"), 0);
    QTest::keyClick(&learner_->window, Qt::Key_Right);
    QCOMPARE(row->property("presses"), 1);
}

void TestGettingAround::theWayBackLeadsOutOfWhatIsOnTop() {
    const auto goBack = [&] { QTest::keyClick(&learner_->window, Qt::Key_Left, Qt::AltModifier); };
    router().push(word_);
    QObject *editing = putIntoPage("BackHandler { when: true; onTaken: when = false }");
    prompt(router(), {.title = "Name", .confirmLabel = "Save", .fieldKey = "name"}).detach();
    QVERIFY(learner_->find("name")->hasActiveFocus());
    goBack();
    QTRY_VERIFY(!learner_->find("name"));
    QVERIFY(editing->property("when").toBool());
    goBack();
    QVERIFY(!editing->property("when").toBool());
    QCOMPARE(learner_->location(), word_);
    goBack();
    QCOMPARE(learner_->location(), "/words");
    goBack();  // already at the root
    QCOMPARE(learner_->location(), "/words");
}

void TestGettingAround::backspaceErasesAndLeavesNoPage() {
    QVERIFY(QKeySequence::keyBindings(QKeySequence::Back).contains(QKeySequence("Backspace")));
    router().push("/words/create");
    learner_->type("word-search-input", "猫犬");
    for (const char *left : {"猫", "", ""}) {
        learner_->pressKey(Qt::Key_Backspace);
        QCOMPARE(learner_->location(), "/words/create");
        QCOMPARE(learner_->textOf("word-search-input"), left);
    }
}

void TestGettingAround::identifiersStayOnePart() {
    router().go(Routes::wordDetail("a/b?c=1 語"));
    QCOMPARE(router().tabStack(0).top()->at["id"], "a/b?c=1 語");
    router().go(Routes::wordsListenFor("x&y=z"));
    QCOMPARE(router().tabStack(0).top()->at.query.queryItemValue("wordbookId", QUrl::FullyDecoded),
        "x&y=z");
}

void TestGettingAround::theAssistantHearsWhoComesIn() {
    QSignalSpy entries(
        &learner_->app->session->service<AssistantTabEntry>(), &AssistantTabEntry::entered);
    learner_->press("desktop-navigation-2");
    learner_->press("desktop-navigation-2");  // already selected
    learner_->press("desktop-navigation-1");
    QCOMPARE(entries.size(), 1);
    learner_->press("desktop-navigation-2");
    QCOMPARE(entries, (QList<QVariantList>{{1}, {2}}));
}

void TestGettingAround::aPressBesideTheControlsEndsTheTyping() {
    router().go("/settings");
    for (const int height : {820, 300}) {  // the lower window scrolls
        learner_->resize({1120, height});
        QQuickItem *holder = learner_->find("settings-language-row");
        holder->forceActiveFocus();
        learner_->window.grabWindow();
        QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, {240, height - 20});
        QVERIFY(!holder->hasActiveFocus());
        // shortcuts of the page still work
        QVERIFY(learner_->window.activeFocusItem()->isFocusScope());
    }
    learner_->resize({1120, 820});
}

void TestGettingAround::impatientPressesDoNotReachWhatTheyDoNotMean_data() {
    QTest::addColumn<bool>("sheet");
    QTest::addColumn<bool>("byKey");
    QTest::newRow("a page, by pointer") << false << false;
    QTest::newRow("a page, by key") << false << true;
    QTest::newRow("a sheet, by pointer") << true << false;
    QTest::newRow("a sheet, by key") << true << true;
}

/// Whoever presses quickly, or again since the server takes its time, means neither what has just
/// opened nor what lies below a page that has just closed.
void TestGettingAround::impatientPressesDoNotReachWhatTheyDoNotMean() {
    QFETCH(bool, sheet);
    QFETCH(bool, byKey);
    const auto showButton = [this] {
        auto *button =
            static_cast<QQuickItem *>(putIntoPage("QueltaButton { property int presses; onClicked: "
                                                  "++presses; width: 200; height: 100; z: 9 }"));
        button->setParentItem(static_cast<QQuickItem *>(button->parent()));
        button->forceActiveFocus();
        return button;
    };
    const auto press = [&](QPoint place) {
        if (byKey) QTest::keyClick(&learner_->window, Qt::Key_Return);
        else QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, place);
    };
    const auto pressQuickly = [&](QPoint place) {
        for (int i = 0; i < 6; ++i) {
            press(place);
            QTest::qWait(QGuiApplication::styleHints()->mouseDoubleClickInterval() / 4);
        }
    };
    const auto pause = [] {
        QTest::qWait(QGuiApplication::styleHints()->mouseDoubleClickInterval() + 10);
    };
    const QQuickItem *below = showButton();
    const QPoint place = below->mapToScene({150, 50}).toPoint();
    press(place);
    QCOMPARE(below->property("presses"), 1);
    if (sheet) router().ask("Kit/InfoPopover", {{"text", "Why"}}).detach();
    else router().push("/words/create");
    QQuickItem *save = showButton();
    save->setPosition(save->parentItem()->mapFromScene(below->mapToScene({0, 0})));
    pressQuickly(place);
    QCOMPARE(save->property("presses"), 0);
    pause();
    press(place);
    QCOMPARE(save->property("presses"), 1);
    pause();  // for the server
    router().pop();
    QTRY_VERIFY(
        below->isVisible() && !router().root()->top()->item()->property("leaving").toBool());
    pressQuickly(place);
    pause();
    press(place);
    QCOMPARE(below->property("presses"), 1);
    pause();
    pause();
    press(place);
    QCOMPARE(below->property("presses"), 2);
}

/// As from "Confirm" to "Save". The first Enter alone would still be for the dialog.
void TestGettingAround::tabbingOnAfterADialogPressesAtOnce() {
    auto *buttons = static_cast<QQuickItem *>(
        putIntoPage("import QtQuick\nRow { property int presses; QueltaButton { focus: true; "
                    "onClicked: parent.presses = -9 } "
                    "QueltaButton { onClicked: ++parent.presses } }"));
    buttons->setParentItem(static_cast<QQuickItem *>(buttons->parent()));
    buttons->childItems().first()->forceActiveFocus();
    prompt(router(), {.title = "Name", .confirmLabel = "Confirm", .fieldKey = "name"}).detach();
    learner_->type("name");
    learner_->pressKey(Qt::Key_Return);
    const LongDoubleClick slow;
    QTRY_VERIFY(!learner_->find("name"));
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Tab, Qt::Key_Return})
        QTest::keyClick(&learner_->window, key);
    QCOMPARE(buttons->property("presses"), 1);
}

void TestGettingAround::keysPressOnceForAScreenReaderBesideAnOverlay() {
    auto *button = static_cast<QQuickItem *>(
        putIntoPage("QueltaButton { property int presses; onClicked: ++presses }"));
    button->setParentItem(static_cast<QQuickItem *>(button->parent()));
    button->forceActiveFocus();
    ScreenReaderFilter reader;
    qApp->installEventFilter(&reader);
    const StalePressFilter ofOverlay;
    for (const int presses : {1, 2}) {
        learner_->pressKey(Qt::Key_Return);
        QTRY_COMPARE(button->property("presses"), presses);
        QTest::qWait(QGuiApplication::styleHints()->mouseDoubleClickInterval() + 10);
    }
}

void TestGettingAround::tabStaysOnThePageThatHasTheKeys() {
    const auto press = [&](Qt::Key key) {
        // on the background
        QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, {240, 800});
        learner_->pressKey(key);
        return learner_->window.activeFocusItem();
    };
    for (const QString &location : {"/words", "/settings", "/words/scan-text"}) {
        router().go(location);
        const QQuickItem *reached = press(Qt::Key_Tab);
        QVERIFY2(reached->activeFocusOnTab() &&
                router().tabStack(router().tab()).top()->item()->isAncestorOf(reached),
            qPrintable(location));
    }
    QCOMPARE(press(Qt::Key_Backtab), learner_->find("quelta-header-back"));
}

void TestGettingAround::comingBackCountsTheDueCardsAgain() {
    QuizDueCount &due = learner_->app->session->service<QuizDueCount>();
    QTRY_VERIFY(due.state().count > 0);
    const int known = due.state().count;
    due.countLocally(0);
    QCOMPARE(due.state().count, 0);
    emit qGuiApp->applicationStateChanged(Qt::ApplicationActive);
    QTRY_COMPARE(due.state().count, known);
}

void TestGettingAround::aPressBesideTheControlsOfADialogEndsTheTyping() {
    prompt(router(), {.title = "Name", .confirmLabel = "Save", .fieldKey = "name"}).detach();
    QQuickItem *field = learner_->find("name");
    QVERIFY(field->hasActiveFocus());
    QTest::mouseClick(
        &learner_->window, Qt::LeftButton, {}, field->mapToScene({20, -10}).toPoint());
    QVERIFY(!field->hasActiveFocus());
    learner_->pressKey(Qt::Key_Escape);
    QTRY_VERIFY(!learner_->find("name"));
}

void TestGettingAround::onlyTheGameTabForgetsWhereItWasTyped_data() {
    QTest::addColumn<QString>("tab");
    QTest::addColumn<bool>("remembered");
    QTest::newRow("game") << "desktop-game-open" << false;
    QTest::newRow("another") << "desktop-navigation-1" << true;
}

void TestGettingAround::onlyTheGameTabForgetsWhereItWasTyped() {
    QFETCH(QString, tab);
    learner_->press(tab);
    QQuickItem field(router().tabStack(router().tab()).top()->item());
    field.forceActiveFocus();
    learner_->press("desktop-navigation-0");
    QVERIFY(!field.hasActiveFocus());
    learner_->press(tab);
    QTEST(field.hasActiveFocus(), "remembered");
}

void TestGettingAround::largeLettersCutOffNoTab() {
    learner_->app->texts.setLocale(AppLocale::en);
    learner_->app->kit.appearance.setSystem({.reducedMotion = true, .textScale = 2});
    learner_->window.grabWindow();
    const auto *tab = learner_->find("desktop-game-open");
    const auto parts = tab->property("contentItem").value<QQuickItem *>()->childItems();
    QCOMPARE(parts.last()->property("text"), "Read Japanese on screen");
    QVERIFY(!parts.last()->property("truncated").toBool());
    QVERIFY(parts.last()->height() < tab->height());
    learner_->resize({960, 680});
    learner_->press("desktop-game-open");
    const auto labels =
        router().tabStack(router().tab()).top()->item()->findChildren<QQuickItem *>();
    const auto title = std::ranges::find_if(labels, [](const QQuickItem *label) {
        return label->property("text") == "Read Japanese on screen";
    });
    QVERIFY(title != labels.end() && !(*title)->property("truncated").toBool());
    learner_->resize({1120, 820});
    learner_->app->kit.appearance.setSystem({.reducedMotion = true});
    learner_->app->texts.setLocale(AppLocale::ko);
}

void TestGettingAround::narrowWindowsHaveABar() {
    QTRY_VERIFY(learner_->app->session->service<QuizDueCount>().state().count > 0);
    const TourAnchors &anchors = learner_->app->kit.tourAnchors;
    const auto widen = [&](int width) { learner_->app->view()->setWidth(width); };
    widen(899);
    QVERIFY(!learner_->find("desktop-navigation-0"));
    const auto tab = anchors.rectOf("nav.settings");
    QVERIFY(tab && anchors.rectOf("nav.words"));
    const QQuickItem *page = router().tabStack(0).top()->item();
    // its lowest buttons aren't covered
    QVERIFY(page->mapRectToScene(page->boundingRect()).bottom() <= tab->top());
    QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, tab->center().toPoint());
    QCOMPARE(learner_->location(), "/settings");
    widen(900);
    QVERIFY(learner_->find("desktop-navigation-0"));
    QVERIFY(anchors.rectOf("nav.settings")->right() < 224);
    widen(1120);
}

void TestGettingAround::pagesStayReadableOnWideScreens() {
    const auto place = [&](const QQuickItem *item) {
        return item->mapRectToScene(item->boundingRect());
    };
    const auto page = [](const PageStack &pages) { return pages.top()->item(); };
    learner_->resize({2000, 820});
    // lines and scroll bar extend to the edge
    QCOMPARE(place(page(router().tabStack(0))), QRectF(224, 0, 1776, 820));
    router().push("/settings/about");
    QCOMPARE(place(page(*router().root())), QRectF(0, 0, 2000, 820));
    const QRectF row = place(learner_->find("settings-developer"));
    // the content has a limited width
    QCOMPARE(std::pair(row.left(), row.right()), std::pair(640., 1360.));
    learner_->resize({1120, 820});
    QCOMPARE(place(page(*router().root())), QRectF(0, 0, 1120, 820));
}

/// Used if the desktop has no portal.
void TestGettingAround::ourOwnFileWindowSpeaksTheLearnersLanguage() {
    const Task<QVariant> file = router().ask("Kit/FileChooser", {});
    QVERIFY(learner_->sees("fileDialogListView"));
    QStringList said;
    QList<QQuickItem *> items{learner_->window.contentItem()};
    for (qsizetype i = 0; i < items.size(); ++i) {
        said += items[i]->property("text").toString();
        items += items[i]->childItems();
    }
    for (const char *text : {"파일 이름", "파일 형식", "열기", "취소"})
        QVERIFY2(said.contains(text), text);
    learner_->pressKey(Qt::Key_Escape);
    QTRY_VERIFY(file.settled());
}

QTEST_MAIN(TestGettingAround)
#include "test_getting_around.moc"
