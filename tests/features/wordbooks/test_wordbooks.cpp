#include "common_texts.h"
#include "data/api/word.h"
#include "features/wordbooks/wordbook_detail.h"
#include "features/wordbooks/wordbook_order.h"
#include "learner.h"
#include "result_of.h"
#include "scan_texts.h"
#include "session.h"
#include "wordbooks_texts.h"

/// Creating, editing, sharing and copying wordbooks.
class TestWordbooks : public QObject {
    Q_OBJECT
private slots:
    void init();
    void sortsNumbersInNames();
    void createsFillsAndEdits();
    void keysReachTheNewWordbook_data();
    void keysReachTheNewWordbook();
    void keepsInputAfterRejection_data();
    void keepsInputAfterRejection();
    void tellsThatGatewayHasNoServer();
    void refusesEachNameThatIsTooLong();
    void lostResponseCreatesOnce();
    void completesLostCreation();
    void lostRequestKeepsWordbookOfAnotherDevice();
    void lostRequestCopiesNothing();
    void explainsRejection();
    void confirmsRepeatedAdding();
    void takesBackWithdrawnWords();
    void updatesMeaningsWithLanguage();
    void confirmsBeforeDiscarding();
    void sendsNoUnchangedFields();
    void keepsChangesOfAnotherDevice();
    void takesBackWhatWasSavedWithoutAnswer();
    void editsNewestVersion();
    void reportsSaveAfterLeaving();
    void leavesDeletedWordbook_data();
    void leavesDeletedWordbook();
    void usesDataOfListAtOnce();
    void updatesNameEverywhere();
    void hiddenMasteredWordsDoNotStopPaging();
    void offersWordsPageByPage();
    void offeringWordsDoesNotLoadWholeWordbook();
    void addingWordsLoadsFirstPage();
    void quickKeysSelectEachWord();
    void countsAllWords();
    void newOrderStartsAtTop();
    void subscribesAndCopies();
    void hidesWithdrawnWordbooks();
    void browsesNewestNames();
    void leavesWithdrawnWordbook();
    void leavesWordbookWithdrawnBeforeItOpened();
    void offersWordbookThatIsNoLongerSubscribed();
    void offerWaitsUntilLearnerComesBack();
    void firstWordGoesIntoWordbook();
    void showsChangesByOwner();
    void ownCopySharesProgress();
    void turnsToWordsOfWordbook();
    void blocksOwner();

private:
    /// The ID of a wordbook by its name.
    QString idOf(const char *name) {
        const auto found = server_->rows(
            "select id from wordbooks where name = :name order by rowid desc", {{"name", name}});
        return found.empty() ? QString("none") : QString::fromStdString(found[0]["id"]);
    }
    int wordsIn(const char *name) {
        return int(server_
                ->rows("select * from wordbookWords join wordbooks b on b.id = wordbookId where "
                       "name = :name",
                    {{"name", name}})
                .size());
    }
    /// Words that aren't mastered and are in no wordbook.
    std::vector<dev::Json> words(int count) {
        return server_->rows(
            "select id, term from words where userId = (select id from accounts where email = "
            "'a@b.c') and termId not in (select termId from masteredTerms) "
            "and id not in (select wordId from wordbookWords) order by createdAt desc, rowid desc "
            "limit :count",
            {{"count", count}});
    }
    /// Creates a wordbook with this number of words.
    QString filled(int count) {
        const QString id = idOf("병원에서");
        server_->rows(
            "delete from wordbookWords where wordbookId = :id", {{"id", id.toStdString()}});
        for (const auto &word : words(count))
            server_->rows("insert into wordbookWords values (newId(), :id, :word, now())",
                {{"id", id.toStdString()}, {"word", word["id"]}});
        return id;
    }
    /// Opens a wordbook of somebody else.
    QString openSubscribed(const char *name) {
        const QString id = idOf(name);
        server_->rows(
            "insert into subscriptions select newId(), a.id, :id, now() from accounts a where "
            "email = 'a@b.c'",
            {{"id", id.toStdString()}});
        learner_->app->router.push("/wordbooks/" + id);
        learner_->sees("word-card-term");
        return id;
    }
    const WordbooksTexts texts() const { return WordbooksTexts(learner_->app->texts); }
    bool hears(const QString &notice) {
        return waitUntil([&] { return learner_->textOf("notice") == notice; });
    }

    std::unique_ptr<DevServer> server_;
    std::unique_ptr<Learner> learner_;
};

void TestWordbooks::init() {
    learner_.reset();
    server_ = std::make_unique<DevServer>();
    server_->addAccount("a@b.c", "kotoba42", 60);
    learner_ = std::make_unique<Learner>(*server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->router.go("/wordbooks");
}

void TestWordbooks::sortsNumbersInNames() {
    QList<WordbookResponse> wordbooks;
    for (const char *name : {"Set 10", "set 2", "Set 2 b", "Set 1"})
        wordbooks += {.id = name, .name = name};
    for (const auto order : {SortOrder::Name, SortOrder::ImportCount}) {
        std::ranges::reverse(wordbooks);
        sortWordbooks(wordbooks, order);
        QStringList names;
        for (const auto &wordbook : std::as_const(wordbooks)) names += wordbook.name;
        QCOMPARE(names, QStringList({"Set 1", "set 2", "Set 2 b", "Set 10"}));
    }
}

void TestWordbooks::keysReachTheNewWordbook_data() {
    QTest::addColumn<bool>("wereInTheList");
    QTest::newRow("for the first time") << false;
    QTest::newRow("after another wordbook") << true;
}

void TestWordbooks::keysReachTheNewWordbook() {
    QFETCH(bool, wereInTheList);
    QVERIFY(learner_->sees(idOf("병원에서")));
    const auto enterList = [this] {
        learner_->find("wordbooks-browse-button")->forceActiveFocus(Qt::TabFocusReason);
        learner_->pressKey(Qt::Key_Backtab);
        return learner_->window.activeFocusItem()->objectName();
    };
    if (wereInTheList) QVERIFY(enterList() != "wordbooks-list");
    learner_->press("wordbooks-create-button");
    learner_->type("wordbook-form-name-input", "Trains");
    learner_->press("wordbook-form-submit");
    QVERIFY(learner_->comesTo("/wordbooks"));
    QVERIFY(learner_->sees(idOf("Trains")));
    QCOMPARE(enterList(), idOf("Trains"));
}

void TestWordbooks::createsFillsAndEdits() {
    QVERIFY(learner_->sees(idOf("병원에서")));
    learner_->press("wordbooks-segment-subscribed");
    learner_->type("wordbooks-search-input", "something else");
    learner_->pressKey(Qt::Key_Return);
    learner_->press("wordbooks-create-button");
    learner_->type("wordbook-form-name-input", " Trains ");
    learner_->type("wordbook-form-tags-input", "travel");
    // the list must not reload
    server_->injectFault({.method = "GET", .path = "/v1/wordbooks", .status = 503});
    learner_->pressTwice("wordbook-form-submit");
    QVERIFY(hears(texts().wordbookCreated()));
    QVERIFY(learner_->comesTo("/wordbooks"));
    QVERIFY(learner_->sees(idOf("Trains")));
    QCOMPARE(learner_->textOf("wordbooks-search-input"), "");
    server_->clearFaults();
    QCOMPARE(server_->requests("POST", "/v1/wordbooks").size(), 1u);
    QCOMPARE(server_->rows("select tags, description from wordbooks where name = 'Trains'"),
        (std::vector<dev::Json>{{{"tags", "[\"travel\"]"}, {"description", nullptr}}}));

    learner_->press(idOf("Trains"));
    learner_->press("wordbook-detail-scope-toggle");
    learner_->press("word-scope-sheet-mastered");
    learner_->type("wordbook-detail-search-input", "something else");
    learner_->pressKey(Qt::Key_Return);
    learner_->press("wordbook-detail-add-word-button");
    for (const auto &word : words(2)) {
        learner_->type("wordbook-add-words-search", QString::fromStdString(word["term"]));
        learner_->pressKey(Qt::Key_Return);
        const auto hasFound = [&] {
            const QQuickItem *list = learner_->find("wordbook-add-words-list");
            return list && !list->property("beingReplaced").toBool();
        };
        QTRY_VERIFY(hasFound());
        learner_->pressTwice("wordbook-add-words-item-" + QString::fromStdString(word["id"]));
    }
    server_->injectFault({.method = "POST", .drop = dev::Fault::AfterWork, .times = 1});
    learner_->press("wordbook-add-words-confirm-button");
    // although the first response is lost
    QVERIFY(hears(ScanTexts(learner_->app->texts).wordsAdded(2)));
    QCOMPARE(wordsIn("Trains"), 2);
    QVERIFY(learner_->sees("word-card-term"));
    QCOMPARE(learner_->textOf("wordbook-detail-search-input"), "");

    learner_->press("wordbook-detail-edit-button");
    learner_->press("wordbook-form-share-toggle");
    learner_->type("wordbook-form-name-input", "Railways");
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(hears(texts().wordbookUpdated()));
    QTest::qWait(0);  // the form is destroyed
    learner_->press("quelta-header-back");
    QVERIFY(learner_->comesTo("/wordbooks"));
    learner_->press(idOf("Railways"));

    learner_->press("wordbook-detail-edit-button");
    const auto warning = [this] {
        return learner_->find("wordbook-form-share-toggle")->property("description").toString();
    };
    QVERIFY(learner_->sees("wordbook-form-share-toggle"));
    QCOMPARE(warning(), "");
    learner_->press("wordbook-form-share-toggle");
    QCOMPARE(warning(), texts().deleteSharedMessage());
    learner_->press("wordbook-form-share-toggle");
    learner_->press("wordbook-detail-delete-button");
    learner_->press("quelta-confirm-accept");
    QVERIFY(hears(texts().wordbookDeleted()));
    QVERIFY(learner_->comesTo("/wordbooks"));
    QCOMPARE(idOf("Railways"), "none");
}

void TestWordbooks::keepsInputAfterRejection_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<QString>("name");
    QTest::newRow("the name is in use") << 0 << "병원에서";
    QTest::newRow("the server is in trouble") << 503 << "Trains";
}

void TestWordbooks::keepsInputAfterRejection() {
    QFETCH(int, status);
    QFETCH(QString, name);
    if (status)
        server_->injectFault(
            {.method = "POST", .path = "/v1/wordbooks", .status = status, .times = 1});
    learner_->press("wordbooks-create-button");
    learner_->type("wordbook-form-name-input", name);
    learner_->press("wordbook-form-submit");
    QVERIFY(hears(status ? texts().createFailed() : texts().duplicateWordbook()));
    QCOMPARE(learner_->textOf("wordbook-form-name-input"), name);
    learner_->type("wordbook-form-name-input", "Trains");
    learner_->press("wordbook-form-submit");
    QVERIFY(hears(texts().wordbookCreated()));
}

/// The wordbook is still there.
void TestWordbooks::tellsThatGatewayHasNoServer() {
    learner_->press(filled(1));
    learner_->press("wordbook-detail-edit-button");
    learner_->type("wordbook-form-name-input", "Trams");
    server_->injectFault({.method = "PATCH", .status = 404, .times = 1});
    learner_->press("wordbook-form-submit");
    QVERIFY(hears(texts().updateFailed()));
    learner_->press("wordbook-form-submit");
    QVERIFY(hears(texts().wordbookUpdated()));
}

void TestWordbooks::refusesEachNameThatIsTooLong() {
    const char *message = "wordbook-form-name-input-message";
    learner_->press("wordbooks-create-button");
    for (const QChar letter : {'a', 'b'}) {
        learner_->type("wordbook-form-name-input", QString(101, letter));
        QCOMPARE(learner_->textOf(message), "");
        learner_->press("wordbook-form-submit");
        QVERIFY(learner_->reads(message, "100"));
    }
}

void TestWordbooks::lostResponseCreatesOnce() {
    learner_->press("wordbooks-create-button");
    learner_->type("wordbook-form-name-input", "Trains");
    server_->injectFault({.method = "POST", .drop = dev::Fault::AfterWork, .times = 1});
    learner_->press("wordbook-form-submit");
    QVERIFY(hears(texts().wordbookCreated()));
    QVERIFY(learner_->sees(idOf("Trains")));
    QCOMPARE(server_->requests("POST", "/v1/wordbooks").size(), 1u);
}

/// The connection breaks before the response, and again when the learner has corrected the input.
void TestWordbooks::completesLostCreation() {
    learner_->press("wordbooks-create-button");
    const auto submitInVain = [this](const char *name) {
        learner_->type("wordbook-form-name-input", name);
        learner_->press("wordbook-form-submit");
        QTRY_COMPARE(learner_->textOf("notice"), CommonTexts(learner_->app->texts).unanswered());
        learner_->app->kit.notices.dismiss();
        server_->clearFaults();
    };
    server_->injectFault({.method = "POST", .drop = dev::Fault::AfterWork});
    server_->injectFault({.drop = dev::Fault::BeforeWork});
    submitInVain("Trains");
    server_->injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork});
    submitInVain("Trans");
    learner_->type("wordbook-form-name-input", "Trams");
    learner_->type("wordbook-form-description-input", "in the tunnel");
    learner_->press("wordbook-form-submit");
    QVERIFY(hears(texts().wordbookCreated()));
    QVERIFY(learner_->sees(idOf("Trams")));
    const auto made =
        server_->rows("select name, description from wordbooks where name like 'Tra%s'");
    QCOMPARE(made.size(), 1u);
    QCOMPARE(made[0]["name"], "Trams");
    QCOMPARE(made[0]["description"], "in the tunnel");
}

/// The request never arrived, and another device has made a wordbook of that name since.
void TestWordbooks::lostRequestKeepsWordbookOfAnotherDevice() {
    learner_->press("wordbooks-create-button");
    learner_->type("wordbook-form-name-input", "Kyoto");
    server_->injectFault({.drop = dev::Fault::BeforeWork});
    learner_->press("wordbook-form-submit");
    QTRY_COMPARE(learner_->textOf("notice"), CommonTexts(learner_->app->texts).unanswered());
    server_->clearFaults();
    server_->rows(
        "insert into wordbooks (id, userId, name, description, createdAt, updatedAt) select "
        "newId(), userId, 'Kyoto', 'temples', now(), now() from wordbooks where id = :id",
        {{"id", idOf("병원에서").toStdString()}});
    learner_->press("wordbook-form-submit");
    QVERIFY(hears(texts().duplicateWordbook()));
    QCOMPARE(
        server_->rows("select description from wordbooks where name = 'Kyoto'")[0]["description"],
        "temples");
}

/// An older wordbook of that name isn't the new copy.
void TestWordbooks::lostRequestCopiesNothing() {
    server_->rows(
        "update wordbooks set name = 'Kitchen', description = null, createdAt = "
        "'2026-01-01T00:00:00Z' where id = :id",
        {{"id", filled(1).toStdString()}});
    learner_->press("wordbooks-browse-button");
    learner_->press(idOf("Cooking with my host family"));
    learner_->press("import-copy-button");
    learner_->type("import-copy-name-input", "Kitchen");
    server_->injectFault({.method = "POST", .drop = dev::Fault::BeforeWork, .times = 1});
    learner_->press("import-copy-submit");
    QVERIFY(hears(texts().duplicateWordbook()));
    QCOMPARE(learner_->textOf("import-copy-name-input"), "Kitchen");  // to be changed
    learner_->type("import-copy-name-input", "My kitchen");
    learner_->press("import-copy-submit");
    QVERIFY(hears(texts().copySuccess()));
}

void TestWordbooks::explainsRejection() {
    learner_->press(filled(1));
    learner_->press("wordbook-detail-add-word-button");
    learner_->press("wordbook-add-words-item-" + QString::fromStdString(words(1)[0]["id"]));
    server_->injectFault({.method = "POST",
        .path = "/v1/wordbooks/{id}/words/batch",
        .status = 404,
        .body = R"({"code":"WORD_NOT_FOUND"})",
        .times = 1});
    learner_->press("wordbook-add-words-confirm-button");
    QVERIFY(hears(texts().addWordsFailed()));
}

/// The first attempt has added the word, but its answers were lost.
void TestWordbooks::confirmsRepeatedAdding() {
    learner_->app->router.go("/wordbooks/" + filled(1) + "/add-words");
    learner_->press("wordbook-add-words-item-" + QString::fromStdString(words(1)[0]["id"]));
    server_->injectFault({.method = "POST",
        .path = "/v1/wordbooks/{id}/words/batch",
        .drop = dev::Fault::AfterWork});
    learner_->press("wordbook-add-words-confirm-button");
    QVERIFY(learner_->sees("notice"));
    server_->clearFaults();
    learner_->press("wordbook-add-words-confirm-button");
    QVERIFY(hears(ScanTexts(learner_->app->texts).wordsAdded(1)));
}

/// Down and Space, again and again, while the next pages arrive.
void TestWordbooks::quickKeysSelectEachWord() {
    learner_->app->router.go("/wordbooks/" + filled(0) + "/add-words");
    learner_->press("wordbook-add-words-item-" + QString::fromStdString(words(1)[0]["id"]));
    server_->injectFault({.method = "GET", .delay = std::chrono::milliseconds(150)});
    for (int i = 0; i < 100; ++i)
        for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Space}) {
            learner_->pressKey(key);
            QTest::qWait(8);
        }
    QVERIFY(learner_->reads("wordbook-add-words-confirm-button", texts().addNWords(101)));
}

/// The owner stops sharing them after the learner has selected them.
void TestWordbooks::takesBackWithdrawnWords() {
    const std::string shared = openSubscribed("Cooking with my host family").toStdString();
    const auto words = server_->rows(
        "select wordId from seen join wordbookWords using (wordId) where wordbookId = :id",
        {{"id", shared}});
    learner_->app->router.go("/wordbooks/" + filled(0) + "/add-words");
    QString row;
    QTRY_VERIFY(std::ranges::any_of(words, [&](const dev::Json &word) {
        row =
            "wordbook-add-words-item-" + QString::fromStdString(word["wordId"].get<std::string>());
        return learner_->find(row);
    }));
    learner_->press(row);
    server_->rows("update wordbooks set shared = 0 where id = :id", {{"id", shared}});
    learner_->press("wordbook-add-words-confirm-button");
    QVERIFY(hears(texts().addWordsFailed()));
    QTRY_VERIFY(!learner_->find(row));
    QVERIFY(learner_->reads("wordbook-add-words-confirm-button", texts().addNWords(0)));
}

void TestWordbooks::updatesMeaningsWithLanguage() {
    const dev::Json word = words(1)[0];
    server_->rows("update words set meaning = 'train', meaningKo = '기차' where id = :id",
        {{"id", word["id"]}});
    learner_->app->router.go("/wordbooks/" + idOf("병원에서") + "/add-words");
    const QString row = "wordbook-add-words-item-" + QString::fromStdString(word["id"]);
    for (const auto &[language, meaning] :
        {std::pair(AppLocale::ko, "기차"), std::pair(AppLocale::en, "train")}) {
        learner_->app->texts.setLocale(language);
        QVERIFY(learner_->sees(row));
        QTRY_COMPARE(learner_->find(row)->property("word").value<WordResponse>().meaning, meaning);
    }
}

void TestWordbooks::confirmsBeforeDiscarding() {
    const QString id = idOf("병원에서");
    const auto staysAndLeaves = [&](const QString &after) {
        const QString here = learner_->location();
        learner_->press("quelta-header-back");
        learner_->press("quelta-confirm-cancel");
        QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
        QCOMPARE(learner_->location(), here);
        learner_->press("quelta-header-back");
        learner_->press("quelta-confirm-accept");
        QVERIFY(learner_->comesTo(after));
    };
    learner_->press("wordbooks-create-button");
    learner_->type("wordbook-form-name-input", " ");
    staysAndLeaves("/wordbooks");

    learner_->press(id);
    learner_->press("wordbook-detail-add-word-button");
    learner_->press("wordbook-add-words-item-" + QString::fromStdString(words(1)[0]["id"]));
    staysAndLeaves("/wordbooks/" + id);

    learner_->press("wordbook-detail-edit-button");
    learner_->press("wordbook-detail-cancel-edit-button");  // no unsaved changes
    learner_->press("wordbook-detail-edit-button");
    learner_->type("wordbook-form-description-input", "new");
    staysAndLeaves("/wordbooks/" + id);
    QVERIFY(learner_->sees("wordbook-detail-edit-button"));  // the page stays open
}

/// Also if an unchanged one is longer than the form allows, as from the assistant.
void TestWordbooks::sendsNoUnchangedFields() {
    const QString id = idOf("병원에서");
    server_->rows("update wordbooks set description = :text where id = :id",
        {{"text", std::string(150, 'a')}, {"id", id.toStdString()}});
    learner_->press(id);
    learner_->press("wordbook-detail-edit-button");
    server_->rows("update wordbooks set description = 'from another device' where id = :id",
        {{"id", id.toStdString()}});
    learner_->type("wordbook-form-name-input", "병원");
    learner_->press("wordbook-form-submit");
    QVERIFY(learner_->sees("wordbook-detail-edit-button"));
    const auto wordbook = server_->rows(
        "select name, description from wordbooks where id = :id", {{"id", id.toStdString()}})[0];
    QCOMPARE(wordbook["description"], "from another device");
    QVERIFY(wordbook["name"] != "병원에서");
}

void TestWordbooks::keepsChangesOfAnotherDevice() {
    const std::string id = idOf("병원에서").toStdString();
    server_->rows("update wordbooks set description = 'old', tags = '[\"old\"]' where id = :id",
        {{"id", id}});
    learner_->press(QString::fromStdString(id));
    learner_->press("wordbook-detail-edit-button");
    QVERIFY(learner_->reads("wordbook-form-description-input", "old"));
    server_->rows(
        "update wordbooks set description = 'old theirs', tags = '[\"old\", \"theirs\"]' where id "
        "= :id",
        {{"id", id}});
    learner_->type("wordbook-form-description-input", "old mine");
    learner_->type("wordbook-form-tags-input", "mine");
    learner_->press("wordbook-form-submit");
    QVERIFY(learner_->sees("wordbook-detail-edit-button"));
    const auto wordbook =
        server_->rows("select description, tags from wordbooks where id = :id", {{"id", id}})[0];
    QCOMPARE(wordbook["description"], "old theirs mine");
    QCOMPARE(wordbook["tags"], R"(["old","mine","theirs"])");
}

/// The wordbook must not stay shared.
void TestWordbooks::takesBackWhatWasSavedWithoutAnswer() {
    const QString id = idOf("병원에서");
    learner_->press(id);
    learner_->press("wordbook-detail-edit-button");
    const auto stored = [&] {
        return server_->rows("select description, shared from wordbooks where id = :id",
            {{"id", id.toStdString()}})[0];
    };
    const int before = stored()["shared"];
    const auto save = [this](const char *description) {
        learner_->press("wordbook-form-share-toggle");
        learner_->type("wordbook-form-description-input", description);
        learner_->press("wordbook-form-submit");
    };
    server_->injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork, .times = 2});
    save("harbours");
    QTRY_VERIFY(stored()["shared"] != before);
    QVERIFY(learner_->reads("notice", "다시 시도"));
    save("harbours, islands");
    QVERIFY(learner_->sees("wordbook-detail-edit-button"));
    QCOMPARE(stored(), (dev::Json{{"description", "harbours, islands"}, {"shared", before}}));
}

/// The page was open all the time.
void TestWordbooks::editsNewestVersion() {
    const QString id = idOf("병원에서");
    learner_->press(id);
    QVERIFY(learner_->sees("wordbook-detail-edit-button"));
    server_->rows("update wordbooks set description = 'from another device' where id = :id",
        {{"id", id.toStdString()}});
    learner_->press("wordbook-detail-edit-button");
    QVERIFY(learner_->reads("wordbook-form-description-input", "from another device"));
}

void TestWordbooks::reportsSaveAfterLeaving() {
    learner_->press(idOf("병원에서"));
    learner_->press("wordbook-detail-edit-button");
    learner_->press("wordbook-form-share-toggle");
    server_->injectFault(
        {.method = "PATCH", .delay = std::chrono::milliseconds(500), .status = 503});
    learner_->press("wordbook-form-submit");
    learner_->press("wordbook-detail-cancel-edit-button");
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->sees("wordbook-detail-edit-button"));
    QVERIFY(hears(texts().updateFailed()));
}

void TestWordbooks::leavesDeletedWordbook_data() {
    QTest::addColumn<QStringList>("before");
    QTest::addColumn<QStringList>("after");
    const QString edit = "wordbook-detail-edit-button";
    QTest::newRow("when it is to be deleted")
        << QStringList{edit}
        << QStringList{"wordbook-detail-delete-button", "quelta-confirm-accept"};
    QTest::newRow("when a change is saved")
        << QStringList{edit, "wordbook-form-share-toggle"} << QStringList{"wordbook-form-submit"};
    QTest::newRow("when words are added")
        << QStringList{"wordbook-detail-add-word-button", "wordbook-add-words-item-"}
        << QStringList{"wordbook-add-words-confirm-button"};
}

void TestWordbooks::leavesDeletedWordbook() {
    QFETCH(QStringList, before);
    QFETCH(QStringList, after);
    const QString id = idOf("병원에서");
    learner_->press(id);
    for (const QString &key : before)
        learner_->press(key.endsWith('-') ? key + QString::fromStdString(words(1)[0]["id"]) : key);
    QVERIFY(learner_->sees(after.first()));
    server_->rows("delete from wordbooks where name = '병원에서'");
    for (const QString &key : after) learner_->press(key);
    QVERIFY(hears(texts().wordbookGone()));
    QVERIFY(learner_->comesTo("/wordbooks"));
    QVERIFY(learner_->sees("wordbooks-list"));
    QTRY_VERIFY(!learner_->find(id));
}

void TestWordbooks::usesDataOfListAtOnce() {
    const QString id = idOf("병원에서");
    QVERIFY(learner_->sees(id));
    server_->injectFault({.status = 503});
    learner_->press(id);
    QVERIFY(learner_->sees("wordbook-detail-edit-button"));
}

/// Renamed on another device. The list must update without reloading.
void TestWordbooks::updatesNameEverywhere() {
    const QString id = filled(2);
    QVERIFY(learner_->sees(id));
    server_->rows("update wordbooks set name = 'Hospital' where name = '병원에서'");
    learner_->press(id);
    QVERIFY(learner_->sees("word-card-term"));
    learner_->press("quelta-header-back");
    QVERIFY(learner_->comesTo("/wordbooks"));
    QTRY_COMPARE(learner_->textOf(id), "Hospital");

    server_->rows("update wordbooks set name = 'Clinic' where name = 'Hospital'");
    learner_->app->router.go("/words");
    QVERIFY(learner_->sees("word-card-term"));
    learner_->app->router.go("/wordbooks");
    QTRY_COMPARE(learner_->textOf(id), "Clinic");
}

void TestWordbooks::hiddenMasteredWordsDoNotStopPaging() {
    const QString id = filled(41);
    for (const char *learnt : {"studies select w.userId, w.id, termId, termId",
             "mastered select w.userId, termId, now()"})
        server_->rows(std::string("insert or ignore into ") + learnt + R"( from wordbookWords m
            join words w on w.id = wordId where wordbookId = :id order by w.createdAt desc, w.rowid desc limit 40)",
            {{"id", id.toStdString()}});
    learner_->press(id);
    QVERIFY(learner_->sees("word-card-term"));
}

/// The newest ones are in the wordbook already.
void TestWordbooks::offersWordsPageByPage() {
    const std::string id = filled(100).toStdString();
    const std::vector<dev::Json> left = words(300);
    const auto row = [](const dev::Json &word) {
        return "wordbook-add-words-item-" + QString::fromStdString(word["id"]);
    };
    learner_->app->router.push("/wordbooks/" + QString::fromStdString(id) + "/add-words");
    QVERIFY(learner_->sees(row(left.front())));
    QVERIFY(learner_->find("wordbook-add-words-list")->property("count").toInt() < 200);
    learner_->type("wordbook-add-words-search", QString::fromStdString(left.back()["term"]));
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->sees(row(left.back())));
}

void TestWordbooks::offeringWordsDoesNotLoadWholeWordbook() {
    const QString id = filled(250);
    server_->rows(
        "update words set createdAt = datetime(createdAt, '-1 year') || '.000Z' where id in "
        "(select wordId from wordbookWords)");
    const std::string path = "/v1/wordbooks/" + id.toStdString();
    learner_->app->router.push("/wordbooks/" + id + "/add-words");
    QVERIFY(learner_->sees("wordbook-add-words-item-" + QString::fromStdString(words(1)[0]["id"])));
    const auto asked = server_->requests("GET", path + "/words");
    QCOMPARE(asked.size(), 1u);
    QVERIFY(QByteArray::fromStdString(asked[0].query).contains("limit=200"));
}

void TestWordbooks::addingWordsLoadsFirstPage() {
    const QString id = filled(100);
    learner_->app->router.go("/wordbooks/" + id);
    learner_->type("wordbook-detail-search-input", "a");
    learner_->pressKey(Qt::Key_Return);
    const auto asked = [&] {
        const auto all = server_->requests("GET", "/v1/wordbooks/" + id.toStdString() + "/words");
        return all.empty() ? QByteArray() : QByteArray::fromStdString(all.back().query);
    };
    QTRY_VERIFY(asked().contains("limit=4"));  // thousands
    learner_->type("wordbook-detail-search-input", "");
    learner_->pressKey(Qt::Key_Backspace);
    auto &wordbooks = learner_->app->session->service<WordbookRepository>();
    const QString word = QString::fromStdString(words(101).back()["id"]);
    resultOf(wordbooks.addWords(id, {word}));
    QTRY_VERIFY(asked().contains("limit=30&"));
}

void TestWordbooks::countsAllWords() {
    learner_->press(filled(60));
    QVERIFY(learner_->sees("word-card-term"));
    learner_->press("wordbook-detail-scope-toggle");
    QVERIFY(learner_->sees("word-scope-sheet-active"));
    const auto noteOf = [&](const char *key) {
        return learner_->find(key)->property("note").toInt();
    };
    QTRY_COMPARE(noteOf("word-scope-sheet-active"), 60);
    QCOMPARE(noteOf("word-scope-sheet-mastered"), 0);
}

/// A row that changes by itself, even its place, leaves the others where they are.
void TestWordbooks::newOrderStartsAtTop() {
    server_->rows(R"(
        with recursive n(i) as (select 1 union all select i + 1 from n where i < 40)
        insert into wordbooks (id, userId, name, createdAt, updatedAt)
        select newId(), userId, 'Book ' || i, now(), now() from n, wordbooks where id = :id)",
        {{"id", idOf("병원에서").toStdString()}});
    const auto topOf = [&](const char *list) {
        learner_->window.grabWindow();
        const QQuickItem *view = learner_->find(list);
        return view->property("contentY").toReal() - view->property("originY").toReal();
    };
    const auto choose = [&](const char *menu, const char *option) {
        learner_->press(menu);
        learner_->press(option);
    };
    QVERIFY(learner_->sees("wordbooks-list"));
    learner_->press("wordbooks-refresh-button");
    QTRY_VERIFY(learner_->find("wordbooks-list")->property("count").toInt() >= 40);
    choose("wordbooks-sort-button", "wordbooks-sort-name");
    learner_->find("wordbooks-list")->setProperty("contentY", 1000);
    const auto placeOf = [&](const QString &row) {
        learner_->window.grabWindow();
        return learner_->find(row)->mapToScene({}).y();
    };
    const QString other = idOf("Book 15");
    const qreal before = placeOf(other);
    resultOf(learner_->app->session->service<WordbookRepository>().update(
        idOf("Book 1"), {.name = "Book 99"}));
    QCOMPARE(placeOf(other), before);
    choose("wordbooks-sort-button", "wordbooks-sort-newest");
    QTRY_VERIFY(topOf("wordbooks-list") <= 0);

    const QString id = filled(60);
    learner_->app->router.push("/wordbooks/" + id);
    QVERIFY(learner_->sees("word-card-term"));
    for (const char *order : {"alphabetical", "newest"}) {
        learner_->find("wordbook-detail-list")->setProperty("contentY", 1000);
        choose("wordbook-detail-sort-button",
            qPrintable(QString("wordbook-detail-sort-opt-") + order));
        QTRY_VERIFY(topOf("wordbook-detail-list") <= 0);
        QTest::qWait(100);  // the remaining words have loaded
        QVERIFY(topOf("wordbook-detail-list") <= 0);
        if (order == QString("newest")) break;
        const auto first = server_->rows(
            "select term from words where termId not in (select termId from masteredTerms) and id "
            "in "
            "(select wordId from wordbookWords "
            "where wordbookId = :id) order by reading, id",
            {{"id", id.toStdString()}})[0]["term"];
        QCOMPARE(learner_->textOf("word-card-term"), QString::fromStdString(first));
    }
}

void TestWordbooks::subscribesAndCopies() {
    const char *name = "Cooking with my host family";
    const QString id = idOf(name);
    learner_->press("wordbooks-browse-button");
    learner_->press(id);
    learner_->press("import-subscribe-button");
    QVERIFY(hears(texts().subscribeSuccess()));
    QVERIFY(learner_->comesTo("/wordbooks/browse"));

    learner_->press(id);
    learner_->pressTwice("import-unsubscribe-button");
    QVERIFY(hears(texts().unsubscribeSuccess()));
    learner_->press("import-subscribe-button");
    QVERIFY(learner_->comesTo("/wordbooks/browse"));

    learner_->press(id);
    server_->injectFault({.method = "POST", .status = 503, .times = 1});
    learner_->press("import-copy-button");
    learner_->type("import-copy-name-input", "Kitchen");
    learner_->press("import-copy-submit");
    QVERIFY(hears(texts().copyFailed()));
    QTRY_COMPARE(learner_->textOf("import-copy-name-input"), "Kitchen");  // it can be sent again
    learner_->press("import-copy-submit");
    QVERIFY(hears(texts().copySuccess()));

    learner_->press("quelta-header-back");
    QVERIFY(learner_->sees(idOf("Kitchen")));
    learner_->press("wordbooks-segment-subscribed");
    learner_->press(id);
    learner_->press("wordbook-detail-unsubscribe-button");
    learner_->app->kit.appearance.setSystem({});  // the page exists until the dialog has faded out
    learner_->press("quelta-confirm-accept");
    QVERIFY(hears(texts().unsubscribeSuccess()));
    QTRY_VERIFY(!learner_->find("quelta-confirm-accept"));
    QCOMPARE(learner_->location(), "/wordbooks");
    QTRY_VERIFY(!learner_->find(id));
}

void TestWordbooks::hidesWithdrawnWordbooks() {
    const QString id = idOf("Cooking with my host family");
    learner_->press("wordbooks-browse-button");
    learner_->press(id);
    QVERIFY(learner_->sees("import-preview-list"));
    server_->rows("update wordbooks set shared = 0 where id = :id", {{"id", id.toStdString()}});
    learner_->press("import-subscribe-button");
    QVERIFY(hears(texts().wordbookUnavailable()));
    QVERIFY(learner_->comesTo("/wordbooks/browse"));
    QVERIFY(learner_->sees(idOf("My first month at work")));
    learner_->window.grabWindow();  // the rows are laid out in the next frame
    QVERIFY(!learner_->find(id));
}

/// The owner renames it while another tab is open.
void TestWordbooks::browsesNewestNames() {
    const QString id = idOf("Cooking with my host family");
    learner_->press("wordbooks-browse-button");
    QVERIFY(learner_->sees(id));
    learner_->press("desktop-navigation-0");
    server_->rows(
        "update wordbooks set name = 'Kitchen' where id = :id", {{"id", id.toStdString()}});
    learner_->press("desktop-navigation-1");
    QVERIFY(learner_->reads(id, "Kitchen"));
}

void TestWordbooks::leavesWithdrawnWordbook() {
    const QString id = openSubscribed("Cooking with my host family");
    server_->rows("update wordbooks set shared = 0 where id = :id", {{"id", id.toStdString()}});
    emit learner_->app->session->service<WordbookRepository>().wordsChanged(id);
    QVERIFY(hears(texts().wordbookUnavailable()));
    QVERIFY(learner_->comesTo("/wordbooks"));
}

void TestWordbooks::leavesWordbookWithdrawnBeforeItOpened() {
    learner_->app->router.push("/wordbooks/gone");
    QVERIFY(hears(texts().wordbookUnavailable()));
    QVERIFY(learner_->comesTo("/wordbooks"));
}

/// Another device has ended the subscription.
void TestWordbooks::offersWordbookThatIsNoLongerSubscribed() {
    const QString id = idOf("Cooking with my host family");
    learner_->app->router.push("/wordbooks/" + id);
    QVERIFY(learner_->comesTo("/wordbooks/browse/" + id));
    QVERIFY(learner_->sees("word-card-term"));
}

void TestWordbooks::firstWordGoesIntoWordbook() {
    const QString id = filled(0);
    server_->rows("delete from words where userId = (select userId from wordbooks where id = :id)",
        {{"id", id.toStdString()}});
    server_->rows("delete from subscriptions");
    learner_->app->router.push("/wordbooks/" + id + "/add-words");
    learner_->press("wordbook-add-words-create");
    QVERIFY(learner_->sees("wordbook-picker-remove-" + id));
}

void TestWordbooks::offerWaitsUntilLearnerComesBack() {
    const QString id = idOf("Cooking with my host family");
    server_->injectFault(
        {.path = "/v1/wordbooks/shared", .delay = std::chrono::seconds(1), .times = 1});
    learner_->app->router.push("/wordbooks/" + id);
    QTRY_VERIFY(!server_->requests("GET", "/v1/wordbooks/shared").empty());
    learner_->app->router.selectTab(0);
    QTest::qWait(2000);
    QCOMPARE(learner_->location(), "/words");
    learner_->app->router.selectTab(1);
    QVERIFY(learner_->comesTo("/wordbooks/browse/" + id));
}

void TestWordbooks::showsChangesByOwner() {
    const QString id = openSubscribed("Cooking with my host family");
    learner_->press("word-card-term");
    QVERIFY(learner_->sees("word-detail-term"));
    server_->rows("delete from wordbookWords where wordbookId = :id", {{"id", id.toStdString()}});
    learner_->press("quelta-header-back");
    QVERIFY(learner_->sees("wordbook-detail-empty"));
}

/// The assistant masters a word while the page is visible.
void TestWordbooks::ownCopySharesProgress() {
    const QString id = openSubscribed("Cooking with my host family");
    auto &wordbooks = learner_->app->session->service<WordbookRepository>();
    resultOf(wordbooks.copy(id, "Kitchen", {}));
    const WordResponse first = resultOf(wordbooks.words(id)).words[0];
    QTRY_COMPARE(learner_->textOf("word-card-term"), first.term);
    resultOf(learner_->app->session->service<WordRepository>().setMastered(first, true));
    QTRY_VERIFY(learner_->textOf("word-card-term") != first.term);
}

void TestWordbooks::turnsToWordsOfWordbook() {
    learner_->app->router.push("/wordbooks/" + filled(2));
    learner_->press("word-card-term");
    learner_->press("word-mastered-button");
    QTRY_VERIFY(!learner_->find("word-next-button")->isEnabled());
    learner_->press("word-mastered-button");
    QVERIFY(learner_->comesTo("/wordbooks/" + idOf("병원에서")));
    QVERIFY(learner_->sees("wordbook-detail-empty"));
}

void TestWordbooks::blocksOwner() {
    const QString one = idOf("드라마에서 들은 마음"), other = idOf("드라마에서 들은 마음 2");
    learner_->press("wordbooks-browse-button");
    QVERIFY(learner_->sees(other));
    learner_->press(one);
    learner_->press("import-block-button");
    // the list must not reload
    server_->injectFault({.path = "/v1/wordbooks/shared", .status = 503});
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->comesTo("/wordbooks/browse"));
    QVERIFY(learner_->sees(idOf("Cooking with my host family")));
    learner_->window.grabWindow();  // the rows are laid out in the next frame
    QVERIFY(!learner_->find(one) && !learner_->find(other));
}

QTEST_MAIN(TestWordbooks)
#include "test_wordbooks.moc"
