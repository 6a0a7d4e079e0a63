#include "devserver/server_user.h"
#include <QtTest>

using namespace std::chrono_literals;

class TestDevserverOperations : public QObject {
    Q_OBJECT
private slots:
    void allReadsRespond_data();
    void allReadsRespond();
    void rejectsInvalidInput();
    void pagesReportHistory();
    void restoresArchivedConversation();
    void archiveReportsChanges();
    void createsAccountForSocialIdentity();
};

/// Fields that the application requires in each response. It rejects missing and null ones.
void TestDevserverOperations::allReadsRespond_data() {
    QTest::addColumn<QString>("keys");
    const auto row = [](const char *path, const char *keys) { QTest::newRow(path) << keys; };
    row("/v1/auth/me",
        "appleLinked consentRequired email emailVerified googleLinked id passwordSet");
    row("/v1/words?limit=3&scope=active&sort=random&offset=0&locale=en", "totalCount words");
    row("/v1/words/search?q=to&locale=en", "totalCount words");
    row("/v1/words/WORD?locale=en",
        "createdAt dictionaryEntryId id leech mastered meaning priority reading tags term "
        "updatedAt userId");
    row("/v1/words/WORD/wordbooks", "wordbooks");
    row("/v1/wordbooks/BOOK",
        "createdAt id importCount name shared system tags updatedAt userId wordCount");
    row("/v1/wordbooks/BOOK/words?limit=30&sort=newest&offset=0&locale=ko", "totalCount words");
    row("/v1/wordbooks/subscribed", "wordbooks");
    row("/v1/study/progress/WORD",
        "cardState consecutiveEasyCount difficulty easeFactor elapsedDays id intervalDays lapses "
        "learningSteps "
        "nextReview reviewCount scheduledDays stability userId wordId");
    row("/v1/study/settings",
        "cardDirection cardMixMode exampleQuizEnabled exampleQuizRatio followUpHours "
        "leechThreshold maxReviewsPerDay "
        "newCardOrder newCardRatio newMixMode newPerDay notificationEnabled notificationHour "
        "notificationMinute sessionSize "
        "timeLimitSeconds unavailableWordbookIds userId wordbookIds writingQuizEnabled "
        "writingQuizRatio");
    row("/v1/study/streak", "streakDays");
    row("/v1/study/card-state-distribution", "learning new relearning review");
    row("/v1/study/daily-stats?days=30", "stats");
    row("/v1/study/history?limit=30", "days");
    row("/v1/study/history/DAY?locale=en", "cards masteredInSessionCount newCount studyDate");
    row("/v1/study/achievements", "achievements");
    row("/v1/dictionary-entries/ENTRY/siblings?locale=ko", "siblings");
    row("/v1/dictionary-entries/ENTRY/idioms", "idioms");
    row("/v1/dictionary-entries/ENTRY/examples", "examples");
    row("/v1/kanji?c=%E9%A3%9F&locale=en", "character readings source strokeCount jlptLevel");
    row("/v1/grammar?limit=50&offset=0&level=5", "items totalCount");
    row("/v1/grammar/levels", "levels");
    row("/v1/grammar/GRAMMAR",
        "examples formation formationKo id jlptLevel longExplanation longExplanationKo "
        "shortExplanation shortExplanationKo "
        "slug source title titleKo");
    row("/v1/idioms?limit=10&offset=0&type=kotowaza&query=木", "idioms totalCount");
    row("/v1/survey", "activeDays answered");
    row("/v1/ai/archive/info", "consentAccepted exists sessionCount writesEnabled");
    row("/v1/ai/backup/info", "exists sessionCount");
    row("/v1/ai/quiz-sessions?limit=10", "sessions");
    row("/v1/ai/quiz-mistakes?limit=2&offset=0", "mistakes nextOffset");
}

void TestDevserverOperations::allReadsRespond() {
    QFETCH(const QString, keys);
    DevServer server;
    ServerUser mina(server);
    const auto word = server.rows(
        "select id, dictionaryEntryId from words where term = '雨' and termId in (select studyId "
        "from progress)")[0];
    const auto grammar = server.rows("select id from grammar")[0],
               book = server.rows("select id from wordbooks where not system")[0];
    QString path = QTest::currentDataTag();
    path = QUrl(path).toEncoded();
    const auto day = server.rows("select max(studyDate) as day from reviews")[0];
    for (const auto &[name, id] :
        {std::pair{"WORD", word["id"]}, {"ENTRY", word["dictionaryEntryId"]}, {"DAY", day["day"]},
            {"GRAMMAR", grammar["id"]}, {"BOOK", book["id"]}})
        path.replace(name, QString::fromStdString(id));

    const auto page = mina.get(path.toStdString());
    QCOMPARE(page.status, 200);
    const auto answer = page.json();
    const QStringList mayBeEmpty = {"answered", "tags", "unavailableWordbookIds", "wordbookIds"};
    for (const auto &key : keys.split(' ')) {
        const auto value = answer.value(key.toStdString(), Json());
        QVERIFY2(!value.is_null(), qPrintable(key));
        QVERIFY2(!value.is_array() || !value.empty() || mayBeEmpty.contains(key), qPrintable(key));
    }
}

void TestDevserverOperations::rejectsInvalidInput() {
    DevServer server;
    ServerUser mina(server);
    const auto word = "/v1/words/" +
        server.rows("select id from words join studies on wordId = id")[0]["id"].get<std::string>();
    const struct {
        const char *method;
        std::string path;
        Json body;
    } requests[] = {
        {"PUT", "/v1/survey/soon", {{"comment", "Fine"}}},
        {"GET", "/v1/feedback/history?limit=many", nullptr},
        {"POST", "/v1/dictionary/segment", {{"lines", 5}}},
        {"POST", "/v1/study/quiz-deck", {{"studyDate", "2026-07-01"}, {"wordIds", "all"}}},
        {"PATCH", "/v1/study/settings", {{"wordbookIds", "all"}}},
        {"PATCH", word, {{"tags", "pets"}}},
    };
    for (const auto &request : requests)
        QVERIFY2(mina.send(request.method, request.path, request.body).status == 400,
            request.path.c_str());
    QCOMPARE(mina.get(word).status, 200);
}

void TestDevserverOperations::pagesReportHistory() {
    DevServer server;
    ServerUser mina(server);
    const auto wordbook =
        server.rows("select id from wordbooks where name = 'JLPT N1'")[0]["id"].get<std::string>();
    mina.post("/v1/feedback", {{"category", "quiz"}, {"message", "More cards"}});
    mina.post("/v1/dictionary/word-requests", {{"term", "ほげ"}});
    mina.post("/v1/wordbooks/" + wordbook + "/report", {{"reason", "Misspelt"}});
    mina.post("/v1/dictionary/error-reports",
        {{"detail", "kanji_reading"}, {"kanjiCharacter", "食"}, {"note", "ジキ"},
            {"subjectKind", "kanji"}});
    mina.send("PUT", "/v1/survey/3", {{"comment", "Fine"}, {"satQuiz", 5}});

    Json kinds = Json::array();
    std::string before;
    do {
        const auto page = mina.get("/v1/feedback/history?limit=2" + before).json();
        for (const auto &item : page["items"]) kinds.push_back(item["kind"]);
        before =
            page["nextCursor"].is_null() ? "" : "&before=" + page["nextCursor"].get<std::string>();
    } while (!before.empty());
    QCOMPARE(kinds, Json({"survey", "dictionary", "wordbook", "word_request", "app_feedback"}));
    QCOMPARE(mina.get("/v1/feedback/history?limit=20&q=misspelt").json()["items"][0]["subject"],
        "JLPT N1");
    QCOMPARE(mina.get("/v1/feedback/history?limit=20&kind=survey").json()["items"].size(), 1u);
}

void TestDevserverOperations::restoresArchivedConversation() {
    DevServer server;
    ServerUser mina(server);
    const auto generation =
        mina.post("/v1/ai/archive/consent", {{"version", 2}}).json()["generation"];
    const auto upload = [&](const std::string &id, const Json &expected) {
        return mina
            .post("/v1/ai/archive/uploads",
                {{"expectedRevision", expected}, {"generation", generation}, {"messageCount", 2},
                    {"metadataJson", "{}"}, {"partCount", 2}, {"sessionKey", "general"},
                    {"uploadId", id}})
            .status;
    };
    const auto put = [&](const char *part, const char *text) {
        return mina
            .send("PUT", std::string("/v1/ai/archive/uploads/u1/parts/") + part,
                {{"generation", generation}, {"messagesJson", text}})
            .status;
    };
    const auto commit = [&](const std::string &id = "u1") {
        return mina.post("/v1/ai/archive/uploads/" + id + "/commit", {{"generation", generation}});
    };
    QCOMPARE(upload("u1", "unknown"), 409);
    QCOMPARE(upload("u1", nullptr), 200);
    QCOMPARE(put("0", "[1]"), 204);
    QCOMPARE(commit().status, 400);
    QCOMPARE(put("1", "[2]"), 204);
    QCOMPARE(upload("u0", nullptr), 200);
    const auto info = commit().json();
    QCOMPARE(commit("u0").status, 409);
    QCOMPARE(server.rows("select uploadId from aiUploads").size(), 1u);
    QCOMPARE(upload("u1", nullptr), 200);
    QCOMPARE(commit().json(), info);
    QCOMPARE(upload("u2", nullptr), 409);

    const auto query = "generation=" + generation.get<std::string>() +
        "&revision=" + info["revision"].get<std::string>();
    const Json session =
        mina.get("/v1/ai/archive/sessions?limit=20&" + query).json()["sessions"][0];
    QCOMPARE(mina.get("/v1/ai/archive/session/parts?part=1&sessionKey=general&generation=" +
                     generation.get<std::string>() +
                     "&revision=" + session["revision"].get<std::string>())
                 .json()["messagesJson"],
        "[2]");
    for (int i = 0; i < 2; ++i)
        QCOMPARE(mina.send("DELETE", "/v1/ai/archive?requestId=d1&" + query).status, 204);
    QCOMPARE(mina.get("/v1/ai/archive/info").json()["exists"], false);
}

void TestDevserverOperations::archiveReportsChanges() {
    DevServer server;
    ServerUser mina(server);
    const auto info = mina.post("/v1/ai/archive/consent", {{"version", 2}}).json();
    const std::string generation = info["generation"], revision = info["revision"];
    const auto since = "/v1/ai/archive/changes?generation=" + generation + "&revision=" + revision;
    QElapsedTimer timer;
    timer.start();
    const std::unique_ptr<QThread> other(QThread::create([&] {
        QThread::msleep(300);
        server.rows("update aiArchives set revision = 'new'");
    }));
    other->start();
    QCOMPARE(mina.get(since).json()["revision"], "new");
    QVERIFY(timer.elapsed() >= 300);
    other->wait();
}

void TestDevserverOperations::createsAccountForSocialIdentity() {
    DevServer server;
    ServerUser mina(server);
    Browser jun(server);
    server.rows("insert into identityTokens values ('google', 'token', 'jun', 'jun@example.com')");
    QCOMPARE(jun.post("/v1/auth/google/signin", {{"idToken", "forged"}}).status, 401);
    QCOMPARE(
        jun.post("/v1/auth/google/signin", {{"idToken", "token"}}).json()["consentRequired"], true);
    QCOMPARE(jun.post("/v1/account/consent/terms").status, 200);
    QCOMPARE(jun.get("/v1/auth/me").json()["consentRequired"], false);
    const auto link = [&](const char *password) {
        return mina
            .post("/v1/profile/google-link", {{"currentPassword", password}, {"idToken", "token"}})
            .json()["code"];
    };
    QCOMPARE(link("wrong"), "INVALID_CURRENT_PASSWORD");
    QCOMPARE(link("kotoba123"), "GOOGLE_ACCOUNT_IN_USE");
}

QTEST_GUILESS_MAIN(TestDevserverOperations)
#include "test_devserver_operations.moc"
