#include "devserver/core/edict.h"
#include "devserver/server_user.h"
#include <QtTest>

using namespace std::chrono_literals;
using dev::Json;

static const Json newcomer = {{"email", "mina@example.com"}, {"jlptLevel", 4},
    {"nickname", nullptr}, {"password", "kotoba123"}, {"privacyAgreed", true},
    {"termsAgreed", true}};
static const Json login = {{"email", " Mina@Example.com "}, {"password", "kotoba123"}};

class TestDevserverAccounts : public QObject {
    Q_OBJECT
private slots:
    void signUpVerifySignIn();
    void rejectsInvalidSignUps_data();
    void rejectsInvalidSignUps();
    void eachRefreshCookieWorksOnce();
    void keepsDataOfOlderVersion();
    void keepsMasteredWordsOfOlderVersion();
    void keepsDecksOfOlderVersion();
    void correctsMeaningsOfOlderVersion();
    void upgradeKeepsWordsApartThatSoundAlike();
    void joinsSpellingsOfOlderVersion();
    void continuesAfterFailedCommit();
    void resetLinkWorksOnceAndEndsSessions();
    void newPasswordEndsOtherSessions();
    void limitsMails();
    void emptyClearsAndNullKeeps();
    void injectsFaults();
    void refusesOtherWebPages();
};

static std::string pathOf(const std::string &link, const DevServer &server) {
    return link.substr(server.url().size());
}

void TestDevserverAccounts::signUpVerifySignIn() {
    DevServer server;
    Browser browser(server);
    QCOMPARE(browser.post("/v1/auth/signup", newcomer).status, 200);
    QCOMPARE(browser.post("/v1/auth/signup", newcomer).status, 409);

    const auto early = browser.post("/v1/auth/login", login);
    QCOMPARE(early.status, 403);
    QCOMPARE(early.json()["code"], "EMAIL_NOT_VERIFIED");
    QCOMPARE(
        browser.post("/v1/auth/login", {{"email", newcomer["email"]}, {"password", "kotoba124"}})
            .status,
        401);

    const auto link = pathOf(server.mails().at(0).link, server);
    for (int i = 0; i < 2; ++i) QCOMPARE(browser.get(link).status, 200);  // some mail programs do
    QCOMPARE(browser.post("/v1/auth/login", login).status, 200);
    const auto me = browser.get("/v1/auth/me").json();
    QCOMPARE(me["email"], newcomer["email"]);
    QCOMPARE(me["emailVerified"], true);
    QCOMPARE(me["consentRequired"], false);
    QVERIFY(server.rows("select * from accounts")[0].dump().find("kotoba123") == std::string::npos);

    QCOMPARE(browser.send("DELETE", "/v1/account").status, 204);
    QCOMPARE(browser.get("/v1/auth/me").status, 401);
    QCOMPARE(browser.get(link).status, 410);
}

void TestDevserverAccounts::rejectsInvalidSignUps_data() {
    QTest::addColumn<QString>("field");
    QTest::addColumn<QString>("value");
    QTest::newRow("no address") << "email" << "\"mina\"";
    QTest::newRow("short password") << "password" << "\"kotob12\"";
    QTest::newRow("no digit") << "password" << "\"kotobakotoba\"";
    QTest::newRow("terms refused") << "termsAgreed" << "false";
}

void TestDevserverAccounts::rejectsInvalidSignUps() {
    QFETCH(const QString, field);
    QFETCH(const QString, value);
    DevServer server;
    auto body = newcomer;
    body[field.toStdString()] = Json::parse(value.toStdString());
    const auto answer = Browser(server).post("/v1/auth/signup", body);
    QCOMPARE(answer.status, 400);
    QCOMPARE(answer.json()["errors"].size(), 1u);
    QVERIFY(answer.json()["errors"].contains(field.toStdString()));
    QVERIFY(server.mails().empty());
}

void TestDevserverAccounts::eachRefreshCookieWorksOnce() {
    DevServer server({.accessLifetime = 10min});
    server.addAccount("mina@example.com", "kotoba123");
    Browser browser(server);
    browser.post("/v1/auth/login", login);
    QCOMPARE(browser.get("/v1/auth/me").status, 200);

    server.forward(11min);
    QCOMPARE(browser.get("/v1/auth/me").status, 401);
    auto late = browser, unlucky = browser;
    QCOMPARE(unlucky.post("/v1/auth/refresh").status, 204);  // the answer gets lost
    QCOMPARE(browser.post("/v1/auth/refresh").status, 204);
    QCOMPARE(browser.get("/v1/auth/me").status, 200);
    QCOMPARE(late.post("/v1/auth/refresh").status, 401);

    auto copy = browser;
    QCOMPARE(browser.post("/v1/auth/logout").status, 204);
    QCOMPARE(copy.get("/v1/auth/me").status, 401);
    QCOMPARE(copy.post("/v1/auth/refresh").status, 401);
}

void TestDevserverAccounts::keepsDataOfOlderVersion() {
    const QTemporaryDir folder;
    const std::string file = folder.filePath("data.db").toStdString();
    {
        DevServer server({.data = file});
        server.addAccount("mina@example.com", "kotoba123", 14);
    }
    {
        dev::Database data(file);
        dev::attachDictionary(data);
        data.script(
            "alter table sessions drop column spentHash; alter table words drop column tags; "
            "pragma user_version = 7");
        for (const Json &item : data.rows("select type || ' ' || name as name from sqlite_schema "
                                          "where type in ('trigger', 'view')"))
            data.script("drop " + std::string(item["name"]));
        // what was learnt used to belong to a word
        for (const std::string table : {"progress", "mastered", "reviews"})
            data.script("create table former as select t.*, w.id as wordId from " + table +
                " t join words w on w.userId = t.userId and termId = studyId; alter table former "
                "drop column studyId; "
                "drop table " +
                table + "; alter table former rename to " + table);
        data.script(R"(
            drop table studies;
            create table former as select userId, studyDate, (select json_group_array(key) from json_each(terms)) as wordIds from decks;
            drop table decks;
            alter table former rename to decks;
            alter table reviews drop column word;
            update words set userId = (select id from accounts where nickname <> 'Quelta'), meaning = 'private', meaningKo = null
                where id = (select wordId from reviews limit 1))");
    }
    DevServer server({.data = file});
    Browser browser(server);
    QCOMPARE(browser.post("/v1/auth/login", login).status, 200);
    const Json words = browser.get("/v1/words?limit=1&sort=newest").json();
    QVERIFY(words["totalCount"] > 100);
    QCOMPARE(words["words"][0]["tags"], Json::array());
    QVERIFY(browser.get("/v1/study/due-count").json()["count"] > 3);
    QVERIFY(browser.get("/v1/study/total-reviewed").json()["total"] > 100);
    QVERIFY(
        server.rows(
            "select count(*) as count from deckTerms join words using (termId)")[0]["count"] > 100);
    const Json rated =
        server.rows("select word ->> 'meaning' as meaning from reviews where word is not null");
    QVERIFY(!rated.empty() && rated[0]["meaning"] != "private" && rated[0]["meaning"] != "");
}

/// It remembered each term of a studied word, and moved what was learnt to the last one, or not
/// yet.
void TestDevserverAccounts::keepsMasteredWordsOfOlderVersion() {
    const QTemporaryDir folder;
    const std::string file = folder.filePath("data.db").toStdString();
    DevServer({.data = file}).addAccount("mina@example.com", "kotoba123", 14);
    {
        dev::Database data(file);
        dev::attachDictionary(data);
        for (const Json &item : data.rows("select type || ' ' || name as name from sqlite_schema "
                                          "where type in ('trigger', 'view')"))
            data.script("drop " + std::string(item["name"]));
        data.script(R"(
            create table former as select userId, termId, wordId, 0 as settled, 0 as apart from studies;
            drop table studies; drop table studiedTerms;
            alter table former rename to studies;
            alter table progress rename column studyId to termId;
            alter table reviews rename column studyId to termId;
            alter table mastered rename column studyId to termId;
            delete from mastered;
            create table corrected as select userId, id, termId from words where (userId, termId) not in (select userId, termId from progress)
                and userId = (select userId from progress) limit 1;
            insert into mastered select userId, 'former', createdAt from corrected join words using (userId, id);
            insert into studies select userId, 'former', id, 0, 0 from corrected union all select userId, termId, id, 0, 0 from corrected;
            pragma user_version = 7)");
    }
    DevServer server({.data = file});
    Browser browser(server);
    QCOMPARE(browser.post("/v1/auth/login", login).status, 200);
    QCOMPARE(browser.get("/v1/words?scope=mastered&sort=newest").json()["totalCount"], 1);
    QVERIFY(browser.get("/v1/study/card-state-distribution").json()["review"] > 10);
}

/// A quiz that goes on after the upgrade asks what it would have asked next. The number of a
/// version could be 0, like that of a new file.
void TestDevserverAccounts::keepsDecksOfOlderVersion() {
    const QTemporaryDir folder;
    const std::string file = folder.filePath("data.db").toStdString();
    DevServer({.data = file}).addAccount("mina@example.com", "kotoba123", 60);
    dev::Database data(file);
    const auto decksIn = [](auto &each) {
        return Json(each.rows("select * from decks order by studyDate"));
    };
    const Json before = decksIn(data);
    data.script("pragma user_version = 0");
    DevServer server({.data = file});
    QVERIFY(before.size() > 10);
    QCOMPARE(decksIn(server), before);
    dev::Database former(file + ".before-upgrade");
    QCOMPARE(decksIn(former), before);
}

/// It took コップ for another word in kana.
void TestDevserverAccounts::correctsMeaningsOfOlderVersion() {
    const QTemporaryDir folder;
    const std::string file = folder.filePath("data.db").toStdString();
    DevServer({.data = file}).addAccount("mina@example.com", "kotoba123", 14);
    dev::Database data(file);
    dev::attachDictionary(data);
    data.script(R"(
        update words set dictionaryEntryId = termId where term = 'コップ';
        create temp table rated as select w.id, w.termId from progress p join words w on w.userId = p.userId and termId = studyId limit 2;
        update words set dictionaryEntryId = idOf('コップ', 'コップ'), term = 'コップ', reading = 'コップ', meaning = 'cop, police officer', meaningKo = null
            where id = (select id from rated);
        update progress set studyId = idOf('コップ', 'コップ') where studyId = (select termId from rated);
        pragma user_version = 7)");
    DevServer server({.data = file});
    const auto words = server.rows(R"(
        select meaning, meaningKo, e.term, reviewCount from words w join dictionary.entries e on e.id = dictionaryEntryId
        left join progress p on p.userId = w.userId and studyId = termId where w.term = 'コップ' order by reviewCount)");
    QCOMPARE(words.size(), 2u);
    for (const Json &word : words) {
        QCOMPARE(word["meaning"], "glass");
        QCOMPARE(word["meaningKo"], "컵");
        QCOMPARE(word["term"], "骨杯");
    }
    QVERIFY(words[1]["reviewCount"] > 0);
}

/// The entry of タイ as a spelling of 鯛 has the ID that タイ, a tie, would have by its letters.
void TestDevserverAccounts::upgradeKeepsWordsApartThatSoundAlike() {
    const QTemporaryDir folder;
    const std::string file = folder.filePath("data.db").toStdString();
    const char *const ratings =
        "select term, reviewCount from words w join studies on wordId = w.id join progress using "
        "(userId, studyId) where term in ('鯛', 'タイ') order by term";
    Json before;
    {
        DevServer server({.data = file});
        ServerUser mina(server, "mina@example.com", false);
        for (const auto &[term, reading, meaning, count] :
            {std::tuple("鯛", "たい", "sea bream", 2), {"タイ", "タイ", "necktie", 1}}) {
            const Json entry = server.rows(
                "select id from dictionary.entries where term = :term "
                "and instr(line, :meaning)",
                {{"term", term}, {"meaning", meaning}});
            const Json word = mina.post("/v1/words",
                                      {{"dictionaryEntryId", entry[0]["id"]}, {"term", term},
                                          {"reading", reading}, {"meaning", meaning}})
                                  .json();
            for (int day = 1; day <= count; ++day)
                mina.post("/v1/study/review",
                    rating(word, term + std::to_string(day), 3, "2026-07-0" + std::to_string(day)));
        }
        before = server.rows(ratings);
        QCOMPARE(before.size(), 2u);
    }
    // what was learnt with an older version has the ID of its term
    dev::Database(file).script(R"(
        update progress as p set studyId = (select termId from studies s where (s.userId, s.studyId) = (p.userId, p.studyId));
        update studies set studyId = termId;
        pragma user_version = 7)");
    QCOMPARE(Json(DevServer({.data = file}).rows(ratings)), before);
}

/// It took each spelling for a word of its own.
void TestDevserverAccounts::joinsSpellingsOfOlderVersion() {
    const QTemporaryDir folder;
    const std::string file = folder.filePath("data.db").toStdString();
    DevServer({.data = file}).addAccount("mina@example.com", "kotoba123", 14);
    dev::Database(file).script(R"(
        pragma foreign_keys = off; pragma legacy_alter_table = on;
        create table former as select w.* from words w join accounts a on a.id = userId where a.email like 'mina%' and term = '友達';
        update former set id = 'second', term = '友だち', notes = 'from Jun', rowid = 1000000;
        create table allWords as select * from words union all select * from former;
        update former set id = 'copy', copyOf = 'second', userId = 'jun';
        insert into allWords select * from former;
        update former set term = 'はし', reading = 'はし', notes = null, copyOf = null, id = 'bridge', userId = 'jun', dictionaryEntryId = idOf('橋', 'はし');
        insert into allWords select * from former;
        update former set id = 'chopsticks', userId = (select userId from allWords where id = 'second'), dictionaryEntryId = idOf('箸', 'はし');
        insert into allWords select * from former;
        drop table words;
        alter table allWords rename to words;
        update words set termId = idOf(term, reading);
        update words set notes = 'since May' where term = '友達' and userId = (select userId from former);
        insert into wordbookWords select 'filed', id, 'second', createdAt from wordbooks where userId = (select userId from former) limit 1;
        insert or replace into progress select 'rated', userId, idOf('友だち', 'ともだち'), 2, 0, 5, 2.5, 0, 1, 0, null, 0, createdAt, 99, 1, 1 from former;
        insert into progress select 'kana', userId, idOf('はし', 'はし'), 2, 0, 5, 2.5, 0, 1, 0, null, 0, createdAt, 98, 1, 1 from former;
        pragma user_version = 7)");
    DevServer server({.data = file});
    const Json word = server.rows(R"(
        select term, notes, reviewCount, (select count(*) from wordbookWords where id = 'filed' and wordId = w.id) as filed
        from words w join progress p on p.userId = w.userId and studyId = termId where reviewCount = 99)");
    QCOMPARE(word,
        Json::parse(
            R"([{"term": "友達", "notes": "since May\nfrom Jun", "reviewCount": 99, "filed": 1}])"));
    // the same kana is another word for somebody else
    const Json kana = server.rows(
        "select w.id from words w join progress p on p.userId = w.userId and studyId = termId "
        "where reviewCount = 98");
    QCOMPARE(kana, Json::parse(R"([{"id": "chopsticks"}])"));
    Browser browser(server);
    QCOMPARE(browser.post("/v1/auth/login", login).status, 200);
    QCOMPARE(browser.get("/v1/words/second").json()["term"], "友達");
    QCOMPARE(server
                 .rows("select 1 from words copy join words w on w.id = copy.copyOf where copy.id "
                       "= 'copy' and w.term = '友達'")
                 .size(),
        1u);
}

void TestDevserverAccounts::continuesAfterFailedCommit() {
    dev::Database data(":memory:");
    data.script(
        "create table a (id primary key); "
        "create table b (id references a deferrable initially deferred)");
    const auto refer = [&] { data.rows("insert into b values (1)"); };
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, data.atomically(refer));
    QVERIFY(data.rows("select * from b").empty());
    QVERIFY_THROWS_EXCEPTION(dev::HttpError, data.rows("select now('soon')"));
    data.atomically([&] {
        refer();
        data.rows("insert into a values (1)");
    });
    QCOMPARE(data.rows("select * from b").size(), 1u);
}

void TestDevserverAccounts::resetLinkWorksOnceAndEndsSessions() {
    DevServer server;
    server.addAccount("mina@example.com", "kotoba123");
    Browser browser(server);
    browser.post("/v1/auth/login", login);
    for (int i = 0; i < 2; ++i)
        QCOMPARE(
            browser.post("/v1/auth/password-reset/request", {{"email", "mina@example.com"}}).status,
            200);
    QCOMPARE(
        browser.post("/v1/auth/password-reset/request", {{"email", "nobody@example.com"}}).status,
        200);
    QCOMPARE(server.mails().size(), 2u);

    const auto token = server.mails()[0].link.substr(server.mails()[0].link.find('=') + 1);
    QVERIFY(browser.post("/reset-password", {{"token", token}, {"password", "short1"}})
                .body.find("too weak") != std::string::npos);
    QCOMPARE(browser.post("/reset-password", {{"token", token}, {"password", "atarashii1"}}).status,
        200);
    QCOMPARE(browser.get("/v1/auth/me").status, 401);
    for (const auto &mail : server.mails())
        QCOMPARE(browser.get(pathOf(mail.link, server)).status, 410);
    browser.headers["Accept-Language"] = "ko-KR,ko;q=0.9,en;q=0.8";
    QVERIFY(browser.get("/verify-email").body.find("만료된 링크예요") != std::string::npos);
    browser.headers.clear();
    // a double click sends the same again; another password isn't taken
    for (const auto &[password, status] : {std::pair("atarashii1", 200), {"atarashii2", 410}})
        QCOMPARE(browser.post("/reset-password", {{"token", token}, {"password", password}}).status,
            status);
    QCOMPARE(browser.post("/v1/auth/login", login).status, 401);
    QCOMPARE(
        browser.post("/v1/auth/login", {{"email", "mina@example.com"}, {"password", "atarashii1"}})
            .status,
        200);

    browser.post("/v1/auth/password-reset/request", {{"email", "mina@example.com"}});
    server.forward(2h);
    QCOMPARE(browser.get(pathOf(server.mails().back().link, server)).status, 410);
}

void TestDevserverAccounts::newPasswordEndsOtherSessions() {
    DevServer server;
    server.addAccount("mina@example.com", "kotoba123");
    Browser here(server), lost(server);
    for (Browser *each : {&here, &lost}) each->post("/v1/auth/login", login);
    const Json change = {{"currentPassword", "kotoba123"}, {"newPassword", "atarashii1"}};
    QCOMPARE(here.post("/v1/auth/password", change).status, 200);
    QCOMPARE(here.get("/v1/auth/me").status, 200);
    QCOMPARE(lost.get("/v1/auth/me").status, 401);
    QCOMPARE(lost.post("/v1/auth/refresh", {}).status, 401);
}

void TestDevserverAccounts::limitsMails() {
    DevServer server;
    Browser browser(server);
    browser.post("/v1/auth/signup", newcomer);
    const auto resend = [&] {
        return browser.post("/v1/auth/verify-email/resend", {{"email", "mina@example.com"}}).status;
    };
    for (int i = 0; i < 5; ++i) QCOMPARE(resend(), 200);
    QCOMPARE(resend(), 429);
    server.forward(11min);
    QCOMPARE(resend(), 200);
    QCOMPARE(server.mails().size(), 7u);
}

void TestDevserverAccounts::emptyClearsAndNullKeeps() {
    DevServer server;
    server.addAccount("mina@example.com", "kotoba123");
    Browser browser(server);
    browser.post("/v1/auth/login", login);
    const auto put = [&](const Json &nickname, const Json &level) {
        return browser
            .send("PUT", "/v1/profile",
                {{"jlptLevel", level}, {"nickname", nickname}, {"studyPurpose", nullptr}})
            .json();
    };
    QCOMPARE(put("미나", 1)["nickname"], "미나");
    QCOMPARE(put(nullptr, 2)["nickname"], "미나");
    const auto cleared = put("", nullptr);
    QVERIFY(cleared["nickname"].is_null());
    QCOMPARE(cleared["jlptLevel"], 2);
}

void TestDevserverAccounts::injectsFaults() {
    DevServer server;
    Browser browser(server);
    server.injectFault(
        {.method = "POST", .path = "/v1/auth/signup", .drop = dev::Fault::AfterWork, .times = 1});
    server.injectFault({.path = "/v1/auth/me", .status = 503, .body = "<html>", .times = 2});
    server.injectFault({.path = "/v1/avatars/{id}", .drop = dev::Fault::BeforeWork});
    server.injectFault({.delay = 50ms});

    QCOMPARE(browser.post("/v1/auth/signup", newcomer).status, 0);
    QCOMPARE(browser.post("/v1/auth/signup", newcomer).status, 409);
    for (const int expected : {503, 503, 401})
        QCOMPARE(browser.get("/v1/auth/me").status, expected);
    QCOMPARE(browser.get("/v1/avatars/1").status, 0);
    QElapsedTimer timer;
    timer.start();
    QCOMPARE(browser.get("/v1/profile").status, 401);
    QVERIFY(timer.elapsed() >= 50);
    server.clearFaults();
    QCOMPARE(browser.get("/v1/avatars/1").status, 404);

    QCOMPARE(server.requests("POST", "/v1/auth/signup").size(), 2u);
    QCOMPARE(server.requests("POST", "/v1/auth/signup")[0].json(), newcomer);
}

void TestDevserverAccounts::refusesOtherWebPages() {
    DevServer server;
    Browser browser(server);
    for (const auto &[origin, status] :
        {std::pair(std::string("https://example.com"), 403), {"null", 403}, {server.url(), 204}}) {
        browser.headers["Origin"] = origin;
        QCOMPARE(browser.post("/clock", {{"seconds", 60}}).status, status);
    }
}

QTEST_GUILESS_MAIN(TestDevserverAccounts)
#include "test_devserver_accounts.moc"
