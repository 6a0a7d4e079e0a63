#include "devserver/browser.h"
#include <QtTest>

using namespace std::chrono_literals;
using dev::Json;

class TestDevserverStudy : public QObject {
    Q_OBJECT
private slots:
    void ratingCountsOnceAndIsCorrectedByRevision();
    void lateRatingKeepsSchedule();
    void ratingFromBeforeResetIsRefused_data();
    void ratingFromBeforeResetIsRefused();
    void devicesRateCardOnce();
    void twoEasyRatingsMasterWord();
    void flagsWordForgottenOftenEnough();
    void studyDayStartsAtReminder();
    void deckOfDayIsFixed();
    void shortDeckIsFilledWithNewWords();
    void asksWordsOnTheirStudyDay();
    void pastDaysKeepTheirGoal();
    void restEndsNoStreak_data();
    void restEndsNoStreak();
    void changedFilterKeepsStreak_data();
    void changedFilterKeepsStreak();
    void datesResponsesByItsClock();
    void demoDataIsDeterministic();
    void translatesBuiltInWordbooks();
    void subscribedWordbookAddsWords();
    void copiesContinueQuizOfTheirOriginals();
    void openQuizRatesWordsAsTheyWereAsked_data();
    void openQuizRatesWordsAsTheyWereAsked();
    void sameTermIsOneWord();
    void tellsWordsOfSameWritingApart();
    void wordbookShowsWordsOfItsOwner();
    void teachersWordComesBeforeBuiltInOne();
    void quizLeavesOutHiddenWordbook();
    void historyKeepsWordsOfOthersAsTheyWere();
    void historyTranslatesWithdrawnWords();
    void filedWordsStay_data();
    void filedWordsStay();
    void learnersSeeOnlyTheirOwnData();
    void changesWord();
    void dictionaryMeaningsServeBothLanguages_data();
    void dictionaryMeaningsServeBothLanguages();
    void textsOfOthersAreReadable_data();
    void textsOfOthersAreReadable();
    void correctedReadingChoosesItsEntry();
    void correctionKeepsWhatOthersLearnt();
    void unchangedCopiesAreCorrected_data();
    void unchangedCopiesAreCorrected();
    void copiesKeepTheirLanguage();
    void copyWithOtherReadingKeepsShownMeaning();
    void masteredWordsAreNotNew();
    void hiddenCorrectionKeepsWhatOthersLearnt_data();
    void hiddenCorrectionKeepsWhatOthersLearnt();
    void hiddenCorrectionReachesCopies_data() { hiddenCorrectionKeepsWhatOthersLearnt_data(); }
    void hiddenCorrectionReachesCopies();
    void correctionKeepsBetterLearntWord();
    void copiesBelongToLearner();
    void countsSegmentsInUtf16();
    void segmentsRealTexts();
    void findsDictionaryWords_data();
    void findsDictionaryWords();
    void everydayWordsAreEasy();
    void spellingsOfOneWordAreFoundOnce();
    void knowsWordInKanaAndKanji();
    void refusesOnlyWordsThatLearnerHas_data();
    void refusesOnlyWordsThatLearnerHas();
};

struct Learner : Browser {
    explicit Learner(DevServer &server, const std::string &email = "mina@example.com",
        bool studied = true, int days = 14)
        : Browser(server) {
        server.addAccount(email, "kotoba123", days);
        post("/v1/auth/login", {{"email", email}, {"password", "kotoba123"}});
        if (!studied)
            server.rows(
                "delete from words where userId = (select id from accounts where email = :email)",
                {{"email", email}});
        if (!studied) server.rows("delete from subscriptions");
    }
    Json read(const std::string &path) { return get(path).json(); }
    Json ownWord() {
        return read("/v1/wordbooks/" +
            read("/v1/wordbooks")["wordbooks"][0]["id"].get<std::string>() +
            "/words?locale=en")["words"][0];
    }
    Json add(const std::string &term, const std::string &reading, const std::string &meaning) {
        return post("/v1/words",
            {{"dictionaryEntryId", term}, {"term", term}, {"reading", reading},
                {"meaning", meaning}})
            .json();
    }
    /// Puts a word into a new shared wordbook, and returns the path of that.
    std::string share(const Json &word) {
        const auto book =
            post("/v1/wordbooks", {{"name", word["reading"]}, {"shared", true}}).json();
        const auto path = "/v1/wordbooks/" + book["id"].get<std::string>();
        post(path + "/words", {{"wordId", word["id"]}});
        return path;
    }
    /// Subscribes to a wordbook with a single word, and copies it. Returns the ID of that copy.
    std::string subscribeAndCopy(const std::string &book) {
        post(book + "/subscribe");
        post(book + "/copy", {{"name", "copy"}});
        return words()[0]["id"];
    }
    /// Copies a wordbook with a single word, and makes that one the learner's own. Returns its ID.
    std::string copyAndChange(const std::string &book) {
        post(book + "/copy", {{"name", "Mine"}});
        const std::string copy = words()[0]["id"];
        send("PATCH", "/v1/words/" + copy, {{"meaning", "mine"}});
        return copy;
    }
    Json words() { return read("/v1/words?limit=1000&sort=newest")["words"]; }
    Json anyWord() { return read("/v1/study/new-pool?count=1&locale=en")["words"][0]; }
};

static Json rating(
    const Json &word, const std::string &id, int quality, const std::string &day = "2026-07-01") {
    return {{"cardState", 1}, {"cardType", "word"}, {"difficulty", 5.5}, {"easeFactor", 2.5},
        {"elapsedDays", 0}, {"intervalDays", 0.0}, {"lapses", 0}, {"learningSteps", 1},
        {"nextReview", "2030-01-01T00:00:00.000Z"}, {"quality", quality}, {"reviewId", id},
        {"scheduledDays", 0}, {"snapshot", nullptr}, {"stability", quality * 1.5},
        {"studyDate", day}, {"wordId", word["id"]}};
}

void TestDevserverStudy::ratingCountsOnceAndIsCorrectedByRevision() {
    DevServer server;
    Learner mina(server);
    const auto word = mina.add("辞典", "じてん", "dictionary");
    const int before = mina.read("/v1/study/total-reviewed")["total"];
    const auto first = mina.post("/v1/study/review", rating(word, "r1", 3)).json();
    QCOMPARE(first["revision"], 1);
    QCOMPARE(mina.post("/v1/study/review", rating(word, "r1", 3)).json(), first);
    QCOMPARE(mina.read("/v1/study/total-reviewed")["total"], before + 1);

    const Json correction = {{"expectedRevision", 1}, {"review", rating(word, "r1", 1)}};
    const auto corrected = mina.send("PATCH", "/v1/study/review/r1", correction).json();
    QCOMPARE(corrected["revision"], 2);
    QCOMPARE(corrected["progress"]["stability"], 1.5);
    QCOMPARE(corrected["progress"]["reviewCount"], 1);
    QCOMPARE(mina.send("PATCH", "/v1/study/review/r1", correction).status, 409);
    QCOMPARE(mina.read("/v1/study/history/2026-07-01?locale=en")["cards"][0]["quality"], 1);
    mina.send("DELETE", "/v1/words/" + word["id"].get<std::string>());
    QCOMPARE(mina.post("/v1/study/review", rating(word, "r1", 3)).status, 404);
    QCOMPARE(mina.read("/v1/study/history/2026-07-01?locale=en"),
        Json({{"cards", Json::array()}, {"masteredInSessionCount", 0}, {"newCount", 0},
            {"studyDate", "2026-07-01"}}));
    QCOMPARE(mina.read("/v1/study/total-reviewed")["total"], before);
    for (const auto &day : Json(mina.read("/v1/study/daily-stats?days=1000")["stats"]))
        QVERIFY(day["statDate"] != "2026-07-01");
}

/// Another device was offline for a week.
void TestDevserverStudy::lateRatingKeepsSchedule() {
    DevServer server;
    Learner mina(server);
    const auto word = mina.anyWord();
    const auto now = mina.post("/v1/study/review", rating(word, "r1", 1)).json();
    auto late = rating(word, "r2", 3, "2026-01-01");
    late["nextReview"] = "2026-01-08T00:00:00.000Z";
    late["scheduledDays"] = 7;
    QCOMPARE(mina.post("/v1/study/review", late).json()["progress"], now["progress"]);
    QCOMPARE(mina.read("/v1/study/history/2026-01-01?locale=en")["cards"].size(), 1u);
}

void TestDevserverStudy::ratingFromBeforeResetIsRefused_data() {
    QTest::addColumn<int>("cardState");
    QTest::addColumn<int>("step");
    QTest::addColumn<int>("quality");
    QTest::addColumn<std::chrono::seconds>("wait");
    QTest::newRow("forgotten at first") << 1 << 0 << 1 << 60s;
    QTest::newRow("hard at first") << 1 << 0 << 2 << 330s;
    QTest::newRow("almost learnt") << 1 << 1 << 3 << 600s;
    QTest::newRow("learnt") << 2 << 0 << 3 << std::chrono::seconds(7 * 24h);
    QTest::newRow("forgotten") << 3 << 0 << 1 << 600s;
    QTest::newRow("hard again") << 3 << 0 << 2 << 900s;
}

/// Another device was offline for a while.
void TestDevserverStudy::ratingFromBeforeResetIsRefused() {
    QFETCH(int, cardState);
    QFETCH(int, step);
    QFETCH(int, quality);
    QFETCH(std::chrono::seconds, wait);
    DevServer server;
    Learner mina(server);
    const auto given = [&](std::chrono::seconds before) {
        auto made = rating(mina.anyWord(), "r" + std::to_string(before.count()), quality);
        const QDateTime next = QDateTime::currentDateTimeUtc().addDuration(wait - before);
        made.update({{"cardState", cardState}, {"learningSteps", step},
            {"nextReview", next.toString(Qt::ISODateWithMs).toStdString()},
            {"scheduledDays", wait / 24h}});
        return mina.post("/v1/study/review", made).status;
    };
    mina.post("/v1/study/reset");
    QCOMPARE(given(6min), 409);
    QCOMPARE(mina.read("/v1/study/total-reviewed")["total"], 0);
    QCOMPARE(given(4min), 200);  // by a clock that is slow
    const std::string at = server.rows("select lastReviewedAt from progress")[0]["lastReviewedAt"];
    const auto since = QDateTime::fromString(at.c_str(), Qt::ISODateWithMs)
                           .secsTo(QDateTime::currentDateTimeUtc());
    QVERIFY2(since >= 239 && since < 270, at.c_str());
}

/// Both have the card open at the same moment.
void TestDevserverStudy::devicesRateCardOnce() {
    DevServer server;
    Learner mina(server);
    const auto word = mina.anyWord();
    const auto first = mina.post("/v1/study/review", rating(word, "r1", 1)).json();
    QCOMPARE(mina.post("/v1/study/review", rating(word, "r2", 4)).json(), first);
    QCOMPARE(mina.read("/v1/study/history/2026-07-01")["cards"].size(), 1u);
}

void TestDevserverStudy::twoEasyRatingsMasterWord() {
    DevServer server;
    Learner mina(server);
    const auto word = mina.anyWord();
    const auto path = "/v1/words/" + word["id"].get<std::string>();
    QCOMPARE(mina.post("/v1/study/review", rating(word, "r1", 4)).json()["autoMastered"], false);
    const Json second = rating(word, "r2", 4, "2026-07-02");
    QCOMPARE(mina.post("/v1/study/review", second).json()["autoMastered"], true);
    QCOMPARE(mina.read(path)["mastered"], true);
    const auto correct = [&](const std::string &id, int quality) {
        return mina.send("PATCH", "/v1/study/review/" + id,
            {{"expectedRevision", 1}, {"review", rating(word, id, quality)}});
    };
    QCOMPARE(correct("r1", 1).status, 409);
    QCOMPARE(correct("r2", 3).json()["autoMastered"], false);
    QCOMPARE(mina.read(path)["mastered"], false);
}

/// A word that is never remembered twice in a row stays in the learning state.
void TestDevserverStudy::flagsWordForgottenOftenEnough() {
    DevServer server;
    Learner mina(server);
    mina.send("PATCH", "/v1/study/settings", {{"leechThreshold", 3}});
    const auto word = mina.anyWord();
    QByteArray flags;
    for (const int quality : {1, 3, 1, 3, 1, 1, 4, 4}) {
        const std::string day = "2026-07-0" + std::to_string(flags.size() + 1);
        mina.post("/v1/study/review", rating(word, day, quality, day));
        const Json now = mina.read("/v1/words/" + word["id"].get<std::string>());
        flags += now["leech"] == true ? 'x' : '-';
    }
    QCOMPARE(flags, "-----xx-");
}

void TestDevserverStudy::studyDayStartsAtReminder() {
    DevServer server;
    Learner mina(server);
    const auto korea = QDateTime::currentDateTimeUtc().addSecs(9 * 3600);
    const auto studyDay = [&](int minutes) {
        mina.send("PATCH", "/v1/study/settings",
            {{"notificationHour", minutes / 60}, {"notificationMinute", minutes % 60}});
        return QString::fromStdString(mina.read("/v1/study/quiz-deck?locale=ko")["studyDate"]);
    };
    const int now = korea.time().hour() * 60 + korea.time().minute();
    QCOMPARE(studyDay(now), korea.toString("yyyy-MM-dd"));
    QCOMPARE(
        studyDay((now + 2) % 1440), korea.addDays(now + 2 < 1440 ? -1 : 0).toString("yyyy-MM-dd"));
}

void TestDevserverStudy::deckOfDayIsFixed() {
    DevServer server;
    Learner mina(server);
    const auto due = mina.read("/v1/study/due?limit=3&locale=ko")["cards"];
    QCOMPARE(due.size(), 3u);
    QVERIFY(mina.read("/v1/study/due-count")["count"] > 3);
    mina.send("PATCH", "/v1/study/settings", {{"sessionSize", 2}});
    const Json empty = mina.read("/v1/study/quiz-deck?locale=ko");
    QCOMPARE(empty["initialized"], false);
    const auto choose = [&](const Json &ids) {
        return mina
            .post("/v1/study/quiz-deck?locale=ko",
                {{"studyDate", empty["studyDate"]}, {"wordIds", ids}})
            .json();
    };
    const Json ids = {due[2]["word"]["id"], due[0]["word"]["id"]};
    QCOMPARE(choose(ids)["initialized"], true);
    choose({due[1]["word"]["id"]});

    auto done = rating(due[0]["word"], "r1", 3);
    done["studyDate"] = empty["studyDate"];
    mina.post("/v1/study/review", done);
    const auto deck = mina.read("/v1/study/quiz-deck?locale=ko");
    QCOMPARE(deck["cards"].size(), 2u);
    QCOMPARE(deck["cards"][0]["word"]["id"], ids[0]);
    QCOMPARE(deck["completedWordIds"], Json::array({ids[1]}));
    server.forward(24h);
    QCOMPARE(mina.post("/v1/auth/refresh").status, 204);
    QCOMPARE(mina.read("/v1/study/quiz-deck?locale=ko")["initialized"], false);
}

void TestDevserverStudy::shortDeckIsFilledWithNewWords() {
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    const auto add = [&](const char *term) {
        return mina
            .post("/v1/words?locale=ko",
                {{"dictionaryEntryId", term}, {"term", term}, {"reading", term}, {"meaning", term}})
            .json()["id"];
    };
    const auto deck = [&] { return mina.read("/v1/study/quiz-deck?locale=ko"); };
    const auto choose = [&](const Json &ids) {
        return mina
            .post("/v1/study/quiz-deck?locale=ko",
                {{"studyDate", deck()["studyDate"]}, {"wordIds", ids}})
            .json();
    };
    QCOMPARE(choose(Json::array())["initialized"], false);
    const auto first = add("一"), second = add("二");
    QCOMPARE(choose({first, second})["initialized"], true);
    const auto third = add("三");
    QCOMPARE(deck()["initialized"], false);
    QCOMPARE(choose({third, first})["cards"].size(), 3u);
    QCOMPARE(deck()["initialized"], true);
    mina.send("PATCH", "/v1/study/settings", {{"sessionSize", 4}});
    QCOMPARE(choose({add("四"), add("五")})["cards"].size(), 4u);

    // others replace the removed ones, for example after unsubscribing from a wordbook
    mina.send("DELETE", "/v1/words/" + std::string(second));
    QCOMPARE(deck()["initialized"], false);
    QCOMPARE(choose(Json::array({add("六")}))["cards"].size(), 4u);
}

/// Whatever the hour of the last rating. Words that are being learnt come first.
void TestDevserverStudy::asksWordsOnTheirStudyDay() {
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    const auto add = [&](const std::string &term, int state, const char *due) {
        const Json word = mina.add(term, term, term);
        mina.post("/v1/study/review", rating(word, term, 3));
        server.rows(
            "update progress set cardState = :state, nextReview = strftime('%Y-%m-%dT%H:%M:%fZ', "
            "'now', 'start of day', :due) where termId = (select termId from words where id = :id)",
            {{"state", state}, {"due", due}, {"id", word["id"]}});
        return word;
    };
    const auto due = [&] {
        std::string terms;
        const Json cards = mina.read("/v1/study/due?locale=en")["cards"];
        for (const Json &card : cards) terms += card["word"]["term"];
        return mina.read("/v1/study/due-count")["count"] == cards.size() ? terms : "miscounted";
    };
    const Json first = add("一", 2, "-9 days");
    const Json day = mina.read("/v1/study/quiz-deck")["studyDate"];
    mina.post("/v1/study/quiz-deck", {{"studyDate", day}, {"wordIds", {first["id"]}}});
    add("二", 2, "+1 days");
    QCOMPARE(due(), "一");
    QCOMPARE(mina.read("/v1/study/quiz-deck")["initialized"], true);
    add("三", 2, "+1439 minutes");
    add("四", 3, "-1 days");
    QCOMPARE(due(), "四一三");
    QCOMPARE(mina.read("/v1/study/quiz-deck")["initialized"], false);
    mina.post("/v1/study/review", rating(first, "today", 1, day));
    QCOMPARE(due(), "四三");
}

/// Fewer cards per day don't make up for what was missed.
void TestDevserverStudy::pastDaysKeepTheirGoal() {
    DevServer server;
    Learner mina(server);
    const auto isUnlocked = [&] {
        return !server.rows("select 1 from achievements where type = 'daily_goal_streak_7'")
                    .empty();
    };
    const auto word = mina.anyWord();
    server.rows("update decks set goal = 1000");
    mina.send("PATCH", "/v1/study/settings", {{"sessionSize", 1}});
    mina.post("/v1/study/review", rating(word, "r1", 3));
    QVERIFY(!isUnlocked());
    server.rows("update decks set goal = 1");
    mina.post("/v1/study/review", rating(word, "r2", 3, "2026-07-02"));
    QVERIFY(isUnlocked());
}

void TestDevserverStudy::restEndsNoStreak_data() {
    QTest::addColumn<QByteArray>("due");
    QTest::addColumn<QByteArray>("added");  // another word
    QTest::addColumn<int>("streak");
    QTest::newRow("due today") << QByteArray("+0 days") << QByteArray("+0 days") << 1;
    QTest::newRow("due later") << QByteArray("+3 days") << QByteArray("+0 days") << 1;
    QTest::newRow("due yesterday") << QByteArray("-1 days") << QByteArray("+0 days") << 0;
    QTest::newRow("a new word yesterday") << QByteArray("+3 days") << QByteArray("-1 days") << 0;
}

/// The learner has studied 4 days ago, and nothing was due since.
void TestDevserverStudy::restEndsNoStreak() {
    QFETCH(const QByteArray, due);
    QFETCH(const QByteArray, added);
    QFETCH(const int, streak);
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    mina.post("/v1/study/reset");
    const Json word = mina.add("一", "いち", "one"), other = mina.add("二", "に", "two");
    const auto day = [](int ago) {
        return QDateTime::currentDateTimeUtc().addDays(-ago).toString("yyyy-MM-dd").toStdString();
    };
    const auto read = [&] { return mina.read("/v1/study/streak")["streakDays"]; };
    mina.post("/v1/study/review", rating(word, "r1", 3, day(4)));
    const char *const time = "strftime('%Y-%m-%dT%H:%M:%fZ', 'now', 'start of day', :in)";
    server.rows(std::string("update progress set nextReview = ") + time, {{"in", due}});
    server.rows(std::string("update words set createdAt = ") + time + " where id = :id",
        {{"in", added}, {"id", other["id"]}});
    QCOMPARE(read(), streak);
    mina.post("/v1/study/review", rating(other, "r2", 3, day(0)));
    QCOMPARE(read(), streak + 1);
    server.rows("update progress set nextReview = '2020-01-01T00:00:00.000Z'");
    QCOMPARE(read(), streak + 1);
}

void TestDevserverStudy::changedFilterKeepsStreak_data() {
    QTest::addColumn<int>("before");
    QTest::addColumn<int>("after");
    QTest::addColumn<int>("streak");
    QTest::newRow("had nothing to study") << 1 << 0 << 1;
    QTest::newRow("had a word to study") << 0 << 1 << 0;
}

/// The learner has studied 2 days ago. Since then there was only a word of another level.
void TestDevserverStudy::changedFilterKeepsStreak() {
    QFETCH(const int, before);
    QFETCH(const int, after);
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    mina.post("/v1/study/reset");
    const Json word = mina.add("一", "いち", "one"), other = mina.add("二", "に", "two");
    const auto filter = [&](int level) {
        mina.send("PATCH", "/v1/study/settings", {{"jlptFilter", level}});
    };
    filter(before);
    const auto day = QDateTime::currentDateTimeUtc().addDays(-2).toString("yyyy-MM-dd");
    mina.post("/v1/study/review", rating(word, "r1", 3, day.toStdString()));
    server.rows("update progress set nextReview = '2100-01-01T00:00:00.000Z'");
    server.rows(
        "update words set jlptLevel = 5, createdAt = '2020-01-01T00:00:00.000Z' where id = :id",
        {{"id", other["id"]}});
    filter(after);
    QTEST(int(mina.read("/v1/study/streak")["streakDays"]), "streak");
}

/// The application sets its clock by the header.
void TestDevserverStudy::datesResponsesByItsClock() {
    DevServer server;
    Learner mina(server);
    server.forward(24h * 40);
    const auto told = QDateTime::fromString(
        mina.get("/v1/study/streak").date.replace("GMT", "+0000"), Qt::RFC2822Date);
    QCOMPARE(told.date(), QDateTime::currentDateTimeUtc().addDays(40).date());
}

/// Tests and screenshots rely on its data, regardless of the day.
void TestDevserverStudy::demoDataIsDeterministic() {
    const auto past = [](std::chrono::hours later) {
        DevServer server;
        server.forward(later);
        Learner demo(server, "demo@example.com", true, 400);
        Json all = {{"words", demo.read("/v1/words?limit=1&sort=newest")["totalCount"]},
            {"due", demo.read("/v1/study/due-count")["count"]},
            {"streak", demo.read("/v1/study/streak")["streakDays"]},
            {"reports", demo.read("/v1/feedback/history?limit=20")["items"].size()},
            {"days", demo.read("/v1/study/daily-stats?days=400")["stats"]}};
        for (auto &day : all["days"]) day.erase("statDate");
        return all;
    };
    const auto today = past(0h);
    QCOMPARE(past(31h), today);
    QVERIFY(today["words"] > 2900);
    QVERIFY2(today["due"] >= 30 && today["due"] <= 60, today["due"].dump().c_str());
    QVERIFY2(today["streak"] == 23 && today["days"].size() > 350, today["streak"].dump().c_str());
}

void TestDevserverStudy::translatesBuiltInWordbooks() {
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    const auto travel = [&] { return mina.read("/v1/wordbooks/shared")["wordbooks"][5]; };
    QCOMPARE(travel()["name"], "여행 일본어");
    mina.read("/v1/words?limit=1&sort=newest&locale=en");
    QCOMPARE(travel()["name"], "Japanese for travelling");
    QCOMPARE(travel()["tags"], Json::array({"travel"}));
}

void TestDevserverStudy::subscribedWordbookAddsWords() {
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    QCOMPARE(mina.read("/v1/words?limit=1&sort=newest")["totalCount"], 0);
    Json starter;
    const Json shared = mina.read("/v1/wordbooks/shared")["wordbooks"];
    for (const auto &wordbook : shared)
        if (wordbook["name"] == "JLPT N5") starter = wordbook;
    QVERIFY(starter["system"] == true && starter["wordCount"] > 20);
    const auto path = "/v1/wordbooks/" + starter["id"].get<std::string>();
    QCOMPARE(mina.post(path + "/subscribe").status, 200);
    QCOMPARE(mina.read("/v1/words?limit=1&sort=newest")["totalCount"], starter["wordCount"]);
    QCOMPARE(mina.read("/v1/study/new-pool?count=1000")["words"].size(),
        starter["wordCount"].get<size_t>());

    const auto word = "/v1/words/" + mina.anyWord()["id"].get<std::string>();
    QCOMPARE(mina.send("PATCH", word + "/mastered", {{"mastered", true}}).json()["mastered"], true);
    QCOMPARE(mina.send("PATCH", word, {{"meaning", "mine"}}).status, 404);
    QCOMPARE(mina.send("DELETE", word).status, 404);
    QCOMPARE(mina.post(path + "/unsubscribe").status, 204);
    QCOMPARE(mina.read("/v1/words?limit=1&sort=newest")["totalCount"], 0);

    QCOMPARE(mina.post(path + "/copy", {{"name", "Mine"}}).status, 200);
    const auto own = mina.read(path + "/words")["words"][0]["id"].get<std::string>();
    QCOMPARE(mina.send("GET", "/v1/words/" + own).status, 200);
    // the progress is kept
    QCOMPARE(mina.read("/v1/words?limit=1&sort=newest&scope=mastered")["totalCount"], 1);
}

/// The quiz that is open doesn't know that they have replaced the words.
void TestDevserverStudy::copiesContinueQuizOfTheirOriginals() {
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    const auto travel = server.rows("select id from wordbooks where name = '여행 일본어'")[0]["id"]
                            .get<std::string>();
    mina.post("/v1/wordbooks/" + travel + "/subscribe");
    const Json words = mina.read("/v1/study/new-pool?count=2")["words"];
    const auto day = mina.read("/v1/study/quiz-deck")["studyDate"];
    const Json chosen = {{"studyDate", day}, {"wordIds", {words[0]["id"], words[1]["id"]}}};
    QCOMPARE(mina.post("/v1/study/quiz-deck", chosen).json()["cards"].size(), 2u);
    QCOMPARE(mina.post("/v1/study/review", rating(words[0], "r1", 3)).status, 200);

    mina.post("/v1/wordbooks/" + travel + "/copy", {{"name", "Mine"}});
    QCOMPARE(mina.post("/v1/study/review", rating(words[1], "r2", 3)).status, 200);
    const Json correction = {{"expectedRevision", 1}, {"review", rating(words[0], "r1", 1)}};
    QCOMPARE(mina.send("PATCH", "/v1/study/review/r1", correction).json()["revision"], 2);
    QCOMPARE(mina.read("/v1/study/quiz-deck")["cards"].size(), 2u);
    QCOMPARE(mina.read("/v1/study/history/2026-07-01")["cards"].size(), 2u);

    // another device fills the deck
    mina.send("PATCH", "/v1/study/settings", {{"sessionSize", 3}});
    const Json copied = mina.read("/v1/words/" + std::string(words[0]["id"]))["id"],
               more = {{"studyDate", day}, {"wordIds", {copied, mina.anyWord()["id"]}}};
    QCOMPARE(mina.post("/v1/study/quiz-deck", more).json()["cards"].size(), 3u);
}

void TestDevserverStudy::openQuizRatesWordsAsTheyWereAsked_data() {
    QTest::addColumn<bool>("copied");
    QTest::addColumn<bool>("subscribed");
    QTest::addColumn<QString>("rated");
    QTest::newRow("only the corrected word is left") << false << true << "つらい";
    QTest::newRow("the learner has copied the former one") << true << true << "からい";
    QTest::newRow("the learner has nothing but the copy") << true << false << "からい";
}

/// The owner of a word corrects it meanwhile.
void TestDevserverStudy::openQuizRatesWordsAsTheyWereAsked() {
    QFETCH(const bool, copied);
    QFETCH(const bool, subscribed);
    QFETCH(const QString, rated);
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto word = jun.add("辛い", "からい", "spicy");
    const auto book = jun.share(word);
    mina.post(book + "/subscribe");
    const std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    mina.post("/v1/study/quiz-deck", {{"studyDate", day}, {"wordIds", {word["id"]}}});
    if (copied) mina.copyAndChange(book);
    jun.send("PATCH", "/v1/words/" + word["id"].get<std::string>(), {{"reading", "つらい"}});
    if (!subscribed) mina.post(book + "/unsubscribe");

    Json review = rating(word, "r1", 3);
    review["studyDate"] = day;
    QCOMPARE(mina.post("/v1/study/review", review).json()["progress"]["reviewCount"], 1);
    QCOMPARE(mina.post("/v1/study/review", review).json()["progress"]["reviewCount"], 1);
    const Json correction = {{"expectedRevision", 1}, {"review", review}};
    QCOMPARE(mina.send("PATCH", "/v1/study/review/r1", correction).json()["revision"], 2);
    const Json cards = mina.read("/v1/study/history/" + day)["cards"];
    QCOMPARE(cards.size(), 1u);
    QCOMPARE(QString::fromStdString(cards[0]["word"]["reading"]), rated);
}

/// Two teachers share the same word, and the learner copies it.
void TestDevserverStudy::sameTermIsOneWord() {
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    std::vector<std::string> words, books;
    for (const char *email : {"jun@example.com", "sora@example.com"}) {
        Learner teacher(server, email, false);
        words.push_back(teacher
                .post("/v1/words",
                    {{"dictionaryEntryId", "e"}, {"term", "焼く"}, {"reading", "やく"},
                        {"meaning", "to grill"}})
                .json()["id"]);
        books.push_back(
            teacher.post("/v1/wordbooks", {{"name", "Week 1"}, {"shared", true}}).json()["id"]);
        teacher.post("/v1/wordbooks/" + books.back() + "/words", {{"wordId", words.back()}});
        mina.post("/v1/wordbooks/" + books.back() + "/subscribe");
    }
    const auto asked = [&] { return mina.read("/v1/study/new-pool?count=9")["words"].size(); };
    const auto reviews = [&](const std::string &id) {
        return mina.read("/v1/study/progress/" + id)["reviewCount"];
    };
    QCOMPARE(mina.read("/v1/words?sort=newest")["totalCount"], 1);
    mina.send("PATCH", "/v1/study/settings", {{"wordbookIds", {books[1]}}});
    QCOMPARE(asked(), 1u);
    QCOMPARE(mina.post("/v1/study/review", rating({{"id", words[0]}}, "r1", 3)).status, 200);
    QCOMPARE(asked(), 0u);

    mina.post("/v1/wordbooks/" + books[0] + "/unsubscribe");
    QCOMPARE(mina.read("/v1/words?sort=newest")["totalCount"], 1);
    QCOMPARE(reviews(words[1]), 1);

    mina.post("/v1/wordbooks/" + books[1] + "/copy", {{"name", "Mine"}});
    Browser sora(server);
    sora.post("/v1/auth/login", {{"email", "sora@example.com"}, {"password", "kotoba123"}});
    QCOMPARE(sora.send("DELETE", "/v1/words/" + words[1]).status, 204);
    // an open quiz still has the deleted word
    const Json second = rating({{"id", words[1]}}, "r2", 3, "2026-07-02");
    QCOMPARE(mina.post("/v1/study/review", second).status, 200);
    QCOMPARE(reviews(mina.read("/v1/words?sort=newest")["words"][0]["id"]), 2);
}

void TestDevserverStudy::tellsWordsOfSameWritingApart() {
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    mina.add("市場", "しじょう", "financial market");
    const auto book = jun.share(jun.add("市場", "いちば", "marketplace"));
    mina.post(book + "/subscribe");
    mina.send("PATCH", "/v1/study/settings", {{"wordbookIds", {book.substr(book.rfind('/') + 1)}}});
    const auto check = [&] {
        QCOMPARE(mina.words().size(), 2u);
        QCOMPARE(mina.read(book + "/words")["words"][0]["reading"], "いちば");
        const Json pool = mina.read("/v1/study/new-pool")["words"];
        QVERIFY(pool.size() == 1 && pool[0]["reading"] == "いちば");
    };
    check();
    mina.post(book + "/copy", {{"name", "Mine"}});
    check();
    const auto own = mina.ownWord();
    const auto change = [&](const Json &changes) {
        return mina.send("PATCH", "/v1/words/" + own["id"].get<std::string>(), changes).status;
    };
    QCOMPARE(change({{"term", "市場"}, {"meaning", "fish market"}}), 200);
    QCOMPARE(change({{"reading", "しじょう"}}), 409);
}

void TestDevserverStudy::wordbookShowsWordsOfItsOwner() {
    DevServer server;
    Learner jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false);
    mina.post(jun.share(jun.add("魚", "さかな", "fish")) + "/subscribe");
    const auto word = sora.add("魚", "さかな", "fish (menu of page 3)");
    const auto book = sora.share(word), path = "/v1/words/" + std::string(word["id"]);
    mina.post(book + "/subscribe");
    const auto meaning = [&] { return mina.read(book + "/words")["words"][0]["meaning"]; };
    QCOMPARE(meaning(), word["meaning"]);
    QCOMPARE(mina.read(path)["meaning"], word["meaning"]);

    const std::string own = mina.post("/v1/wordbooks", {{"name", "Mine"}}).json()["id"],
                      words = "/v1/wordbooks/" + own + "/words";
    mina.post(words + "/batch", {{"wordIds", {word["id"]}}});
    QCOMPARE(mina.ownWord()["meaning"], word["meaning"]);
    mina.send("DELETE", "/v1/words/" + std::string(mina.ownWord()["id"]));
    mina.post(words, {{"wordId", word["id"]}});
    QCOMPARE(mina.ownWord()["meaning"], word["meaning"]);
    mina.send("PATCH", "/v1/words/" + std::string(mina.ownWord()["id"]), {{"meaning", "mine"}});
    QCOMPARE(meaning(), word["meaning"]);
    QCOMPARE(mina.read(path)["meaning"], "mine");
}

void TestDevserverStudy::teachersWordComesBeforeBuiltInOne() {
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const std::string starter =
        server.rows("select id from wordbooks where name = 'JLPT N5'")[0]["id"];
    mina.post("/v1/wordbooks/" + starter + "/subscribe");
    const Json known = mina.read("/v1/wordbooks/" + starter + "/words")["words"][0];
    const Json taught = jun.add(known["term"], known["reading"], "as on page 3");
    mina.post(jun.share(taught) + "/subscribe");
    const auto shown = [&](const Json &words) {
        return std::ranges::any_of(
            words, [&](const Json &word) { return word["id"] == taught["id"]; });
    };
    QVERIFY(shown(mina.words()));
    QVERIFY(shown(mina.read("/v1/study/new-pool")["words"]));
}

/// The learner has copied its words.
void TestDevserverStudy::quizLeavesOutHiddenWordbook() {
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto book = jun.share(jun.add("魚", "さかな", "fish"));
    mina.post(book + "/subscribe");
    mina.post(book + "/copy", {{"name", "Mine"}});
    const Json chosen = {book.substr(book.rfind('/') + 1)};
    mina.send("PATCH", "/v1/study/settings", {{"wordbookIds", chosen}});
    const auto asked = [&] { return mina.read("/v1/study/new-pool")["words"].size(); };
    QCOMPARE(asked(), 1u);
    jun.send("PATCH", book, {{"shared", false}});
    QCOMPARE(mina.read("/v1/study/settings")["unavailableWordbookIds"], chosen);
    QCOMPARE(asked(), 0u);
}

/// Their owner may write something private once they are no longer shared.
void TestDevserverStudy::historyKeepsWordsOfOthersAsTheyWere() {
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto word = jun.add("会計", "かいけい", "bill");
    const auto book = jun.share(word), path = "/v1/words/" + word["id"].get<std::string>();
    mina.post(book + "/subscribe");
    mina.post("/v1/study/review", rating(word, "r1", 1));
    const auto meanings = [&] {
        return Json{mina.read("/v1/study/history/2026-07-01")["cards"][0]["word"]["meaning"],
            mina.read("/v1/ai/quiz-mistakes?limit=2&offset=0")["mistakes"][0]["word"]["meaning"]};
    };
    jun.send("PATCH", path, {{"meaning", "check"}});
    QCOMPARE(meanings(), Json({"check", "check"}));
    jun.send("PATCH", book, {{"shared", false}});
    jun.send("PATCH", path, {{"meaning", "Tom owes me 20 euros"}});
    QCOMPARE(meanings(), Json({"bill", "bill"}));
    jun.send("DELETE", path);
    QCOMPARE(meanings(), Json({"bill", "bill"}));
    QCOMPARE(mina.post(book + "/report", {{"reason", "Rude"}}).status, 204);
    QVERIFY(mina.read("/v1/feedback/history?limit=9")["items"][0]["subject"].is_null());
}

void TestDevserverStudy::historyTranslatesWithdrawnWords() {
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json entry = server.rows("select id from dictionary.entries where term = '病院'")[0];
    const auto word = jun.post("/v1/words?locale=en",
                             {{"dictionaryEntryId", entry["id"]}, {"term", "病院"},
                                 {"reading", "びょういん"}, {"meaning", "hospital"}})
                          .json();
    const auto book = jun.share(word);
    mina.post(book + "/subscribe");
    mina.post("/v1/study/review?locale=en", rating(word, "r1", 1));
    jun.send("PATCH", book, {{"shared", false}});
    for (const auto &[locale, meaning] : {std::pair("en", "hospital"), std::pair("ko", "병원")})
        QCOMPARE(mina.read("/v1/study/history/2026-07-01?locale=" +
                     std::string(locale))["cards"][0]["word"]["meaning"],
            meaning);
}

void TestDevserverStudy::filedWordsStay_data() {
    QTest::addColumn<bool>("byOwner");
    QTest::addColumn<QString>("request");
    const auto row = [](bool byOwner, const char *request) {
        QTest::newRow(request) << byOwner << QString(request);
    };
    row(false, "POST /v1/wordbooks/BOOK/unsubscribe");
    row(false, "POST /v1/users/OWNER/block");
    row(true, "PATCH /v1/wordbooks/BOOK");  // no longer shared
    row(true, "DELETE /v1/wordbooks/BOOK");
    row(true, "DELETE /v1/wordbooks/BOOK/words/WORD");
    row(true, "DELETE /v1/words/WORD");
    row(true, "DELETE /v1/account");
}

/// A word of another learner in one's own wordbook.
void TestDevserverStudy::filedWordsStay() {
    QFETCH(bool, byOwner);
    QFETCH(QString, request);
    DevServer server;
    Learner mina(server, "mina@example.com", false), jun(server, "jun@example.com");
    const auto word = jun.ownWord();
    const std::string book = jun.read("/v1/wordbooks")["wordbooks"][0]["id"], id = word["id"];
    jun.send("PATCH", "/v1/wordbooks/" + book, {{"shared", true}});
    mina.post("/v1/wordbooks/" + book + "/subscribe");
    const std::string own = mina.post("/v1/wordbooks", {{"name", "Mine"}}).json()["id"];
    mina.post("/v1/wordbooks/" + own + "/words", {{"wordId", id}});
    mina.send("PATCH", "/v1/words/" + id + "/mastered", {{"mastered", true}});

    request.replace("BOOK", QString::fromStdString(book))
        .replace("WORD", QString::fromStdString(id))
        .replace("OWNER", QString::fromStdString(word["userId"]));
    const auto [method, path] =
        std::pair(request.section(' ', 0, 0), request.section(' ', 1).toStdString());
    QVERIFY(
        (byOwner ? jun : mina).send(method.toStdString(), path, {{"shared", false}}).status < 300);

    const auto kept = mina.read("/v1/wordbooks/" + own + "/words")["words"];
    QCOMPARE(kept.size(), 1u);
    QCOMPARE(kept[0]["term"], word["term"]);
    QCOMPARE(kept[0]["mastered"], true);
    QCOMPARE(mina.get("/v1/words/" + kept[0]["id"].get<std::string>()).status, 200);
}

void TestDevserverStudy::learnersSeeOnlyTheirOwnData() {
    DevServer server;
    Learner mina(server), jun(server, "jun@example.com");
    const auto word = mina.ownWord()["id"].get<std::string>();
    mina.send("PATCH", "/v1/words/" + word, {{"term", "秘密の基地"}});  // jun has no such word
    const auto book = mina.read("/v1/wordbooks")["wordbooks"][0]["id"].get<std::string>();
    for (const auto &path :
        {"/v1/words/" + word, "/v1/wordbooks/" + book, "/v1/wordbooks/" + book + "/words"})
        QCOMPARE(jun.get(path).status, 404);
    QCOMPARE(jun.send("DELETE", "/v1/wordbooks/" + book).status, 404);
    QCOMPARE(jun.post("/v1/study/review", rating({{"id", word}}, "r1", 3)).status, 404);
    const auto own = jun.read("/v1/wordbooks")["wordbooks"][0]["id"].get<std::string>();
    QCOMPARE(
        jun.post("/v1/wordbooks/" + own + "/words/batch", {{"wordIds", {word}}}).json()["added"],
        0);

    const auto first = mina.read("/v1/wordbooks/" + book + "/words")["words"][0]["id"];
    mina.send("PATCH", "/v1/words/" + first.get<std::string>(),
        {{"notes", "a secret"}, {"tags", {"a secret"}}});
    mina.send("PATCH", "/v1/wordbooks/" + book, {{"shared", true}});
    QCOMPARE(jun.get("/v1/wordbooks/" + book).status, 200);
    QVERIFY(
        jun.read("/v1/wordbooks/" + book + "/words").dump().find("a secret") == std::string::npos);
    const auto seen = jun.read("/v1/wordbooks/shared").dump();
    QVERIFY(seen.find(book) != std::string::npos);
    QCOMPARE(jun.post("/v1/users/" + mina.read("/v1/auth/me")["id"].get<std::string>() + "/block")
                 .status,
        204);
    QVERIFY(jun.read("/v1/wordbooks/shared").dump().find(book) == std::string::npos);
}

void TestDevserverStudy::changesWord() {
    DevServer server;
    Learner mina(server);
    const auto word = mina.ownWord();
    const auto path = "/v1/words/" + word["id"].get<std::string>();
    Json again = word;
    QCOMPARE(mina.post("/v1/words?locale=ko", again).json()["code"], "DUPLICATE_WORD");
    again["term"] = "辞書";
    QCOMPARE(mina.post("/v1/words?locale=ko", again).json()["meaning"], word["meaning"]);

    const auto korean = mina.read(path + "?locale=ko")["meaning"];
    const auto change = [&](const Json &changes) {
        return mina.send("PATCH", path + "?locale=ko", changes).json();
    };
    QCOMPARE(
        change({{"meaning", korean}, {"notes", "메모"}, {"tags", {"a", "b"}}})["tags"].size(), 2u);
    QCOMPARE(mina.read(path + "?locale=en")["meaning"], word["meaning"]);
    QCOMPARE(change({{"notes", nullptr}, {"tags", nullptr}})["notes"], "메모");
    QVERIFY(change({{"notes", ""}})["notes"].is_null());
    change({{"meaning", "내 뜻"}});
    QCOMPARE(mina.read(path + "?locale=en")["meaning"], "내 뜻");
    QCOMPARE(change({{"term", "辞書"}})["code"], "DUPLICATE_WORD");
}

void TestDevserverStudy::dictionaryMeaningsServeBothLanguages_data() {
    QTest::addColumn<QString>("locale");
    QTest::addColumn<QString>("given");
    QTest::addColumn<QString>("english");
    QTest::addColumn<QString>("korean");
    QTest::newRow("Korean") << "ko" << "병원" << "hospital" << "병원";
    QTest::newRow("English") << "en" << "hospital" << "hospital" << "병원";
    QTest::newRow("written") << "en" << "where Jun works" << "where Jun works" << "where Jun works";
    QTest::newRow("written in English") << "ko" << "hospital" << "hospital" << "hospital";
}

void TestDevserverStudy::dictionaryMeaningsServeBothLanguages() {
    QFETCH(const QString, locale);
    QFETCH(const QString, given);
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    const Json entry = server.rows("select id from dictionary.entries where term = '病院'")[0];
    const std::string id = mina.post("/v1/words?locale=" + locale.toStdString(),
                                   {{"dictionaryEntryId", entry["id"]}, {"term", "病院"},
                                       {"reading", "びょういん"}, {"meaning", given.toStdString()}})
                               .json()["id"];
    const auto meaning = [&](const char *language) {
        return QString::fromStdString(
            mina.read("/v1/words/" + id + "?locale=" + language)["meaning"]);
    };
    QTEST(meaning("en"), "english");
    QTEST(meaning("ko"), "korean");
}

void TestDevserverStudy::textsOfOthersAreReadable_data() {
    QTest::addColumn<QString>("term");
    QTest::addColumn<QString>("written");
    QTest::addColumn<QString>("english");
    QTest::addColumn<QString>("korean");
    QTest::newRow("Korean") << "病院" << "큰 병원" << "hospital" << "큰 병원";
    QTest::newRow("English") << "病院" << "big hospital" << "big hospital" << "병원";
    QTest::newRow("Japanese") << "病院" << "大きい医院" << "大きい医院" << "大きい医院";
    QTest::newRow("not in the dictionary") << "病院町" << "병원 마을" << "병원 마을" << "병원 마을";
}

/// A teacher has refined the meaning of a shared word.
void TestDevserverStudy::textsOfOthersAreReadable() {
    QFETCH(const QString, term);
    QFETCH(const QString, written);
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto entry = server.rows(
        "select id from dictionary.entries where term = :term", {{"term", term.toStdString()}});
    const auto word = jun.post("/v1/words",
                             {{"dictionaryEntryId", entry.empty() ? Json("none") : entry[0]["id"]},
                                 {"term", term.toStdString()}, {"reading", "びょういん"},
                                 {"meaning", written.toStdString()}})
                          .json();
    const auto book = jun.share(word);
    mina.subscribeAndCopy(book);
    for (const auto &[locale, expected] : {std::pair("en", "english"), {"ko", "korean"}}) {
        const std::string language = std::string("?locale=") + locale;
        const auto meaningIn = [](const Json &list) {
            return QString::fromStdString(list["words"][0]["meaning"]);
        };
        QTEST(meaningIn(mina.read(book + "/words" + language)), expected);
        QTEST(meaningIn(mina.read("/v1/words" + language)), expected);  // the copy
        QCOMPARE(meaningIn(jun.read(book + "/words" + language)), written);
    }
}

void TestDevserverStudy::correctedReadingChoosesItsEntry() {
    DevServer server;
    Learner mina(server);
    const auto entryOf = [&](const char *reading) -> Json {
        return server.rows(
            "select id from dictionary.entries where term = '人気' and reading = :reading",
            {{"reading", reading}})[0]["id"];
    };
    const Json popular = {{"dictionaryEntryId", entryOf("にんき")}, {"term", "人気"},
        {"reading", "ひとけ"}, {"meaning", "sign of life"}};
    const auto word = mina.post("/v1/words", popular).json();
    QCOMPARE(word["dictionaryEntryId"], entryOf("ひとけ"));
    const auto change = [&](const char *reading) {
        return mina
            .send("PATCH", "/v1/words/" + word["id"].get<std::string>(), {{"reading", reading}})
            .json()["dictionaryEntryId"];
    };
    QCOMPARE(change("にんき"), entryOf("にんき"));
    QCOMPARE(change("にんきっ"), entryOf("にんき"));  // the dictionary doesn't have it
}

void TestDevserverStudy::everydayWordsAreEasy() {
    DevServer server;
    Learner mina(server);
    const Json terms = {"どこ", "コーヒー", "すみません", "ありがとう", "それから", "円", "コップ"};
    const Json found = mina.post("/v1/dictionary/batch", {{"terms", terms}}).json()["found"];
    for (const std::string term : terms)
        QVERIFY2(found[term][0]["jlpt"] == Json({"jlpt-n5"}), term.c_str());
}

/// 此れ, 是, 之 and others are all これ.
void TestDevserverStudy::spellingsOfOneWordAreFoundOnce() {
    DevServer server;
    Learner mina(server);
    const Json found = mina.post("/v1/dictionary/batch", {{"terms", {"これ"}}}).json()["found"];
    QCOMPARE(std::ranges::count_if(found["これ"],
                 [](const Json &entry) {
                     return entry["senses"][0]["englishDefinitions"][0] == "this";
                 }),
        1);
}

void TestDevserverStudy::knowsWordInKanaAndKanji() {
    DevServer server;
    Learner mina(server);
    for (const char *term : {"林檎", "要る", "あれ", "スイカ"}) {
        const Json entry = server.rows(
            "select id, reading from dictionary.entries where term = :term", {{"term", term}})[0];
        mina.post("/v1/words",
            {{"dictionaryEntryId", entry["id"]}, {"term", term}, {"reading", entry["reading"]},
                {"meaning", "known"}});
    }
    // いる may also be 居る, and 彼 is another word than あれ, although it can be read like it
    const Json terms = {"りんご", "林檎", "いる", "みかん", "彼", "西瓜", "すいか"};
    QCOMPARE(mina.post("/v1/words/existing-terms", {{"terms", terms}}).json()["existing"],
        Json({"りんご", "林檎", "西瓜", "すいか"}));
}

void TestDevserverStudy::refusesOnlyWordsThatLearnerHas_data() {
    QTest::addColumn<QString>("term");
    QTest::addColumn<QString>("reading");
    QTest::addColumn<int>("status");
    QTest::newRow("the same") << "辛い" << "からい" << 409;
    QTest::newRow("another reading") << "辛い" << "つらい" << 200;
    QTest::newRow("another spelling") << "西瓜" << "すいか" << 409;
}

void TestDevserverStudy::refusesOnlyWordsThatLearnerHas() {
    DevServer server;
    Learner mina(server);
    const auto add = [&](const QString &term, const QString &reading) {
        const Json word = {{"term", term.toStdString()}, {"reading", reading.toStdString()}};
        Json request = server.rows(
            "select id as dictionaryEntryId from dictionary.entries where "
            "term = :term and reading = :reading",
            word)[0];
        request.update(word);
        request["meaning"] = "known";
        return mina.post("/v1/words", request).status;
    };
    add("辛い", "からい");
    add("スイカ", "スイカ");
    QFETCH(const QString, term);
    QFETCH(const QString, reading);
    QTEST(add(term, reading), "status");
}

/// The owner of a shared word corrects it to one that a subscriber knows well.
void TestDevserverStudy::correctionKeepsWhatOthersLearnt() {
    DevServer server;
    Learner mina(server, "mina@example.com", false), jun(server, "jun@example.com");
    const auto shared = jun.ownWord();
    const std::string book = jun.read("/v1/wordbooks")["wordbooks"][0]["id"];
    jun.send("PATCH", "/v1/wordbooks/" + book, {{"shared", true}});
    mina.post("/v1/wordbooks/" + book + "/subscribe");
    Json known = shared;
    known["term"] = "新語", known["reading"] = "しんご";
    known = mina.post("/v1/words", known).json();
    mina.post("/v1/study/review", rating(known, "r1", 4));
    mina.post("/v1/study/review", rating(shared, "r2", 1));
    jun.send("PATCH", "/v1/words/" + shared["id"].get<std::string>(),
        {{"term", "新語"}, {"reading", "しんご"}});
    const std::string id = known["id"];
    QCOMPARE(mina.read("/v1/study/progress/" + id)["stability"], 6.0);
}

void TestDevserverStudy::unchangedCopiesAreCorrected_data() {
    QTest::addColumn<QString>("change");
    QTest::addColumn<QString>("words");
    QTest::newRow("unchanged") << "notes" << "せい life";
    QTest::newRow("changed") << "meaning" << "せい life, なま mine";
}

void TestDevserverStudy::unchangedCopiesAreCorrected() {
    QFETCH(const QString, change);
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json shared = jun.add("生", "なま", "raw");
    const std::string copy = mina.subscribeAndCopy(jun.share(shared));
    mina.send("PATCH", "/v1/words/" + copy, {{change.toStdString(), "mine"}});
    mina.post("/v1/study/review", rating({{"id", copy}}, "r1", 3));
    jun.send("PATCH", "/v1/words/" + std::string(shared["id"]),
        {{"reading", "せい"}, {"meaning", "life"}});
    QStringList words;
    for (const Json &word : mina.words())
        words += QString::fromStdString(
            std::string(word["reading"]) + " " + std::string(word["meaning"]));
    words.sort();
    QTEST(words.join(", "), "words");
    QCOMPARE(mina.read("/v1/study/progress/" + copy)["stability"], 4.5);
}

void TestDevserverStudy::copiesKeepTheirLanguage() {
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json shared = jun.add("生", "なま", "raw");
    mina.subscribeAndCopy(jun.share(shared));
    const auto meaningAfter = [&](const char *correction) {
        jun.send("PATCH", "/v1/words/" + std::string(shared["id"]), {{"meaning", correction}});
        return mina.words()[0]["meaning"];
    };
    QCOMPARE(meaningAfter("fresh"), "fresh");
    jun.read("/v1/words?limit=1&sort=newest&locale=en");
    QCOMPARE(meaningAfter("uncooked"), "fresh");
}

/// The owner wrote the meaning in another language, so the learner sees that of the dictionary.
void TestDevserverStudy::copyWithOtherReadingKeepsShownMeaning() {
    DevServer server;
    Learner first(server);  // the dictionary has the meanings of the first account
    Learner jun(server, "jun@example.com"), mina(server, "eve@example.com", false);
    Json word = jun.ownWord();
    word["meaning"] = "내 말";
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]), {{"meaning", word["meaning"]}});
    mina.subscribeAndCopy(jun.share(word));
    const auto copy = [&] {
        return mina.read("/v1/words?limit=1&sort=newest&locale=en")["words"][0];
    };
    const Json shown = copy();
    QVERIFY(shown["meaning"] != word["meaning"]);
    mina.send(
        "PATCH", "/v1/words/" + std::string(shown["id"]) + "?locale=en", {{"reading", "よみ"}});
    QCOMPARE(copy()["reading"], "よみ");
    QCOMPARE(copy()["meaning"], shown["meaning"]);
}

void TestDevserverStudy::masteredWordsAreNotNew() {
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    const Json word = mina.add("工場", "こうじょう", "factory");
    const auto countNew = [&] { return mina.read("/v1/study/card-state-distribution")["new"]; };
    QCOMPARE(countNew(), 1);
    mina.send("PATCH", "/v1/words/" + std::string(word["id"]) + "/mastered", {{"mastered", true}});
    QCOMPARE(countNew(), 0);
}

void TestDevserverStudy::hiddenCorrectionKeepsWhatOthersLearnt_data() {
    QTest::addColumn<bool>("isShared");
    QTest::addColumn<bool>("isFiled");
    QTest::newRow("no longer shared") << false << true;
    QTest::newRow("taken out") << true << false;
    QTest::newRow("unsubscribed") << true << true;
}

/// The owner of words corrects them while a learner can't see them.
void TestDevserverStudy::hiddenCorrectionKeepsWhatOthersLearnt() {
    QFETCH(const bool, isShared);
    QFETCH(const bool, isFiled);
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json rated = jun.add("工場", "こうじょう", "factory"),
               mastered = jun.add("生物", "せいぶつ", "organism"),
               chosen = jun.add("人気", "にんき", "popularity");
    const auto pathOf = [](const Json &word) { return "/v1/words/" + std::string(word["id"]); };
    const auto book = jun.share(rated);
    for (const Json &word : {mastered, chosen}) jun.post(book + "/words", {{"wordId", word["id"]}});
    mina.post(book + "/subscribe");
    const Json day = mina.read("/v1/study/quiz-deck")["studyDate"];
    const auto choose = [&](const Json &ids) {
        return mina.post("/v1/study/quiz-deck", {{"studyDate", day}, {"wordIds", ids}}).json();
    };
    choose({rated["id"], chosen["id"]});
    mina.post("/v1/study/review", rating(rated, "r1", 3));
    mina.send("PATCH", pathOf(mastered) + "/mastered", {{"mastered", true}});

    if (!isShared) jun.send("PATCH", book, {{"shared", false}});
    else if (isFiled) mina.post(book + "/unsubscribe");
    for (const auto &[word, reading] :
        {std::pair(rated, "こうば"), {mastered, "なまもの"}, {chosen, "ひとけ"}}) {
        if (!isFiled) jun.send("DELETE", book + "/words/" + std::string(word["id"]));
        jun.send("PATCH", pathOf(word), {{"reading", reading}});
        jun.post(book + "/words", {{"wordId", word["id"]}});
    }
    jun.send("PATCH", book, {{"shared", true}});
    mina.post(book + "/subscribe");

    QCOMPARE(mina.read("/v1/study/progress/" + std::string(rated["id"]))["reviewCount"], 1);
    QCOMPARE(mina.read(pathOf(mastered))["mastered"], true);
    QCOMPARE(choose(Json::array({chosen["id"]}))["cards"].size(), 2u);
}

/// The learner has a copy, which follows as soon as the corrected word can be seen.
void TestDevserverStudy::hiddenCorrectionReachesCopies() {
    QFETCH(const bool, isShared);
    QFETCH(const bool, isFiled);
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json word = jun.add("生", "なま", "raw");
    const std::string id = word["id"], book = jun.share(word), copy = mina.subscribeAndCopy(book);
    mina.post("/v1/study/review", rating({{"id", copy}}, "r1", 3));

    if (!isShared) jun.send("PATCH", book, {{"shared", false}});
    else if (isFiled) mina.post(book + "/unsubscribe");
    else jun.send("DELETE", book + "/words/" + id);
    jun.send("PATCH", "/v1/words/" + id, {{"reading", "せい"}, {"meaning", "life"}});
    QCOMPARE(mina.words()[0]["reading"], "なま");
    if (!isShared) jun.send("PATCH", book, {{"shared", true}});
    else if (isFiled) mina.post(book + "/subscribe");
    else jun.post(book + "/words", {{"wordId", id}});

    QCOMPARE(mina.words().size(), 1u);
    QCOMPARE(mina.words()[0]["reading"], "せい");
    QCOMPARE(mina.words()[0]["meaning"], "life");
    QCOMPARE(mina.read("/v1/study/progress/" + copy)["stability"], 4.5);
}

/// A learner corrects the own copy after having rated the owner's corrected word.
void TestDevserverStudy::correctionKeepsBetterLearntWord() {
    DevServer server;
    Learner jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto word = jun.add("降る", "おりる", "to fall");
    const auto book = jun.share(word);
    mina.post(book + "/subscribe");
    const std::string copy = mina.copyAndChange(book);
    for (const char *day : {"2026-07-01", "2026-07-02"})
        mina.post("/v1/study/review", rating({{"id", copy}}, day, 3, day));
    const Json correction = {{"reading", "ふる"}};
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]), correction);
    mina.post("/v1/study/review", rating(word, "r3", 1));
    QCOMPARE(mina.words().size(), 2u);
    mina.send("PATCH", "/v1/words/" + copy, correction);
    QCOMPARE(mina.words().size(), 1u);
    QCOMPARE(mina.read("/v1/study/progress/" + copy)["stability"], 4.5);
}

void TestDevserverStudy::copiesBelongToLearner() {
    DevServer server;
    Learner mina(server, "mina@example.com", false);
    const auto travel = server.rows("select id from wordbooks where name = '여행 일본어'")[0]["id"]
                            .get<std::string>();
    const auto firstOf = [&](const std::string &id) {
        return mina.read("/v1/wordbooks/" + id + "/words")["words"][0]["term"];
    };
    const auto first = firstOf(travel);
    const auto imports = [&]() -> int {
        return mina.read("/v1/wordbooks/" + travel)["importCount"];
    };
    const int importsBefore = imports();
    mina.post("/v1/wordbooks/" + travel + "/subscribe");
    const auto copy =
        mina.post("/v1/wordbooks/" + travel + "/copy", {{"description", nullptr}, {"name", "여행"}})
            .json();
    QCOMPARE(copy["userId"], mina.read("/v1/auth/me")["id"]);
    QCOMPARE(copy["wordCount"], mina.read("/v1/words?sort=newest&limit=1")["totalCount"]);
    QVERIFY(copy["wordCount"] > 5);
    QCOMPARE(firstOf(copy["id"]), first);
    QCOMPARE(mina.post("/v1/wordbooks/" + travel + "/copy", {{"name", "여행"}}).json()["code"],
        "DUPLICATE_WORDBOOK");
    mina.post("/v1/wordbooks/" + travel + "/copy", {{"name", "여행 2"}});
    QCOMPARE(imports(), importsBefore + 1);
    QCOMPARE(
        mina.send("DELETE", "/v1/words/" + mina.anyWord()["id"].get<std::string>()).status, 204);
}

void TestDevserverStudy::countsSegmentsInUtf16() {
    DevServer server;
    Learner mina(server);
    const auto answer =
        mina.post("/v1/dictionary/segment", {{"lines", {"。", "😀昨日寿司を食べた"}}}).json();
    QCOMPARE(answer["terms"].size(), 3u);
    QCOMPARE(
        answer["terms"][2], Json({{"base", "食べる"}, {"pos", "動詞"}, {"reading", "たべる"}}));
    QCOMPARE(answer["spans"][2],
        Json({{"end", 9}, {"line", 1}, {"reading", "たべ"}, {"start", 7}, {"term", "食べる"}}));
}

void TestDevserverStudy::segmentsRealTexts() {
    DevServer server;
    Learner mina(server);
    QFile file(QFINDTESTDATA("devserver/sentences.txt"));
    QVERIFY(file.open(QFile::ReadOnly));
    QStringList wrong;
    for (const QString &line : QString::fromUtf8(file.readAll()).trimmed().split('\n')) {
        if (line.startsWith('#')) continue;
        const QString text = line.section('|', 0, 0), words = line.section('|', 1);
        const QStringList expected = words.split(' ');
        QStringList found;
        const Json lines = {{"lines", {text.toStdString()}}},
                   terms = mina.post("/v1/dictionary/segment", lines).json()["terms"];
        for (const Json &term : terms) {
            const QString base = QString::fromStdString(term["base"]);
            const bool isRead = expected.value(found.size()).contains('/');
            found += isRead ? base + '/' + QString::fromStdString(term["reading"]) : base;
        }
        if (found != expected) wrong += text + " " + found.join(' ');
    }
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join('\n')));
}

void TestDevserverStudy::findsDictionaryWords_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("first");
    QTest::newRow("a word") << "食べる" << "食べる";
    QTest::newRow("its reading") << "たべる" << "食べる";
    QTest::newRow("its reading in katakana") << "タベル" << "食べる";
    QTest::newRow("its reading in hiragana") << "てれび" << "テレビ";
    QTest::newRow("another form") << "食べました" << "食べる";
    QTest::newRow("another form, also the beginning of a word") << "飲んだ" << "飲む";
    QTest::newRow("another form in kana") << "のんだ" << "飲む";
    QTest::newRow("another form of an adjective") << "高かった" << "高い";
    QTest::newRow("another form, also of a noun with する") << "思い出した" << "思い出す";
    QTest::newRow("another form, also a rare word") << "待った" << "待つ";
    QTest::newRow("a common word, also another form") << "きって" << "切手";
    QTest::newRow("another form, beginning like a noun") << "思い出した" << "思い出す";
    QTest::newRow("another form of an expression") << "骨が折れた" << "骨が折れる";
    QTest::newRow("an expression and more") << "気をつけてください" << "気をつける";
    QTest::newRow("no expression") << "骨を食べた" << "骨";
    QTest::newRow("in half-width kana") << "ﾃﾚﾋﾞ" << "テレビ";
    QTest::newRow("in half-width letters") << "Tシャツ" << "Ｔシャツ";
    QTest::newRow("in full-width letters") << "Ｔシャツ" << "Ｔシャツ";
    QTest::newRow("with a number") << "１２月" << "１２月";
    QTest::newRow("a meaning") << "promise" << "約束";
    QTest::newRow("a meaning with a capital") << "Monday" << "月曜日";
    QTest::newRow("a meaning with a remark") << "cold" << "寒い";
    QTest::newRow("a verb") << "to eat" << "食べる";
    QTest::newRow("the main meaning of one word among others") << "eat" << "食べる";
    QTest::newRow("in kana, not its namesake") << "glass" << "コップ";
    QTest::newRow("in kana, no dialect") << "gradually" << "だんだん";
    QTest::newRow("usually in kana") << "いつも" << "いつも";
    QTest::newRow("usually in kana, but written in kanji") << "何時も" << "何時も";
    QTest::newRow("a greeting in Korean") << "안녕하세요" << "こんにちは";
    QTest::newRow("a loanword with doubled vowels") << "こおひい" << "コーヒー";
    QTest::newRow("no loanword") << "おおきかった" << "大きい";
    QTest::newRow("nothing") << "ぬぬぬぬ" << "";
}

void TestDevserverStudy::findsDictionaryWords() {
    QFETCH(const QString, text);
    QFETCH(const QString, first);
    DevServer server;
    Learner mina(server);
    const auto found = mina.read("/v1/dictionary?locale=ko&expand=false&q=" +
        QUrl::toPercentEncoding(text).toStdString())["data"];
    const Json form = found.empty() ? Json{{"word", ""}} : found[0]["japanese"][0];
    QCOMPARE(form[form["word"].is_null() ? "reading" : "word"], first.toStdString());
    if (first != "食べる") return;
    QCOMPARE(found[0]["jlpt"][0], "jlpt-n5");
    QCOMPARE(found[0]["senses"][0].dump(),
        R"({"englishDefinitions":["to eat"],"partsOfSpeech":["ichidan verb","transitive"],"koreanDefinitions":["먹다"]})");
    const auto examples = mina.read(
        "/v1/dictionary-entries/" + found[0]["id"].get<std::string>() + "/examples")["examples"];
    QVERIFY(examples[0]["sentenceMeaning"].get<std::string>().ends_with("가요."));
}

QTEST_GUILESS_MAIN(TestDevserverStudy)
#include "test_devserver_study.moc"
