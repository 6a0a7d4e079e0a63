#include "assistive_technology.h"
#include "core/json/codec.h"
#include "data/api/study_cards.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "domain/quiz/build_review.h"
#include "domain/study/study_day.h"
#include "features/words/add_to_wordbook.h"
#include "features/words/word_detail.h"
#include "result_of.h"
#include "ui/assistant/assistant_prefill.h"
#include "word_learner.h"

using namespace std::chrono_literals;

class TestWordDetail : public QObject {
    Q_OBJECT
private slots:
    void initTestCase() {
        qputenv("TZ", "UTC");  // study days begin at midnight
        learner_ = std::make_unique<WordLearner>(server_);
    }
    void init();
    void navigatesBetweenWords();
    void careAfterAnotherTab();
    void pageKeysScroll();
    void showsNextWordAfterMastering();
    void masteringEndsBeforeFiling();
    void masteringSkipsWordsMasteredBefore();
    void secondPressOnUpdateMastersNothing();
    void doubleClickMastersOneWord();
    void sendsNoUnchangedFields();
    void keepsInputAfterRejection_data();
    void keepsInputAfterRejection();
    void editsWord();
    void savesAndShowsEveryField();
    void newerDataKeepsInput();
    void editKeepsChangesOfAnotherDevice();
    void savingKeepsNotesOfAnotherDevice();
    void goesOnFromWhatWasSavedWithoutAnswer();
    void showsWhatWasSavedWithoutAnswer();
    void confirmsBeforeDiscarding();
    void confirmsBeforeDroppingHalfATag();
    void deletesWordEverywhere();
    void warnsBeforeDeletingSharedWord();
    void lostResponseDeletesWord();
    void explainsWhyDeletedWordStays();
    void explainsWordDeletedElsewhere();
    void findsWordbookAmongMany();
    void addingDeletedWordExplainsIt();
    void addsWordToWordbooks();
    void marksFollowLateAnswers();
    void choosesAmongHundredsOfWordbooks();
    void sharedWordsAreReadOnly();
    void firstEditOfCopyIsKept();
    void showsNextReview_data();
    void showsNextReview();
    void nextReviewFollowsTodaysQuiz();
    void offersToLoadProgressAgain();
    void switchesReading();
    void correctedReadingShowsItsEntry();
    void correctedReadingKeepsNeighbours();
    void requestsMissingExamples();
    void tagSearchesWords();
    void cleanupTestCase() { learner_.reset(); }

private:
    void open(int word) {
        learner_->app->router.push("/words/w" + QString::number(word));
        QTRY_COMPARE(term(), "語" + QString::number(word));
        QTRY_VERIFY(detail().state().reviewCount);
    }
    WordDetail &detail() const {
        return *learner_->app->router.tabStack(learner_->app->router.tab())
                    .top()
                    ->item()
                    ->property("model")
                    .value<WordDetail *>();
    }
    QString term() const { return learner_->textOf("word-detail-term"); }
    DevServer server_;
    std::unique_ptr<WordLearner> learner_;
};

void TestWordDetail::init() {
    failOnWarnings();
    QVERIFY(learner_->collect(3));
}

void TestWordDetail::navigatesBetweenWords() {
    open(1);
    QVERIFY(!learner_->find("word-prev-button")->isEnabled());
    const ScreenReader reader;
    learner_->press("word-next-button");
    QCOMPARE(term(), "語2");  // at once, with the data of the list
    QTRY_VERIFY(reader.announced.value(0).startsWith("語2"));
    QCOMPARE(learner_->location(), "/words/w2");
    const auto handoff = learner_->find("word-detail-ask-ai")->property("handoff");
    QCOMPARE(handoff.value<AssistantHandoff>().scope, ChatScope(WordScope{"w2"}));
    learner_->press("word-next-button");
    QVERIFY(!learner_->find("word-next-button")->isEnabled());
    learner_->app->router.go("/words/w1");
    QTRY_COMPARE(term(), "語1");
    learner_->press("quelta-header-back");
    QCOMPARE(learner_->location(), "/words");
}

void TestWordDetail::careAfterAnotherTab() {
    open(1);
    learner_->find("word-mastered-button")->forceActiveFocus(Qt::TabFocusReason);
    learner_->app->router.selectTab(1);
    learner_->app->router.selectTab(0);
    QVERIFY(!learner_->find("word-mastered-button")->hasActiveFocus());
    learner_->pressKey(Qt::Key_Space);
    QTest::qWait(100);
    QCOMPARE(term(), "語1");
}

void TestWordDetail::pageKeysScroll() {
    learner_->resize({960, 400});
    open(1);
    const auto height = [&] { return learner_->find("word-detail-term")->mapToScene({}).y(); };
    const qreal before = height();
    learner_->pressKey(Qt::Key_PageDown);
    QVERIFY(height() < before);
    learner_->resize({1120, 820});
}

void TestWordDetail::showsNextWordAfterMastering() {
    server_.rows(
        "insert into wordbooks (id, userId, name, createdAt, updatedAt) values ('b3', :me, "
        "'Kyoto', now(), now())",
        learner_->me());
    server_.rows("insert into wordbookWords values (newId(), 'b3', 'w3', now())");
    const ScreenReader reader;
    open(2);
    learner_->find("word-mastered-button")->forceActiveFocus(Qt::TabFocusReason);
    learner_->pressKey(Qt::Key_Return);
    QTRY_COMPARE(term(), "語3");
    QTRY_VERIFY(reader.announced.contains("語2 · Mastered"));
    QTest::qWait(200);
    QVERIFY(!reader.announced.contains("Master"));  // as if the next one were mastered, too
    QVERIFY(learner_->sees("word-detail-wordbook-b3"));
    server_.rows("delete from wordbooks where id = 'b3'");
    QCOMPARE(learner_->terms(), (QStringList{"語1", "語3"}));
    learner_->press("word-mastered-button");
    QVERIFY(learner_->comesTo("/words"));
    QTRY_VERIFY(reader.announced.contains("語3 · Mastered"));
    QCOMPARE(learner_->terms(), QStringList{"語1"});

    learner_->app->router.push("/words/w2");
    QVERIFY(learner_->reads("word-mastered-button", "Unmaster"));
    const QPoint place = learner_->press("word-mastered-button");
    QVERIFY(learner_->reads("word-mastered-button", "Master"));
    // ignored, since it would master the word again
    QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, place);
    QTest::qWait(250);
    QCOMPARE(learner_->location(), "/words/w2");
    learner_->press("quelta-header-back");
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語2"}));
}

/// The next word would appear behind the sheet.
void TestWordDetail::masteringEndsBeforeFiling() {
    open(1);
    server_.injectFault({.method = "PATCH", .delay = 1s, .times = 1});
    learner_->press("word-mastered-button");
    QVERIFY(!learner_->find("word-detail-add-wordbook-button")->isEnabled());
    QTRY_COMPARE(term(), "語2");
    QTRY_VERIFY(learner_->find("word-detail-add-wordbook-button")->isEnabled());
}

void TestWordDetail::masteringSkipsWordsMasteredBefore() {
    QVERIFY(learner_->collect(3));
    learner_->list().setMastered("w2", true);
    learner_->type("words-search-input", "word");
    learner_->pressKey(Qt::Key_Return);
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語2", "語3"}));
    learner_->app->router.push("/words/w1");
    learner_->press("word-mastered-button");
    QTRY_COMPARE(term(), "語3");
}

/// "Mastered" lies where "Update" was. Who presses again to be sure isn't as quick as a double
/// click.
void TestWordDetail::secondPressOnUpdateMastersNothing() {
    open(1);
    learner_->press("word-edit-button");
    const QPoint place = learner_->press("word-form-submit");
    QVERIFY(learner_->sees("word-mastered-button"));
    QTest::qWait(500);
    QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, place);
    QTest::qWait(100);
    QCOMPARE(server_.rows("select 1 from mastered").size(), 0u);
}

void TestWordDetail::doubleClickMastersOneWord() {
    open(1);
    server_.injectFault({.method = "PATCH", .delay = std::chrono::milliseconds(100)});
    learner_->pressTwice("word-mastered-button");
    QTRY_COMPARE(term(), "語2");
    QTest::qWait(150);
    QCOMPARE(term(), "語2");

    const QPoint place = learner_->press("word-mastered-button");
    QVERIFY(!learner_->find("word-edit-button")->isEnabled());  // it would edit the next word
    QTRY_COMPARE(term(), "語3");
    // ignored, since the word has just changed
    QTest::mouseClick(&learner_->window, Qt::LeftButton, {}, place);
    QTest::qWait(250);
    QCOMPARE(term(), "語3");

    learner_->find("word-mastered-button")->forceActiveFocus(Qt::TabFocusReason);
    QTRY_VERIFY(!learner_->find("word-mastered-button")->property("fresh").toBool());
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {  // auto-repeat
        QKeyEvent held(type, Qt::Key_Space, {}, " ", true);
        QCoreApplication::sendEvent(&learner_->window, &held);
    }
    QTest::qWait(250);
    QCOMPARE(term(), "語3");
    QCOMPARE(learner_->terms(), QStringList{"語3"});
}

void TestWordDetail::sendsNoUnchangedFields() {
    open(1);
    learner_->press("word-edit-button");
    server_.rows("update words set meaning = 'from another device', jlptLevel = 2 where id = 'w1'");
    learner_->type("word-form-notes-input", "from this one");
    learner_->press("word-form-submit");
    QVERIFY(learner_->sees("word-edit-button"));
    const auto word =
        server_.rows("select meaning, notes, jlptLevel from words where id = 'w1'")[0];
    QCOMPARE(word["meaning"], "from another device");
    QCOMPARE(word["notes"], "from this one");
    QCOMPARE(word["jlptLevel"], 2);
}

void TestWordDetail::keepsInputAfterRejection_data() {
    QTest::addColumn<QString>("method");
    QTest::addColumn<QStringList>("presses");
    QTest::addColumn<QString>("notice");
    const auto row = [](const char *method, const QStringList &presses, const char *notice) {
        QTest::newRow(notice) << QString(method) << presses << QString(notice);
    };
    row("PATCH", {"word-mastered-button"}, "Failed to mark as mastered");
    row("PATCH", {"word-edit-button", "word-form-submit"}, "Failed to update word");
    row("DELETE", {"word-edit-button", "word-delete-button", "quelta-confirm-accept"},
        "Failed to delete word");
}

void TestWordDetail::keepsInputAfterRejection() {
    QFETCH(QString, method);
    QFETCH(QStringList, presses);
    QFETCH(QString, notice);
    open(2);
    server_.injectFault(
        {.method = method.toStdString(), .status = 400, .body = R"({"code":"INVALID"})"});
    for (const QString &key : presses) learner_->press(key);
    QVERIFY(learner_->reads("notice", notice));
    QCOMPARE(learner_->location(), "/words/w2");
    QCOMPARE(learner_->find("word-form-submit") != nullptr, presses.contains("word-edit-button"));
    QCOMPARE(learner_->terms(), (QStringList{"語1", "語2", "語3"}));
    if (presses.contains("word-edit-button")) learner_->press("quelta-header-back");
}

void TestWordDetail::editsWord() {
    open(2);
    learner_->press("word-edit-button");
    learner_->type("word-form-meaning-input", "a better meaning");
    learner_->type("word-form-notes-input", "seen in a song");
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->reads("notice", "Word updated!"));
    QVERIFY(learner_->reads("word-detail-notes", "seen in a song"));
    QVERIFY(learner_->reads("word-detail-meaning", "a better meaning"));
    learner_->press("quelta-header-back");
    QCOMPARE(learner_->meaningOf("w2"), "a better meaning");
}

/// From the form to the database, back, and onto the page. A field that is forgotten on the way
/// would lose what the learner has written.
void TestWordDetail::savesAndShowsEveryField() {
    open(1);
    const WordFormValues before = detail().draft();
    Json edited = encode(before);
    QStringList written;
    for (auto &[field, value] : edited.items()) {
        if (field == "dictionaryEntryId" || field == "term") continue;
        const std::string text = "よみ" + field;
        written += value.is_string() || value.is_array() ? QString::fromStdString(text) : "N3";
        value = value.is_string() ? Json(text) : value.is_array() ? Json({text}) : Json(3);
    }
    detail().saveEdit(decode<WordFormValues>(edited), before);
    QTRY_COMPARE(detail().draft(), decode<WordFormValues>(edited));
    detail().refresh();
    QTRY_VERIFY(detail().status() == ViewModel::Ready && !detail().busy());
    QCOMPARE(detail().draft(), decode<WordFormValues>(edited));
    const QString page = ScreenReader().read(learner_->window);
    for (const QString &text : written)
        QVERIFY2(page.contains(text), qPrintable("The page doesn't show " + text));
}

/// The list has outdated data of a word that was edited on another device.
void TestWordDetail::newerDataKeepsInput() {
    server_.rows("update words set meaning = 'newer' where id = 'w2'");
    server_.injectFault(
        {.path = "/v1/words/{id}", .delay = std::chrono::milliseconds(300), .times = 1});
    learner_->app->router.push("/words/w2");
    learner_->press("word-edit-button");
    QCOMPARE(learner_->textOf("word-form-meaning-input"), "word 2");
    QTRY_COMPARE(learner_->textOf("word-form-meaning-input"), "newer");
    learner_->type("word-form-meaning-input", "mine");
    server_.rows("update words set meaning = 'newest' where id = 'w2'");
    detail().refresh();
    QTRY_COMPARE(detail().state().word.meaning, "newest");
    QCOMPARE(learner_->textOf("word-form-meaning-input"), "mine");
}

/// The page was open all the time.
void TestWordDetail::editKeepsChangesOfAnotherDevice() {
    server_.rows("update words set tags = '[\"old\", \"gone\"]', notes = 'short' where id = 'w2'");
    open(2);
    QTRY_COMPARE(detail().state().word.notes, "short");
    server_.rows(
        "update words set tags = '[\"old\", \"theirs\"]', notes = 'a long note' where id = 'w2'");
    server_.injectFault(
        {.path = "/v1/words/{id}", .delay = std::chrono::milliseconds(300), .times = 1});
    learner_->press("word-edit-button");
    learner_->type("word-form-tags-input", "mine");
    learner_->pressKey(Qt::Key_Return);
    QTRY_COMPARE(learner_->textOf("word-form-notes-input"), "a long note");
    learner_->press("word-form-submit");
    QVERIFY(learner_->reads("notice", "Word updated!"));
    const auto word = server_.rows("select tags, notes from words where id = 'w2'")[0];
    QCOMPARE(word["notes"], "a long note");
    QCOMPARE(
        dev::Json::parse(word["tags"].get<std::string>()), (dev::Json{"old", "mine", "theirs"}));
}

/// Both devices have the form open.
void TestWordDetail::savingKeepsNotesOfAnotherDevice() {
    server_.rows("update words set notes = 'old' where id = 'w2'");
    open(2);
    learner_->press("word-edit-button");
    QTRY_COMPARE(learner_->textOf("word-form-notes-input"), "old");
    learner_->type("word-form-notes-input", "mine");
    server_.rows("update words set notes = 'theirs' where id = 'w2'");
    learner_->press("word-form-submit");
    QVERIFY(learner_->reads("notice", "Word updated!"));
    QCOMPARE(server_.rows("select notes from words where id = 'w2'")[0]["notes"], "theirs mine");
}

/// The learner continues the note, and takes the meaning back.
void TestWordDetail::goesOnFromWhatWasSavedWithoutAnswer() {
    server_.rows("update words set notes = 'old' where id = 'w2'");
    open(2);
    learner_->press("word-edit-button");
    QTRY_COMPARE(learner_->textOf("word-form-notes-input"), "old");
    const auto save = [this](const char *meaning, const char *notes) {
        learner_->type("word-form-meaning-input", meaning);
        learner_->type("word-form-notes-input", notes);
        learner_->press("word-form-submit");
    };
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork, .times = 2});
    save("a pill", "buy at window 4");
    QVERIFY(learner_->reads("notice", "may be done already"));
    save("word 2", "buy at window 4 before six");
    QVERIFY(learner_->reads("notice", "Word updated!"));
    QCOMPARE(server_.rows("select meaning, notes from words where id = 'w2'")[0],
        (dev::Json{{"meaning", "word 2"}, {"notes", "buy at window 4 before six"}}));
}

/// Otherwise the learner would believe that it was discarded.
void TestWordDetail::showsWhatWasSavedWithoutAnswer() {
    open(2);
    learner_->press("word-edit-button");
    learner_->type("word-form-meaning-input", "a pill");
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork, .times = 2});
    learner_->press("word-form-submit");
    QVERIFY(learner_->reads("notice", "may be done already"));
    QTRY_COMPARE(detail().state().word.meaning, "a pill");
    learner_->press("quelta-header-back");
    QVERIFY(learner_->reads("word-detail-meaning", "a pill"));
}

void TestWordDetail::confirmsBeforeDiscarding() {
    open(2);
    learner_->press("word-edit-button");
    learner_->press("quelta-header-back");
    QVERIFY(learner_->sees("word-edit-button"));  // no unsaved changes
    learner_->press("word-edit-button");
    learner_->type("word-form-meaning-input", "half a thou");
    learner_->press("quelta-header-back");
    learner_->press("quelta-confirm-cancel");
    QCOMPARE(learner_->textOf("word-form-meaning-input"), "half a thou");
    learner_->press("quelta-header-back");
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->reads("word-detail-meaning", "word 2"));
}

void TestWordDetail::confirmsBeforeDroppingHalfATag() {
    open(2);
    learner_->press("word-edit-button");
    learner_->type("word-form-tags-input", "mine");
    QTest::keyClick(&learner_->window, Qt::Key_Left, Qt::AltModifier);
    learner_->press("quelta-confirm-cancel");
    QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
    learner_->press("word-form-submit");
    QVERIFY(learner_->reads("notice", "Word updated!"));
    QVERIFY(detail().state().word.tags.contains("mine"));
}

void TestWordDetail::deletesWordEverywhere() {
    open(2);
    learner_->app->router.go("/wordbooks");
    open(2);  // a second page for the same word
    learner_->press("word-edit-button");
    learner_->press("word-delete-button");
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->comesTo("/wordbooks"));
    QCOMPARE(learner_->textOf("notice"), "Word deleted.");
    learner_->press("desktop-navigation-0");
    QCOMPARE(learner_->location(), "/words");
    QCOMPARE(learner_->terms(), (QStringList{"語1", "語3"}));
}

void TestWordDetail::warnsBeforeDeletingSharedWord() {
    for (const int shared : {0, 1})
        server_.rows(
            "insert into wordbooks (id, userId, name, shared, createdAt, updatedAt) "
            "values ('class' || :shared, :me, 'Class ' || :shared, :shared, now(), now())",
            {{"me", learner_->me()["me"]}, {"shared", shared}});
    server_.rows(
        "insert into wordbookWords values (newId(), 'class0', 'w1', now()), "
        "(newId(), 'class1', 'w2', now())");
    for (const int word : {1, 2}) {
        open(word);
        QTRY_COMPARE(detail().wordbooks()->state().wordbooks.size(), 1);
        for (const char *key : {"word-edit-button", "word-delete-button"}) learner_->press(key);
        QVERIFY(learner_->sees("quelta-confirm-cancel"));
        const QQuickItem *dialog = learner_->find("quelta-confirm-cancel");
        while (dialog && !dialog->property("message").isValid()) dialog = dialog->parentItem();
        QVERIFY(dialog);
        QCOMPARE(dialog->property("message").toString().contains("subscribe"), word == 2);
        learner_->press("quelta-confirm-cancel");
    }
}

void TestWordDetail::lostResponseDeletesWord() {
    const auto remove = [this](int word, int lostAnswers) {
        server_.injectFault(
            {.method = "DELETE", .drop = dev::Fault::AfterWork, .times = lostAnswers});
        open(word);
        for (const char *key : {"word-edit-button", "word-delete-button", "quelta-confirm-accept"})
            learner_->press(key);
    };
    remove(2, 1);
    QVERIFY(learner_->reads("notice", "Word deleted."));
    QCOMPARE(learner_->terms(), (QStringList{"語1", "語3"}));
    remove(3, 2);
    QVERIFY(learner_->reads("notice", "This word has been deleted"));
    QCOMPARE(learner_->terms(), QStringList{"語1"});
}

void TestWordDetail::explainsWhyDeletedWordStays() {
    server_.rows(
        "insert into wordbooks (id, userId, name, shared, createdAt, updatedAt) select 'twins', "
        "id, "
        "'Twins', 1, now(), now() from accounts where id <> :me limit 1",
        learner_->me());
    server_.rows(
        "insert into words (id, userId, dictionaryEntryId, term, reading, meaning, createdAt, "
        "updatedAt) select 'twin', userId, 'e', '語2', 'ご2', 'theirs', now(), now() from "
        "wordbooks "
        "where id = 'twins'");
    server_.rows("insert into wordbookWords values (newId(), 'twins', 'twin', now())");
    server_.rows("insert into subscriptions values (newId(), :me, 'twins', now())", learner_->me());
    const auto remove = [this](int word) {
        open(word);
        for (const char *key : {"word-edit-button", "word-delete-button", "quelta-confirm-accept"})
            learner_->press(key);
    };
    remove(2);
    QVERIFY(learner_->reads("notice", "stays in the list"));
    server_.rows("delete from wordbooks where id = 'twins'");
    server_.rows("delete from words where id = 'twin'");

    server_.rows("update words set term = '語3', reading = 'another' where id = 'w1'");
    const auto searches = [this] { return server_.requests("GET", "/v1/words/search").size(); };
    const auto before = searches();
    remove(3);
    QTRY_COMPARE(searches(), before + 2);  // of the page and of the list
    QTest::qWait(200);
    QCOMPARE(learner_->textOf("notice"), "Word deleted.");
}

void TestWordDetail::explainsWordDeletedElsewhere() {
    open(2);
    server_.rows("delete from words where id = 'w2'");
    learner_->press("word-mastered-button");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(learner_->textOf("notice"), "This word has been deleted");
    QCOMPARE(learner_->terms(), (QStringList{"語1", "語3"}));
}

void TestWordDetail::findsWordbookAmongMany() {
    server_.rows(
        "with recursive n(i) as (select 1 union all select i + 1 from n where i < 40) insert into "
        "wordbooks (id, userId, name, createdAt, updatedAt) select 'many' || i, :me, 'Lesson ' "
        "|| i, now(), now() from n",
        learner_->me());
    open(2);
    learner_->press("word-detail-add-wordbook-button");
    QVERIFY(learner_->sees("add-to-wordbook-item-many40"));
    learner_->pressKey(Qt::Key_Tab);  // to the button below the list
    learner_->pressKey(Qt::Key_End);
    QVERIFY(learner_->sees("add-to-wordbook-item-many1"));
    learner_->type("sheet-search", "lesson 37");
    learner_->press("add-to-wordbook-item-many37");
    QTRY_VERIFY(learner_->find("add-to-wordbook-item-many37")->property("selected").toBool());
    QVERIFY(!learner_->find("add-to-wordbook-item-many1"));
    learner_->press("add-to-wordbook-close");

    learner_->app->router.go("/words/create");
    learner_->press("wordbook-picker-field");
    learner_->type("sheet-search", "lesson 99");
    QVERIFY(learner_->sees("sheet-search-empty"));
    learner_->type("sheet-search", "lesson 21");
    learner_->press("wordbook-picker-item-many21");
    learner_->press("wordbook-picker-done");
    QVERIFY(learner_->sees("wordbook-picker-remove-many21"));
    server_.rows("delete from wordbooks where id like 'many%'");
}

void TestWordDetail::addingDeletedWordExplainsIt() {
    server_.rows(
        "insert into wordbooks (id, userId, name, createdAt, updatedAt) values ('nara', :me, "
        "'Nara', now(), now())",
        learner_->me());
    open(2);
    learner_->press("word-detail-add-wordbook-button");
    QVERIFY(learner_->sees("add-to-wordbook-item-nara"));
    server_.rows("delete from words where id = 'w2'");
    learner_->press("add-to-wordbook-item-nara");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(learner_->textOf("notice"), "This word has been deleted");
    QTRY_VERIFY(!learner_->find("add-to-wordbook-list"));
}

void TestWordDetail::choosesAmongHundredsOfWordbooks() {
    server_.rows("delete from wordbooks where userId = :me", learner_->me());
    server_.rows(
        "with recursive n(i) as (select 1 union all select i + 1 from n where i < 400) insert into "
        "wordbooks (id, userId, name, createdAt, updatedAt) select 'b' || i, :me, 'Chapter ' || i, "
        "now(), now() from n",
        learner_->me());
    open(2);
    learner_->press("word-detail-add-wordbook-button");
    QVERIFY(learner_->sees("add-to-wordbook-list"));
    QQuickItem *list = learner_->find("add-to-wordbook-list");
    QTRY_COMPARE(list->property("count").toInt(), 400);
    QVERIFY(list->property("contentItem").value<QQuickItem *>()->childItems().size() < 40);
    learner_->pressKey(Qt::Key_End);
    learner_->press("add-to-wordbook-item-b1");
    QTRY_VERIFY(learner_->find("add-to-wordbook-item-b1")->property("selected").toBool());
    QVERIFY(list->property("atYEnd").toBool());
}

void TestWordDetail::addsWordToWordbooks() {
    server_.rows("delete from wordbooks where userId = :me", learner_->me());
    server_.rows(
        "insert into wordbooks (id, userId, name, shared, createdAt, updatedAt) select column1, "
        ":me, column2, column1 = 'b1', now(), now() from (values ('b1', 'Kyoto'), ('b2', 'Osaka'))",
        learner_->me());
    open(2);
    learner_->press("word-detail-add-wordbook-button");
    const auto marked = [this](const char *key) {
        return learner_->find(key)->property("selected").toBool();
    };
    // the second click comes before the response
    server_.injectFault({.method = "POST", .delay = std::chrono::seconds(2), .times = 1});
    learner_->pressTwice("add-to-wordbook-item-b1");
    QTRY_VERIFY(marked("add-to-wordbook-item-b1"));
    learner_->press("add-to-wordbook-item-b2");
    QTRY_VERIFY(marked("add-to-wordbook-item-b2"));
    QVERIFY(learner_->reads("notice", "Added to the wordbook!"));
    QCOMPARE(server_.requests("POST", "/v1/wordbooks/b1/words").size(), 1u);

    server_.injectFault({.method = "DELETE", .status = 500, .times = 1});
    learner_->press("add-to-wordbook-item-b1");
    QVERIFY(learner_->reads("notice", "Failed to update wordbook membership"));
    QVERIFY(marked("add-to-wordbook-item-b1"));
    learner_->press("add-to-wordbook-item-b1");
    QTRY_VERIFY(!marked("add-to-wordbook-item-b1"));
    QVERIFY(learner_->reads("notice", "People who subscribe to it will no longer see this word"));
    learner_->press("add-to-wordbook-close");
    QTRY_VERIFY(!learner_->find("word-detail-wordbook-b1"));
    learner_->press("word-detail-wordbook-b2");
    QCOMPARE(learner_->location(), "/wordbooks/b2");
}

/// The sheet is closed and opened again before the server has answered.
void TestWordDetail::marksFollowLateAnswers() {
    server_.rows("delete from wordbooks where userId = :me", learner_->me());
    server_.rows(
        "insert into wordbooks (id, userId, name, createdAt, updatedAt) values ('b1', :me, "
        "'Kyoto', now(), now())",
        learner_->me());
    open(2);
    server_.injectFault({.method = "POST", .delay = 2s, .times = 1});
    learner_->press("word-detail-add-wordbook-button");
    learner_->press("add-to-wordbook-item-b1");
    learner_->press("add-to-wordbook-close");
    QTRY_VERIFY(!learner_->find("add-to-wordbook-list"));
    learner_->press("word-detail-add-wordbook-button");
    QVERIFY(learner_->sees("add-to-wordbook-item-b1"));
    QVERIFY(!learner_->find("add-to-wordbook-item-b1")->property("selected").toBool());
    QTRY_VERIFY(learner_->find("add-to-wordbook-item-b1")->property("selected").toBool());
    learner_->press("add-to-wordbook-close");
}

void TestWordDetail::sharedWordsAreReadOnly() {
    learner_->subscribe("語9", "ご");
    learner_->app->router.push("/words/theirs");
    QVERIFY(learner_->sees("word-detail-report-data"));
    QVERIFY(!learner_->find("word-edit-button"));
    QVERIFY(learner_->find("word-mastered-button")->isEnabled());
    server_.rows("delete from wordbooks where id = 'theirs'");
    learner_->press("word-mastered-button");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(learner_->textOf("notice"), "This word is no longer in your list");
}

/// In an own wordbook, a word of others is a copy with another ID.
void TestWordDetail::firstEditOfCopyIsKept() {
    server_.rows("delete from wordbooks where userId = :me", learner_->me());
    server_.rows(
        "insert into wordbooks (id, userId, name, createdAt, updatedAt) values ('b1', :me, "
        "'Kyoto', now(), now())",
        learner_->me());
    learner_->subscribe("語9", "ご");
    learner_->app->router.push("/words/theirs");
    learner_->press("word-detail-add-wordbook-button");
    learner_->press("add-to-wordbook-item-b1");
    QVERIFY(learner_->reads("notice", "Added to the wordbook!"));
    learner_->press("add-to-wordbook-close");
    QVERIFY(learner_->sees("word-detail-wordbook-b1"));
    learner_->press("word-edit-button");
    learner_->type("word-form-meaning-input", "mine");
    learner_->press("word-form-submit");
    QVERIFY(learner_->reads("notice", "Word updated!"));
    const QString copy = learner_->location().section('/', -1);
    learner_->press("quelta-header-back");
    QTRY_COMPARE(learner_->terms(), (QStringList{"語9", "語1", "語2", "語3"}));
    QCOMPARE(learner_->meaningOf(copy), "mine");
}

void TestWordDetail::showsNextReview_data() {
    QTest::addColumn<QString>("in");
    QTest::addColumn<QString>("told");
    QTest::addColumn<int>("dayStart");  // minutes after midnight in UTC+9
    const auto row = [](const char *in, const QString &told) {
        QTest::newRow(in) << QString(in) << told << 9 * 60;
    };
    row("", "Not started");
    row("-1 days", "Now");
    row("+1439 minutes", "Now");  // the quiz asks it from the beginning of the day on
    row("+1 days", "Tomorrow");
    row("+2 days", "2 days");
    const QDate today = QDateTime::currentDateTimeUtc().date();
    row("+7900 years", QByteArray::number(today.daysTo(today.addYears(7900))) + " days");
    QTest::newRow("in the study day that begins later today") << "+1 days" << "Today" << 9 * 60 - 1;
}

void TestWordDetail::showsNextReview() {
    QFETCH(QString, in);
    dev::Json values = learner_->me();
    values["in"] = in.toStdString();
    QFETCH(int, dayStart);
    values["minutes"] = dayStart;
    server_.rows(
        "update settings set notificationHour = :minutes / 60, notificationMinute = :minutes % 60 "
        "where userId = :me",
        values);
    if (!in.isEmpty())
        server_.rows(
            "insert into progress select newId(), :me, termId, 2, 0, 5, 2.5, 1, 1, 0, null, 0, "
            "strftime('%Y-%m-%dT%H:%M:%fZ', 'now', 'start of day', :in), 14, 1, 1 from words "
            "where "
            "id = 'w1'",
            values);
    open(1);
    QTEST(learner_->textOf("word-detail-next-review"), "told");
    QCOMPARE(learner_->textOf("word-detail-review-count"), in.isEmpty() ? "0" : "14");
}

/// The quiz asks a word once a day. When it will ask one that its filters or the daily goal leave
/// out isn't known.
void TestWordDetail::nextReviewFollowsTodaysQuiz() {
    server_.rows(
        "update settings set sessionSize = 1, notificationHour = 9, notificationMinute = 0 where "
        "userId = :me",
        learner_->me());
    server_.rows(
        "insert into progress select newId(), :me, termId, 1, 0, 5, 2.5, 0, 0, 0, null, 0, "
        "'2020-01-01T00:00:00.000Z', 14, 0, 1 from words where id in ('w1', 'w2')",
        learner_->me());
    auto &study = learner_->app->session->service<StudyRepository>();
    resultOf(study.updateSettings({.jlptFilter = 1}));
    open(1);
    QCOMPARE(learner_->textOf("word-detail-next-review"), "Due");
    resultOf(study.updateSettings({.jlptFilter = 0}));
    detail().refresh();
    QTRY_COMPARE(learner_->textOf("word-detail-next-review"), "Now");
    const QuizDeckResponse deck = resultOf(study.quizDeck());
    resultOf(study.resolveQuizDeck(deck.studyDate, {"w1"}));
    open(2);
    QCOMPARE(learner_->textOf("word-detail-next-review"), "Due");
    open(1);
    QCOMPARE(learner_->textOf("word-detail-next-review"), "Now");
    auto forgotten =
        buildReview(DueCard{{}, detail().state().word}, "word", momentNow(), Rating::Again);
    forgotten.reviewId = "r1";
    forgotten.studyDate = localDateString(deck.studyDate.date());
    resultOf(learner_->app->session->service<QuizRepository>().review(forgotten));
    detail().refresh();
    QTRY_COMPARE(learner_->textOf("word-detail-next-review"), "Tomorrow");
    server_.rows("delete from decks where userId = :me", learner_->me());
    server_.rows("delete from reviews where userId = :me", learner_->me());
}

/// The list has the word, but not its progress.
void TestWordDetail::offersToLoadProgressAgain() {
    server_.injectFault({.path = "/v1/study/progress/{wordId}", .status = 500});
    learner_->app->router.push("/words/w1");
    QVERIFY(learner_->sees("word-detail-progress-retry"));
    QCOMPARE(term(), "語1");
    server_.clearFaults();
    learner_->press("word-detail-progress-retry");
    QTRY_COMPARE(learner_->textOf("word-detail-review-count"), "0");
    QVERIFY(!learner_->find("word-detail-progress-retry"));
}

/// 風 is read かぜ, and in some words ふう.
void TestWordDetail::switchesReading() {
    server_.rows(
        "update words set term = '風', reading = 'かぜ', meaning = 'wind', dictionaryEntryId = "
        "(select id from dictionary.entries where term = '風' and reading = 'かぜ') where id = "
        "'w1'");
    learner_->list().refresh();
    QTRY_COMPARE(learner_->terms(1), QStringList{"風"});
    learner_->app->router.push("/words/w1");
    const auto &siblings = detail().content()->state().siblings;
    QTRY_VERIFY(siblings.size() > 1);
    for (const bool hidden : {true, false}) {
        learner_->press("word-detail-eye-toggle");
        QCOMPARE(!ScreenReader().read(learner_->window).contains("かぜ"), hidden);
    }
    const qsizetype other =
        std::ranges::find(siblings, "ふう", &DictionaryEntrySiblingResponse::reading) -
        siblings.begin();
    const QString row = "sibling-switcher-row-" + QString::number(other);
    server_.injectFault(
        {.path = "/v1/dictionary-entries/{id}/examples", .status = 500, .times = 1});
    learner_->press("word-detail-sibling-switcher");
    learner_->press(row);
    QVERIFY(learner_->reads("notice", "Failed to switch"));
    QCOMPARE(learner_->textOf("word-detail-reading"), "かぜ");
    learner_->press("word-detail-sibling-switcher");
    learner_->press(row);
    QTRY_COMPARE(detail().content()->state().loaded, int(other));
    QCOMPARE(learner_->textOf("word-detail-reading"), "ふう");
    QVERIFY(!learner_->find("word-detail-meaning"));
    QVERIFY(learner_->find("word-detail-dictionary-meaning"));
    for (const char *action : {"word-mastered-button", "word-detail-add-wordbook-button"})
        QVERIFY(!learner_->find(action)->isEnabled());  // they are for the word itself
    learner_->press("word-next-button");
    QCOMPARE(term(), "語2");  // while its own entry is still loading
    QVERIFY(!learner_->find("word-detail-dictionary-meaning"));
}

void TestWordDetail::correctedReadingShowsItsEntry() {
    server_.rows(
        "update words set term = '風', reading = 'かぜ', dictionaryEntryId = (select id from "
        "dictionary.entries where term = '風' and reading = 'かぜ') where id = 'w1'");
    // the page is still loading when the reading is saved
    server_.injectFault(
        {.path = "/v1/study/progress/{wordId}", .delay = 1s, .status = 404, .times = 1});
    learner_->app->router.push("/words/w1");
    learner_->press("word-edit-button");
    learner_->type("word-form-reading-input", "ふう");
    learner_->press("word-form-submit");
    const auto &siblings = detail().content()->state().siblings;
    QTRY_VERIFY(std::ranges::any_of(
        siblings, [](const auto &entry) { return entry.current && entry.reading == "ふう"; }));
    QTest::qWait(1000);
    QCOMPARE(learner_->textOf("word-detail-reading"), "ふう");
}

/// Whoever corrects an alphabetical list word by word misses none.
void TestWordDetail::correctedReadingKeepsNeighbours() {
    WordsList &list = learner_->list();
    list.setSort(WordSort::Alphabetical);
    QTRY_VERIFY(!list.isBeingReplaced());
    open(1);
    learner_->press("word-edit-button");
    learner_->type("word-form-reading-input", "わご");
    learner_->press("word-form-submit");
    const auto last = [&] {
        return list.rows()->index(2, 0).data(Qt::UserRole).value<WordResponse>().id;
    };
    QTRY_COMPARE(learner_->textOf("word-detail-reading"), "わご");
    list.loadIfStale();  // as wordbooks do at once
    QTRY_COMPARE(last(), "w1");
    learner_->press("word-next-button");
    QCOMPARE(term(), "語2");
}

void TestWordDetail::requestsMissingExamples() {
    server_.injectFault({.path = "/v1/dictionary-entries/{id}/idioms", .status = 500, .times = 1});
    open(1);
    QVERIFY(learner_->sees("missing-content-requestable"));  // retried automatically
    server_.injectFault({.method = "POST", .status = 500, .times = 1});
    for (const char *notice : {"Failed to send the request", ""}) {
        learner_->press("missing-content-request-button");
        learner_->press("quelta-confirm-accept");
        QVERIFY(learner_->reads("notice", notice));
    }
    QVERIFY(learner_->sees("missing-content-requested"));
    QCOMPARE(
        server_.rows("select 1 from contentRequests where dictionaryEntryId = 'e1'").size(), 1u);
}

void TestWordDetail::tagSearchesWords() {
    server_.rows("update words set tags = '[]' where id = 'w3'");
    open(2);
    learner_->press("word-detail-tag-school");
    QCOMPARE(learner_->location(), "/words");
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語2"}));
    QCOMPARE(learner_->textOf("words-search-input"), "school");
}

QTEST_MAIN(TestWordDetail)
#include "test_word_detail.moc"
