#include "assistive_technology.h"
#include "config/settings.h"
#include "data/repositories/wordbook_repository.h"
#include "features/quiz/quiz_session.h"
#include "features/settings/quiz/quiz_settings.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"

using namespace std::chrono_literals;
using Change = std::function<void(QuizSettingsResponse &)>;

/// Settings of the daily quiz.
class TestQuizSettings : public QObject {
    Q_OBJECT
private slots:
    void init();
    void savedSettingsApplyToNextQuiz();
    void promisesNoWritingToScreenReaders();
    void saysWhatHoldsFromTomorrow();
    void saysWhichDayItIsNow();
    void removesUnavailableWordbooks();
    void offersOtherScopeWhenNothingIsDue_data();
    void offersOtherScopeWhenNothingIsDue();
    void tellsCopiesFromSubscribedWordbooks();
    void retriesFailedSave();
    void keepsChangesMadeDuringSave();
    void takesChangesBack();
    void reportsSaveAfterLeaving();
    void remindersNeedNotifications();
    void showsDayStartInLocalTime();
    void sendsOnlyChangedFields_data();
    void sendsOnlyChangedFields();
    void cleanupTestCase() { learner_.reset(); }

private:
    void choose(const QString &setting, int place) {
        learner_->press(setting + "-row");
        learner_->press(setting + "-" + QString::number(place));
        QVERIFY(waitUntil([&] { return !learner_->find(setting + "-" + QString::number(place)); }));
    }
    bool hears(const QString &notice) { return learner_->reads("notice", notice); }
    bool canSave() { return learner_->find("quiz-settings-save-button")->isEnabled(); }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestQuizSettings::init() {
    failOnWarnings();
    learner_.reset();
    server_.clearFaults();
    server_.rows("delete from accounts where email = 'a@b.c'");
    server_.addAccount("a@b.c", "kotoba42");
    server_.rows("update settings set notificationEnabled = 0");
    learner_ = std::make_unique<Learner>(server_);
    learner_->app->settings->language.set(AppLocale::en).detach();
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->resize({1120, 1600});  // high enough for all settings
    learner_->app->router.go("/settings");
    learner_->app->router.push("/settings/quiz");
    QVERIFY(learner_->sees("quiz-settings-save-button"));
}

void TestQuizSettings::savedSettingsApplyToNextQuiz() {
    QVERIFY(!canSave());
    choose("quiz-settings-daily-cards", 0);
    choose("quiz-settings-card-mix-example", 50);
    QVERIFY(canSave());
    learner_->press("quiz-settings-save-button");
    QVERIFY(hears("Saved"));
    QVERIFY(!canSave());
    learner_->app->router.go("/quiz");
    auto &quiz = learner_->app->session->service<QuizSession>();
    QVERIFY(waitUntil([&] { return quiz.status() == ViewModel::Ready; }));
    QCOMPARE(quiz.state().day.dayTarget, 10);
    QVERIFY(std::ranges::count(quiz.state().cards, QuizCardKind::Example, &QuizCard::cardType) > 0);
}

/// They can't be answered with it, and the quiz has none.
void TestQuizSettings::promisesNoWritingToScreenReaders() {
    server_.rows(
        "update settings set sessionSize = 10, exampleQuizRatio = 20, writingQuizRatio = 50");
    const ScreenReader reader;
    learner_->app->router.go("/settings");
    learner_->app->router.push("/settings/quiz");
    const auto says = [&](const QString &row, const QString &value) {
        return waitUntil([&] {
            const auto *item = learner_->find("quiz-settings-card-mix-" + row);
            return item && item->property("value").toString().startsWith(value);
        });
    };
    QVERIFY(says("writing-row", "Not usable with a screen reader"));
    QVERIFY(says("word", "80% · 8 "));
}

void TestQuizSettings::saysWhatHoldsFromTomorrow() {
    learner_->app->router.go("/quiz");
    QVERIFY(learner_->sees("quiz-next-card"));  // selects today's words
    learner_->app->router.go("/settings");
    learner_->app->router.push("/settings/quiz");
    server_.rows(
        "insert into reviews select userId, 'r', 1, termId, studyDate, now(), 'word', 3, null, "
        "0, 0, 0, null, null from deckTerms order by studyDate desc limit 1");
    choose("quiz-settings-card-mix-example", 50);
    learner_->press("quiz-settings-save-button");
    QTRY_COMPARE(learner_->textOf("notice"), "Saved");
    choose("quiz-settings-daily-cards", 0);
    learner_->press("quiz-settings-save-button");
    QVERIFY(hears("tomorrow's follow the new settings"));
    learner_->app->kit.notices.dismiss();
    server_.rows("delete from words where id in (select wordId from deckTerms limit 15)");
    choose("quiz-settings-jlpt", 5);
    learner_->press("quiz-settings-save-button");
    QVERIFY(hears("tomorrow's follow the new settings"));
}

/// Moving the start of the day past this moment brings back yesterday's quiz.
void TestQuizSettings::saysWhichDayItIsNow() {
    const auto startAt = [this](int hour, int minute) {
        learner_->app->kit.notices.dismiss();
        const QQuickItem *page = learner_->app->router.root()->top()->item();
        page->property("model").value<QuizSettings *>()->setDayStart(hour, minute);
        learner_->press("quiz-settings-save-button");
    };
    startAt(0, 0);
    QVERIFY(hears("Saved"));
    startAt(23, 59);
    QVERIFY(hears("it's still yesterday's quiz"));
    startAt(0, 0);
    QVERIFY(hears("A new day has already begun"));
}

void TestQuizSettings::removesUnavailableWordbooks() {
    learner_->app->router.back();
    server_.rows("update settings set wordbookIds = '[\"gone\"]'");
    learner_->app->router.go("/quiz");
    learner_->press("quiz-empty-open-settings");
    QVERIFY(learner_->reads("quiz-settings-unavailable-notice", "1 of the selected wordbooks"));
    learner_->press("wordbook-picker-remove-gone");
    learner_->press("quiz-settings-save-button");
    QVERIFY(hears("Saved"));
    learner_->app->router.back();
    QVERIFY(learner_->sees("quiz-next-card"));
}

void TestQuizSettings::offersOtherScopeWhenNothingIsDue_data() {
    QTest::addColumn<QString>("scope");
    QTest::newRow("wordbook")
        << "wordbookIds = (select json_array(id) from wordbooks where name = 'Nothing in it')";
    QTest::newRow("JLPT level") << "jlptFilter = 1";
}

/// Other words are due, so the day isn't over.
void TestQuizSettings::offersOtherScopeWhenNothingIsDue() {
    QFETCH(QString, scope);
    learner_->app->router.back();
    resultOf(
        learner_->app->session->service<WordbookRepository>().create({.name = "Nothing in it"}));
    server_.rows("update words set jlptLevel = 5");
    server_.rows("update settings set " + scope.toStdString());
    learner_->app->router.go("/quiz");
    learner_->press("quiz-empty-change-scope");
    QVERIFY(learner_->comesTo("/settings/quiz"));
}

void TestQuizSettings::tellsCopiesFromSubscribedWordbooks() {
    server_.rows(
        "insert into wordbooks (id, userId, name, createdAt, updatedAt) select 'copy', "
        "subscriberId, name, now(), now() from subscriptions join wordbooks b on b.id = "
        "wordbookId");
    const auto original = QString::fromStdString(
        server_.rows("select wordbookId from subscriptions")[0]["wordbookId"]);
    learner_->press("quiz-settings-word-pool");
    for (const QString &id : {QString("copy"), original})
        learner_->press("wordbook-picker-item-" + id);
    const auto noteOf = [this](const QString &id) {
        return learner_->find("wordbook-picker-item-" + id)->property("note").toString();
    };
    QCOMPARE(noteOf("copy"), "");
    QCOMPARE(noteOf(original), "Subscribed");
    learner_->press("wordbook-picker-done");
    QVERIFY(learner_->reads("wordbook-picker-remove-" + original, "Subscribed"));
    QVERIFY(!learner_->textOf("wordbook-picker-remove-copy").contains("Subscribed"));
}

void TestQuizSettings::retriesFailedSave() {
    server_.injectFault(
        {.method = "PATCH", .path = "/v1/study/settings", .status = 500, .times = 1});
    choose("quiz-settings-daily-cards", 4);
    learner_->press("quiz-settings-save-button");
    QVERIFY(hears("Could not save"));
    learner_->app->router.back();
    learner_->press("quelta-confirm-cancel");  // there are unsaved changes
    QCOMPARE(learner_->location(), "/settings/quiz");
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork, .times = 1});
    learner_->press("quiz-settings-save-button");
    QVERIFY(hears("Saved"));
    QCOMPARE(server_.rows("select sessionSize from settings")[0]["sessionSize"], 50);
    learner_->app->router.back();
    QVERIFY(learner_->comesTo("/settings"));
}

void TestQuizSettings::keepsChangesMadeDuringSave() {
    server_.injectFault({.method = "PATCH", .delay = std::chrono::milliseconds(500), .times = 1});
    choose("quiz-settings-jlpt", 1);
    server_.rows("update settings set sessionSize = 30, leechThreshold = 7");  // on another device
    learner_->press("quiz-settings-save-button");
    choose("quiz-settings-card-mix-example", 50);
    QVERIFY(hears("Saved"));
    QVERIFY(canSave());
    const auto saved = [this] {
        return server_.rows(
            "select jlptFilter, exampleQuizRatio, sessionSize, leechThreshold from settings")[0];
    };
    const int before = saved()["exampleQuizRatio"];
    QVERIFY(before != 50);
    QCOMPARE(saved()["jlptFilter"], 5);
    learner_->press("quiz-settings-save-button");
    QTRY_COMPARE(saved()["exampleQuizRatio"], 50);
    QCOMPARE(saved()["sessionSize"], 30);
    QCOMPARE(saved()["leechThreshold"], 7);
    QVERIFY(!canSave());
}

/// While the settings are saved, or after a lost response, the server has others than those of
/// before.
void TestQuizSettings::takesChangesBack() {
    const auto size = [this] {
        return int(server_.rows("select sessionSize from settings")[0]["sessionSize"]);
    };
    QCOMPARE(size(), 20);
    server_.injectFault({.method = "PATCH", .delay = std::chrono::milliseconds(500), .times = 1});
    choose("quiz-settings-daily-cards", 4);
    learner_->press("quiz-settings-save-button");
    choose("quiz-settings-daily-cards", 2);
    QVERIFY(hears("Saved"));
    QVERIFY(canSave());
    learner_->press("quiz-settings-save-button");
    QTRY_COMPARE(size(), 20);
    QTRY_VERIFY(!canSave());

    server_.injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork, .times = 2});
    choose("quiz-settings-daily-cards", 4);
    learner_->press("quiz-settings-save-button");
    QVERIFY(hears("may be done already"));
    QTRY_VERIFY(!canSave());
    choose("quiz-settings-daily-cards", 2);
    learner_->press("quiz-settings-save-button");
    QTRY_COMPARE(size(), 20);
    QTRY_VERIFY(!canSave());

    learner_->app->kit.notices.dismiss();
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork, .times = 2});
    server_.injectFault({.method = "GET", .path = "/v1/study/settings", .delay = 1s, .times = 1});
    choose("quiz-settings-daily-cards", 4);
    learner_->press("quiz-settings-save-button");
    QVERIFY(hears("may be done already"));
    choose("quiz-settings-daily-cards", 2);  // before the page knows what was saved
    QVERIFY(!canSave());
    QTRY_VERIFY(canSave());
    learner_->press("quiz-settings-save-button");
    QTRY_COMPARE(size(), 20);
}

void TestQuizSettings::reportsSaveAfterLeaving() {
    server_.injectFault({.method = "PATCH", .delay = std::chrono::milliseconds(500), .times = 1});
    choose("quiz-settings-jlpt", 1);
    learner_->press("quiz-settings-save-button");
    learner_->app->router.back();
    QVERIFY(learner_->comesTo("/settings"));
    QVERIFY(hears("Saved"));
}

void TestQuizSettings::remindersNeedNotifications() {
    const QString toggle = "quiz-settings-notification-toggle";
    QVERIFY(!learner_->find(toggle)->isEnabled());
    QVERIFY(ScreenReader()
            .read(*learner_->find(toggle))
            .contains("This computer can't receive reminders yet."));

    // what another device has switched on can be switched off here
    server_.rows("update settings set notificationEnabled = 1");
    learner_->app->router.back();
    learner_->app->router.push("/settings/quiz");
    learner_->press(toggle);
    learner_->press("quiz-settings-save-button");
    QVERIFY(hears("Saved"));
    QCOMPARE(server_.rows("select 1 from settings where notificationEnabled").size(), 0u);
    QTRY_VERIFY(!learner_->find(toggle)->isEnabled());
}

void TestQuizSettings::showsDayStartInLocalTime() {
    const QByteArray before = qgetenv("TZ");
    const struct {
        const char *zone, *here;
    } places[] = {{"Asia/Seoul", ""}, {"Asia/Tokyo", ""}, {"UTC", "00:30"},
        {"Asia/Kolkata", "06:00"}, {"Pacific/Honolulu", "14:30"}};
    QuizSettingsState state;
    state.chosen.notificationHour = 9;
    state.chosen.notificationMinute = 30;
    for (const auto &place : places) {
        qputenv("TZ", place.zone);
        tzset();
        QCOMPARE(state.dayStartHere(), place.here);
    }
    qputenv("TZ", before);
    tzset();
}

void TestQuizSettings::sendsOnlyChangedFields_data() {
    QTest::addColumn<QuizSettingsState>("state");
    QTest::addColumn<UpdateQuizSettingsRequest>("request");
    const auto row = [](const char *name, const Change &change,
                         const UpdateQuizSettingsRequest &request) {
        const QuizSettingsResponse saved{.jlptFilter = 3,
            .newMixMode = NewMixMode::automatic,
            .sessionSize = 20,
            .wordbookIds = {"a", "b"}};
        QuizSettingsState state{saved, saved};
        change(state.chosen);
        QTest::newRow(name) << state << request;
    };
    row("nothing", [](auto &) {}, {});
    row("one", [](auto &chosen) { chosen.notificationMinute = 30; }, {.notificationMinute = 30});
    row("one share of the cards", [](auto &chosen) { chosen.writingQuizRatio = 30; },
        {.exampleQuizRatio = 0, .writingQuizRatio = 30});
    row("all levels", [](auto &chosen) { chosen.jlptFilter.reset(); }, {.jlptFilter = 0});
    row("wordbooks in another order", [](auto &chosen) { chosen.wordbookIds = {"b", "a"}; }, {});
    row("one wordbook less", [](auto &chosen) { chosen.wordbookIds = {"b"}; },
        {.wordbookIds = QStringList{"b"}});
}

void TestQuizSettings::sendsOnlyChangedFields() {
    QFETCH(QuizSettingsState, state);
    QFETCH(UpdateQuizSettingsRequest, request);
    QVERIFY(state.changes() == request);
}

QTEST_MAIN(TestQuizSettings)
#include "test_quiz_settings.moc"
