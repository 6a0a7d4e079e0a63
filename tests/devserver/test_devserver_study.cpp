#include "devserver/server_user.h"
#include <QtTest>

using namespace std::chrono_literals;

class TestDevserverStudy : public QObject {
    Q_OBJECT
private slots:
    void ratingCountsOnceAndIsCorrectedByRevision();
    void lateRatingKeepsSchedule();
    void changesRatingThatWasGivenLast();
    void lateRatingCountsWhereItWasGiven_data();
    void lateRatingCountsWhereItWasGiven();
    void ratingFromBeforeResetIsRefused_data();
    void ratingFromBeforeResetIsRefused();
    void devicesRateCardOnce();
    void twoEasyRatingsMasterWord();
    void reportLeavesOutMasteryTakenBack();
    void flagsWordForgottenOftenEnough();
    void studyDayStartsAtReminder();
    void deckOfDayIsFixed();
    void shortDeckIsFilledWithNewWords();
    void wordsRatedBeforeTheDeckCount();
    void asksWordsOnTheirStudyDay();
    void deckLeavesOutWordsRatedForOtherDays_data();
    void deckLeavesOutWordsRatedForOtherDays();
    void holidaysEndNoStreak_data();
    void holidaysEndNoStreak();
    void lookingWithNothingToStudyKeepsStreak_data();
    void lookingWithNothingToStudyKeepsStreak();
    void pastDaysKeepTheirGoal();
    void quizIsCompleteWithoutLostWords_data();
    void quizIsCompleteWithoutLostWords();
    void restEndsNoStreak_data();
    void restEndsNoStreak();
    void lateRatingsKeepRestDays_data();
    void lateRatingsKeepRestDays();
    void lateRatingsHideNoMissedDay();
    void dayWithoutAnythingLeftKeepsStreak_data();
    void dayWithoutAnythingLeftKeepsStreak();
    void earlierStartKeepsStreak_data();
    void earlierStartKeepsStreak();
    void changedFilterKeepsStreak_data();
    void changedFilterKeepsStreak();
    void datesResponsesByItsClock();
    void demoDataIsDeterministic();
    void copiesContinueQuizOfTheirOriginals();
    void openQuizRatesWordsAsTheyWereAsked_data();
    void openQuizRatesWordsAsTheyWereAsked();
    void openQuizCountsWithdrawnWords_data();
    void openQuizCountsWithdrawnWords();
    void quizAsksFormerWordAndCorrectedOne_data();
    void quizAsksFormerWordAndCorrectedOne();
    void quizLeavesOutHiddenWordbook();
    void keepsRatingsOfWordsThatCorrectionJoins();
    void correctionKeepsProgressOverMarkTakenBack();
    void formerReadingIsNewAfterCorrection();
    void joinedWordLeavesItsProgressToOthers();
    void correctionsLoseNoRatings_data();
    void correctionsLoseNoRatings();
    void historyKeepsWordsOfOthersAsTheyWere();
    void historyTranslatesWithdrawnWords_data();
    void historyTranslatesWithdrawnWords();
    void asksMasteredWordThatWasMissed();
    void quizShowsWordsOfChosenWordbook();
    void countsNoMasteredCards();
    void historyKeepsCorrectionOfWithdrawnWord();
    void historyTranslatesCorrectedWord();
    void asksUnmasteredWordsAgain();
    void continuesWordsMasteredByMistake();
    void showsReadableSentences_data();
    void showsReadableSentences();
};

void TestDevserverStudy::ratingCountsOnceAndIsCorrectedByRevision() {
    DevServer server;
    ServerUser mina(server);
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
    ServerUser mina(server);
    const auto word = mina.anyWord();
    auto progress = mina.post("/v1/study/review", rating(word, "r1", 1)).json()["progress"];
    auto late = rating(word, "r2", 3, "2026-01-01");
    late["nextReview"] = "2026-01-08T00:00:00.000Z";
    late["scheduledDays"] = 7;
    progress["reviewCount"] = progress["reviewCount"].get<int>() + 1;
    QCOMPARE(mina.post("/v1/study/review", late).json()["progress"], progress);
    QCOMPARE(mina.read("/v1/study/history/2026-01-01?locale=en")["newCount"], 1);
    QCOMPARE(mina.read("/v1/study/history/2026-07-01?locale=en")["newCount"], 0);
}

/// A rating that was given `days` ago, for a day of the same number.
static Json givenBefore(int days, const Json &word, int quality) {
    const QDateTime at = QDateTime::currentDateTimeUtc().addDays(-days);
    Json made = rating(
        word, "r" + std::to_string(days), quality, at.date().toString(Qt::ISODate).toStdString());
    made.update({{"cardState", 2}, {"scheduledDays", 30},
        {"nextReview", at.addDays(30).toString(Qt::ISODateWithMs).toStdString()}});
    return made;
}

/// Another one arrived later, but was given before.
void TestDevserverStudy::changesRatingThatWasGivenLast() {
    DevServer server;
    ServerUser mina(server);
    const Json word = mina.anyWord();
    for (const int days : {1, 2}) mina.post("/v1/study/review", givenBefore(days, word, 1));
    const auto change = [&](int days) {
        const Json changed = givenBefore(days, word, 3);
        return mina.send("PATCH", "/v1/study/review/" + std::string(changed["reviewId"]),
            {{"expectedRevision", 1}, {"review", changed}});
    };
    QCOMPARE(change(2).status, 409);
    QCOMPARE(change(1).json()["progress"]["stability"], 4.5);
}

void TestDevserverStudy::lateRatingCountsWhereItWasGiven_data() {
    QTest::addColumn<int>("first");
    QTest::addColumn<int>("late");
    QTest::addColumn<bool>("mastered");
    QTest::addColumn<int>("easy");
    QTest::newRow("forgotten between two Easy") << 4 << 1 << false << 1;
    QTest::newRow("the first of two Easy") << 1 << 4 << true << 2;
    QTest::newRow("between two Easy") << 4 << 4 << true << 3;
}

/// The newest rating is Easy.
void TestDevserverStudy::lateRatingCountsWhereItWasGiven() {
    QFETCH(const int, first);
    QFETCH(const int, late);
    DevServer server;
    ServerUser mina(server);
    const Json word = mina.anyWord();
    const auto masteredOnDays = [&] {
        int words = 0;
        const Json history = mina.read("/v1/study/history");
        for (const Json &day : history["days"]) words += day["masteredInSessionCount"].get<int>();
        return words;
    };
    const int before = masteredOnDays();
    mina.post("/v1/study/review", givenBefore(3, word, first));
    const Json newest = mina.post("/v1/study/review", givenBefore(1, word, 4)).json();
    const Json after = mina.post("/v1/study/review", givenBefore(2, word, late)).json()["progress"];
    QCOMPARE(after["nextReview"], newest["progress"]["nextReview"]);
    QTEST(int(after["consecutiveEasyCount"]), "easy");
    QTEST(bool(mina.read("/v1/words/" + std::string(word["id"]))["mastered"]), "mastered");
    QFETCH(const bool, mastered);
    QCOMPARE(masteredOnDays() - before, mastered ? 1 : 0);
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
    ServerUser mina(server);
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
    ServerUser mina(server);
    const auto word = mina.anyWord();
    const auto first = mina.post("/v1/study/review", rating(word, "r1", 1)).json();
    QCOMPARE(mina.post("/v1/study/review", rating(word, "r2", 4)).json(), first);
    QCOMPARE(mina.read("/v1/study/history/2026-07-01")["cards"].size(), 1u);
}

void TestDevserverStudy::twoEasyRatingsMasterWord() {
    DevServer server;
    ServerUser mina(server);
    const auto word = mina.anyWord();
    const auto path = "/v1/words/" + word["id"].get<std::string>();
    QCOMPARE(mina.post("/v1/study/review", rating(word, "r1", 4)).json()["autoMastered"], false);
    const Json second = rating(word, "r2", 4, "2026-07-02");
    QCOMPARE(mina.post("/v1/study/review", second).json()["autoMastered"], true);
    QCOMPARE(mina.read(path)["mastered"], true);
    const auto correct = [&](const std::string &id, int quality, int revision) {
        return mina.send("PATCH", "/v1/study/review/" + id,
            {{"expectedRevision", revision}, {"review", rating(word, id, quality)}});
    };
    QCOMPARE(correct("r1", 1, 1).status, 409);
    QCOMPARE(correct("r2", 3, 1).json()["autoMastered"], false);
    QCOMPARE(mina.read(path)["mastered"], false);
    QCOMPARE(correct("r2", 4, 2).json()["autoMastered"], true);
    mina.send("PATCH", path + "/mastered", {{"mastered", false}});
    correct("r2", 3, 3);
    QCOMPARE(correct("r2", 4, 4).json()["autoMastered"], false);  // it is learnt again
}

/// But earlier days stay as they were.
void TestDevserverStudy::reportLeavesOutMasteryTakenBack() {
    DevServer server;
    ServerUser mina(server);
    const std::string today = mina.read("/v1/study/quiz-deck")["studyDate"];
    const auto mastered = [&](const std::string &day) {
        return mina.read("/v1/study/history/" + day)["masteredInSessionCount"].get<int>();
    };
    for (const auto &day : {std::string("2026-07-02"), today}) {
        const auto word = mina.anyWord();
        const auto id = day + word["id"].get<std::string>();
        mina.post("/v1/study/review", rating(word, id + "1", 4, "2026-07-01"));
        mina.post("/v1/study/review", rating(word, id + "2", 4, day));
        const int before = mastered(day);
        QVERIFY(before > 0);
        mina.send("PATCH", "/v1/words/" + word["id"].get<std::string>() + "/mastered",
            {{"mastered", false}});
        QCOMPARE(mastered(day), day == today ? before - 1 : before);
        for (const int quality : {3, 4})
            mina.send("PATCH", "/v1/study/review/" + id + "2",
                {{"expectedRevision", quality - 2},
                    {"review", rating(word, id + "2", quality, day)}});
        QCOMPARE(mastered(day), before - 1);  // nor does a corrected rating count
    }
}

/// A word that is never remembered twice in a row stays in the learning state.
void TestDevserverStudy::flagsWordForgottenOftenEnough() {
    DevServer server;
    ServerUser mina(server);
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
    ServerUser mina(server);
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
    ServerUser mina(server);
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
    QCOMPARE(mina.read("/v1/study/due-count")["count"], 1);
    QCOMPARE(deck["cards"].size(), 2u);
    QCOMPARE(deck["cards"][0]["word"]["id"], ids[0]);
    QCOMPARE(deck["completedWordIds"], Json::array({ids[1]}));
    mina.send("DELETE", "/v1/words/" + std::string(ids[0]));
    QCOMPARE(mina.read("/v1/study/due-count")["count"], 1);  // one of the others replaces it
    server.forward(24h);
    QCOMPARE(mina.post("/v1/auth/refresh").status, 204);
    QCOMPARE(mina.read("/v1/study/quiz-deck?locale=ko")["initialized"], false);
    QVERIFY(mina.read("/v1/study/due-count")["count"] > 2);
}

/// On a new day without a connection, the quiz goes on with the cards of the day before.
void TestDevserverStudy::wordsRatedBeforeTheDeckCount() {
    DevServer server;
    ServerUser mina(server);
    mina.send("PATCH", "/v1/study/settings", {{"sessionSize", 3}});
    const Json due = mina.read("/v1/study/due?limit=4")["cards"];
    const std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    mina.post("/v1/study/review", rating(due[0]["word"], "r1", 3, day));
    const Json rest = {due[1]["word"]["id"], due[2]["word"]["id"]};
    QCOMPARE(mina.post("/v1/study/quiz-deck", {{"studyDate", day}, {"wordIds", rest}})
                 .json()["initialized"],
        true);
    QCOMPARE(mina.read("/v1/study/quiz-deck")["initialized"], true);
}

void TestDevserverStudy::shortDeckIsFilledWithNewWords() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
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
    QCOMPARE(mina.read("/v1/study/due-count")["count"], 2);
    QCOMPARE(choose({third, first})["cards"].size(), 3u);
    QCOMPARE(deck()["initialized"], true);
    mina.send("PATCH", "/v1/study/settings", {{"sessionSize", 4}});
    QCOMPARE(choose({add("四"), add("五")})["cards"].size(), 4u);

    // others replace the removed ones, for example after unsubscribing from a wordbook
    mina.send("DELETE", "/v1/words/" + std::string(second));
    QCOMPARE(deck()["initialized"], false);
    QCOMPARE(choose(Json::array({add("六")}))["cards"].size(), 4u);

    // words of other filters come tomorrow
    mina.send("PATCH", "/v1/study/settings", {{"sessionSize", 10}});
    QCOMPARE(deck()["initialized"], false);
    server.rows("update words set jlptLevel = 3");
    mina.send("PATCH", "/v1/study/settings", {{"jlptFilter", 3}});
    QCOMPARE(deck()["initialized"], true);
}

/// Whatever the hour of the last rating. Words that are being learnt come first.
void TestDevserverStudy::asksWordsOnTheirStudyDay() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const auto add = [&](const std::string &term, int state, const char *due) {
        const Json word = mina.add(term, term, term);
        mina.post("/v1/study/review", rating(word, term, 3));
        server.rows(
            "update progress set cardState = :state, nextReview = strftime('%Y-%m-%dT%H:%M:%fZ', "
            "'now', 'start of day', :due) where studyId = (select studyId from studies where "
            "wordId = :id)",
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

void TestDevserverStudy::deckLeavesOutWordsRatedForOtherDays_data() {
    QTest::addColumn<int>("day");
    QTest::addColumn<int>("quality");
    QTest::newRow("a rating of yesterday arrives late") << -1 << 4;
    QTest::newRow("the start of the day was moved after the next quiz") << 1 << 1;
}

void TestDevserverStudy::deckLeavesOutWordsRatedForOtherDays() {
    QFETCH(const int, day);
    QFETCH(const int, quality);
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const Json word = mina.add("一", "いち", "one"), other = mina.add("二", "に", "two");
    const std::string today = mina.read("/v1/study/quiz-deck")["studyDate"];
    mina.post(
        "/v1/study/quiz-deck", {{"studyDate", today}, {"wordIds", {word["id"], other["id"]}}});
    const QDate date = QDate::fromString(QString::fromStdString(today), Qt::ISODate).addDays(day);
    Json given = rating(word, "r1", quality, date.toString(Qt::ISODate).toStdString());
    if (quality == 1) given["nextReview"] = "2020-01-01T00:00:00.000Z";
    mina.post("/v1/study/review", given);
    const Json cards = mina.read("/v1/study/quiz-deck")["cards"];
    QCOMPARE(cards.size(), 1u);
    QCOMPARE(cards[0]["word"]["id"], other["id"]);
    QCOMPARE(mina.read("/v1/study/due-count")["count"], 1);
}

void TestDevserverStudy::holidaysEndNoStreak_data() {
    QTest::addColumn<QString>("how");
    QTest::addColumn<bool>("isQuizOpen");  // of the first day
    QTest::newRow("stops sharing") << "stops sharing" << false;
    QTest::newRow("empties the wordbook") << "empties the wordbook" << false;
    QTest::newRow("deletes the words") << "deletes the words" << false;
    QTest::newRow("stops sharing during the quiz") << "stops sharing" << true;
    QTest::newRow("deletes the words during the quiz") << "deletes the words" << true;
}

/// The pupil doesn't open Quelta while the teacher has nothing to study for the class.
void TestDevserverStudy::holidaysEndNoStreak() {
    QFETCH(const QString, how);
    QFETCH(const bool, isQuizOpen);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false, 0);
    Json word = jun.add("休み", "やすみ", "holiday");
    const auto book = jun.share(word);
    mina.post(book + "/subscribe");
    const auto today = [&] { return mina.read("/v1/study/quiz-deck")["studyDate"]; };
    mina.post("/v1/study/review", rating(word, "r1", 3, today()));
    server.rows("update progress set nextReview = '2020-01-01T00:00:00.000Z'");
    const auto afterDays = [&](int days) {
        server.forward(24h * days);
        jun.signIn("jun@example.com");
        mina.signIn("mina@example.com");
    };
    afterDays(1);
    if (isQuizOpen)
        mina.post("/v1/study/quiz-deck", {{"studyDate", today()}, {"wordIds", {word["id"]}}});
    const auto take = [&] {
        const std::string path = "/words/" + std::string(word["id"]);
        if (how == "stops sharing") jun.send("PATCH", book, {{"shared", false}});
        else jun.send("DELETE", (how == "deletes the words" ? "/v1" : book) + path);
    };
    const auto giveBack = [&] {
        if (how == "stops sharing") jun.send("PATCH", book, {{"shared", true}});
        if (how == "deletes the words") word = jun.add("休み", "やすみ", "holiday");
        jun.post(book + "/words", {{"wordId", word["id"]}});
    };
    take();
    afterDays(10);
    giveBack();
    QCOMPARE(mina.read("/v1/study/streak")["streakDays"], 1);
    afterDays(2);  // missed
    take();
    QCOMPARE(mina.read("/v1/study/streak")["streakDays"], 0);
}

void TestDevserverStudy::lookingWithNothingToStudyKeepsStreak_data() {
    QTest::addColumn<bool>("looks");
    QTest::addColumn<int>("streak");
    QTest::newRow("the pupil opens the quiz meanwhile") << true << 1;
    QTest::newRow("the pupil doesn't") << false << 0;
}

/// The teacher stops sharing to revise the wordbook, and shares it again on the same day.
void TestDevserverStudy::lookingWithNothingToStudyKeepsStreak() {
    QFETCH(const bool, looks);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false, 0);
    const Json word = jun.add("休み", "やすみ", "holiday");
    const auto book = jun.share(word);
    mina.post(book + "/subscribe");
    const Json day = mina.read("/v1/study/quiz-deck")["studyDate"];
    mina.post("/v1/study/review", rating(word, "r1", 3, day));
    server.rows("update progress set nextReview = '2020-01-01T00:00:00.000Z'");
    const auto wait = [&] {
        server.forward(24h);
        jun.signIn("jun@example.com");
        mina.signIn("mina@example.com");
    };
    wait();
    jun.send("PATCH", book, {{"shared", false}});
    if (looks) mina.read("/v1/study/quiz-deck");
    jun.send("PATCH", book, {{"shared", true}});
    wait();
    QTEST(int(mina.read("/v1/study/streak")["streakDays"]), "streak");
}

/// Fewer cards per day don't make up for what was missed.
void TestDevserverStudy::pastDaysKeepTheirGoal() {
    DevServer server;
    ServerUser mina(server);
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

void TestDevserverStudy::quizIsCompleteWithoutLostWords_data() {
    QTest::addColumn<bool>("isRatedFirst");
    QTest::newRow("lost before the last rating") << false;
    QTest::newRow("lost after the last rating") << true;
}

void TestDevserverStudy::quizIsCompleteWithoutLostWords() {
    QFETCH(const bool, isRatedFirst);
    DevServer server;
    ServerUser mina(server);
    const Json kept = mina.add("一", "いち", "one"), deleted = mina.add("二", "に", "two"),
               mastered = mina.add("三", "さん", "three");
    const Json day = mina.read("/v1/study/quiz-deck")["studyDate"];
    mina.post("/v1/study/quiz-deck",
        {{"studyDate", day}, {"wordIds", {kept["id"], deleted["id"], mastered["id"]}}});
    const auto rate = [&] { mina.post("/v1/study/review", rating(kept, "r1", 3, day)); };
    if (isRatedFirst) rate();
    mina.send("PATCH", "/v1/words/" + mastered["id"].get<std::string>() + "/mastered",
        {{"mastered", true}});
    mina.send("DELETE", "/v1/words/" + deleted["id"].get<std::string>());
    if (!isRatedFirst) rate();
    QCOMPARE(mina.read("/v1/study/achievements")["achievements"][0]["type"], "first_quiz");
}

void TestDevserverStudy::restEndsNoStreak_data() {
    QTest::addColumn<QByteArray>("due");
    QTest::addColumn<QByteArray>("added");  // another word
    QTest::addColumn<int>("streak");
    QTest::newRow("due today") << QByteArray("+0 days") << QByteArray("+0 days") << 1;
    QTest::newRow("due later") << QByteArray("+3 days") << QByteArray("+0 days") << 1;
    QTest::newRow("due yesterday") << QByteArray("-1 days") << QByteArray("+0 days") << 0;
    QTest::newRow("a new word yesterday") << QByteArray("+3 days") << QByteArray("-1 days") << 1;
    QTest::newRow("a new word 2 days ago") << QByteArray("+3 days") << QByteArray("-2 days") << 0;
}

/// The learner has studied 4 days ago, and nothing was due since.
void TestDevserverStudy::restEndsNoStreak() {
    QFETCH(const QByteArray, due);
    QFETCH(const QByteArray, added);
    QFETCH(const int, streak);
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    mina.post("/v1/study/reset");
    const Json word = mina.add("一", "いち", "one"), other = mina.add("二", "に", "two");
    const auto day = [](int ago) {
        return QDateTime::currentDateTimeUtc().addDays(-ago).toString("yyyy-MM-dd").toStdString();
    };
    const auto read = [&] { return mina.read("/v1/study/streak")["streakDays"]; };
    mina.post("/v1/study/review", rating(word, "r1", 3, day(4)));
    const char *const time = "strftime('%Y-%m-%dT%H:%M:%fZ', 'now', 'start of day', :in)";
    server.rows(std::string("update progress set nextReview = ") + time, {{"in", due}});
    for (const auto &[id, in] :
        {std::pair(word["id"], QByteArray("-5 days")), {other["id"], added}})
        server.rows(std::string("update words set createdAt = ") + time + " where id = :id",
            {{"in", in}, {"id", id}});
    QCOMPARE(read(), streak);
    mina.post("/v1/study/review", rating(other, "r2", 3, day(0)));
    QCOMPARE(read(), streak + 1);
    server.rows("update progress set nextReview = '2020-01-01T00:00:00.000Z'");
    QCOMPARE(read(), streak + 1);
}

void TestDevserverStudy::lateRatingsKeepRestDays_data() {
    QTest::addColumn<int>("arrival");  // days later
    QTest::addColumn<QString>("change");
    QTest::newRow("a word is added") << 1 << "add";
    QTest::newRow("a wordbook is shared again") << 1 << "share";
    QTest::newRow("a word was added before they arrive") << 2 << "add";
}

/// All words were rated offline, and on the evening of the next day there is another one.
void TestDevserverStudy::lateRatingsKeepRestDays() {
    QFETCH(const int, arrival);
    QFETCH(const QString, change);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false, 0);
    const std::string book = jun.share(jun.add("二", "に", "two"));
    mina.post(book + "/subscribe");
    jun.send("PATCH", book, {{"shared", false}});
    const Json word = mina.add("一", "いち", "one");
    const std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    const auto wait = [&] {
        server.forward(24h);
        jun.signIn("jun@example.com");
        mina.signIn("mina@example.com");
        mina.read("/v1/words");
    };
    const auto send = [&] { mina.post("/v1/study/review", rating(word, "r1", 3, day)); };
    wait();
    if (arrival == 1) send();
    if (change == "add") mina.add("三", "さん", "three");
    else jun.send("PATCH", book, {{"shared", true}});
    wait();
    if (arrival == 2) send();
    QCOMPARE(mina.read("/v1/study/streak")["streakDays"], 1);
}

/// The learner has missed a day, and then sends ratings of an earlier one from another device.
void TestDevserverStudy::lateRatingsHideNoMissedDay() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false, 0);
    const Json word = mina.add("一", "いち", "one"), other = mina.add("二", "に", "two");
    const auto today = [&] { return std::string(mina.read("/v1/study/quiz-deck")["studyDate"]); };
    const auto rate = [&](const Json &rated, const std::string &id, const std::string &day,
                          int days) {
        Json given = rating(rated, id, 3, day);
        given["scheduledDays"] = days;
        given["nextReview"] = server.rows("select now(:in) as at", {{"in", days * 86400}})[0]["at"];
        mina.post("/v1/study/review", given);
    };
    const auto wait = [&] { server.forward(24h), mina.signIn("mina@example.com"); };
    const std::string first = today();
    rate(word, "r1", first, 1);
    for (int i = 0; i < 2; ++i) wait();  // the word was due yesterday
    rate(word, "r2", today(), 9);
    QCOMPARE(mina.read("/v1/study/streak")["streakDays"], 1);
    Json late = rating(other, "r3", 3, first);
    late["scheduledDays"] = 9;
    late["nextReview"] = server.rows("select now(7 * 86400) as at")[0]["at"];
    mina.post("/v1/study/review", late);
    QCOMPARE(mina.read("/v1/study/streak")["streakDays"], 1);
}

void TestDevserverStudy::dayWithoutAnythingLeftKeepsStreak_data() {
    QTest::addColumn<QString>("done");
    QTest::addColumn<int>("streak");
    QTest::newRow("mastered") << "mastered" << 2;
    QTest::newRow("deleted") << "deleted" << 2;
    QTest::newRow("mastered later") << "mastered later" << 1;
}

/// The only word of that day's quiz leaves it before it is rated.
void TestDevserverStudy::dayWithoutAnythingLeftKeepsStreak() {
    QFETCH(const QString, done);
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    mina.post("/v1/study/reset");
    const auto day = [&] { return std::string(mina.read("/v1/study/quiz-deck")["studyDate"]); };
    const auto wait = [&] { server.forward(24h), mina.signIn("mina@example.com"); };
    mina.post("/v1/study/review", rating(mina.add("一", "いち", "one"), "r1", 3, day()));
    server.rows("update progress set nextReview = '2100-01-01T00:00:00.000Z'");
    const std::string word = mina.add("二", "に", "two")["id"];
    wait();
    mina.post("/v1/study/quiz-deck", {{"studyDate", day()}, {"wordIds", {word}}});
    if (done == "mastered later") wait();
    if (done == "deleted") mina.send("DELETE", "/v1/words/" + word);
    else mina.send("PATCH", "/v1/words/" + word + "/mastered", {{"mastered", true}});
    if (done != "mastered later") wait();
    mina.post("/v1/study/review", rating(mina.add("三", "さん", "three"), "r2", 3, day()));
    QTEST(int(mina.read("/v1/study/streak")["streakDays"]), "streak");
}

void TestDevserverStudy::earlierStartKeepsStreak_data() {
    QTest::addColumn<int>("start");
    QTest::addColumn<int>("hours");  // until it is changed
    QTest::newRow("after today's quiz, before the next day") << 9 << 0;
    QTest::newRow("on the next day") << 9 << 2;
    QTest::newRow("before the next quiz") << 23 << 24;
}

/// The learner studies at 8 every morning, and lets the day start at 7.
void TestDevserverStudy::earlierStartKeepsStreak() {
    QFETCH(const int, start);
    QFETCH(const int, hours);
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    mina.post("/v1/study/reset");
    const auto wait = [&](std::chrono::seconds time) {
        server.forward(time);
        mina.signIn("mina@example.com");
    };
    const auto startAt = [&](int hour) {
        mina.send("PATCH", "/v1/study/settings", {{"notificationHour", hour}});
    };
    const QTime korea = QDateTime::currentDateTimeUtc().addSecs(9 * 3600).time();
    wait(24h + std::chrono::seconds(korea.secsTo({8, 0})));
    startAt(start);
    const std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    mina.post("/v1/study/review", rating(mina.add("一", "いち", "one"), "r", 3, day));
    server.rows("update progress set nextReview = '2020-01-01T00:00:00.000Z'");
    wait(std::chrono::hours(hours));
    startAt(7);
    wait(std::chrono::hours(24 - hours));
    QCOMPARE(mina.read("/v1/study/streak")["streakDays"], 1);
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
    ServerUser mina(server, "mina@example.com", false);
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
    ServerUser mina(server);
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
        ServerUser demo(server, "demo@example.com", true, 400);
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

/// The quiz that is open doesn't know that they have replaced the words.
void TestDevserverStudy::copiesContinueQuizOfTheirOriginals() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const auto travel = server.rows("select id from wordbooks where name = '여행 일본어'")[0]["id"]
                            .get<std::string>();
    mina.post("/v1/wordbooks/" + travel + "/subscribe");
    const Json words = mina.read("/v1/study/new-pool?count=2")["words"];
    const std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    const Json chosen = {{"studyDate", day}, {"wordIds", {words[0]["id"], words[1]["id"]}}};
    QCOMPARE(mina.post("/v1/study/quiz-deck", chosen).json()["cards"].size(), 2u);
    QCOMPARE(mina.post("/v1/study/review", rating(words[0], "r1", 3, day)).status, 200);

    mina.post("/v1/wordbooks/" + travel + "/copy", {{"name", "Mine"}});
    QCOMPARE(mina.post("/v1/study/review", rating(words[1], "r2", 3, day)).status, 200);
    const Json correction = {{"expectedRevision", 1}, {"review", rating(words[0], "r1", 1, day)}};
    QCOMPARE(mina.send("PATCH", "/v1/study/review/r1", correction).json()["revision"], 2);
    QCOMPARE(mina.read("/v1/study/quiz-deck")["cards"].size(), 2u);
    QCOMPARE(mina.read("/v1/study/history/" + day)["cards"].size(), 2u);

    // another device fills the deck
    mina.send("PATCH", "/v1/study/settings", {{"sessionSize", 3}});
    const Json copied = mina.read("/v1/words/" + std::string(words[0]["id"]))["id"],
               more = {{"studyDate", day}, {"wordIds", {copied, mina.anyWord()["id"]}}};
    QCOMPARE(mina.post("/v1/study/quiz-deck", more).json()["cards"].size(), 3u);
}

void TestDevserverStudy::openQuizRatesWordsAsTheyWereAsked_data() {
    QTest::addColumn<bool>("copied");
    QTest::addColumn<bool>("subscribed");
    QTest::addColumn<int>("days");  // until the quiz is finished
    QTest::addColumn<QString>("rated");
    QTest::newRow("only the corrected word is left") << false << true << 0 << "つらい";
    QTest::newRow("the learner has copied the former one") << true << true << 0 << "からい";
    QTest::newRow("the same, a day later") << true << true << 1 << "からい";
    QTest::newRow("the learner has nothing but the copy") << true << false << 0 << "からい";
}

/// The owner of a word corrects it meanwhile.
void TestDevserverStudy::openQuizRatesWordsAsTheyWereAsked() {
    QFETCH(const bool, copied);
    QFETCH(const bool, subscribed);
    QFETCH(const int, days);
    QFETCH(const QString, rated);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto word = jun.add("辛い", "からい", "spicy");
    const auto book = jun.share(word);
    mina.post(book + "/subscribe");
    std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    mina.post("/v1/study/quiz-deck", {{"studyDate", day}, {"wordIds", {word["id"]}}});
    server.forward(24h * days);
    jun.signIn("jun@example.com");
    mina.signIn("mina@example.com");
    day = mina.read("/v1/study/quiz-deck")["studyDate"];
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

void TestDevserverStudy::openQuizCountsWithdrawnWords_data() {
    QTest::addColumn<QString>("taken");
    QTest::addColumn<int>("days");       // until the quiz is finished
    QTest::addColumn<bool>("replaced");  // another device has filled up the quiz
    QTest::addColumn<int>("status");
    QTest::addColumn<int>("cards");
    QTest::newRow("deleted") << "word" << 0 << false << 200 << 1;
    QTest::newRow("deleted and replaced") << "word" << 0 << true << 200 << 1;
    QTest::newRow("deleted, a day later") << "word" << 1 << false << 200 << 1;
    QTest::newRow("wordbook deleted, a day later") << "wordbook" << 1 << false << 200 << 1;
    QTest::newRow("the learner's own") << "own word" << 1 << false << 404 << 0;
}

/// The learner rates it without a connection, and sends the rating later.
void TestDevserverStudy::openQuizCountsWithdrawnWords() {
    QFETCH(const QString, taken);
    QFETCH(const int, days);
    QFETCH(const bool, replaced);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false, 0);
    ServerUser &owner = taken == "own word" ? mina : jun;
    const Json word = owner.add("工場", "こうじょう", "factory");
    const std::string book = owner.share(word);
    if (taken != "own word") mina.post(book + "/subscribe");
    const auto today = [&] { return mina.read("/v1/study/quiz-deck")["studyDate"]; };
    const auto chooseWord = [&](const Json &chosen) {
        mina.post("/v1/study/quiz-deck", {{"studyDate", today()}, {"wordIds", {chosen["id"]}}});
    };
    chooseWord(word);
    server.forward(24h * days);
    jun.signIn("jun@example.com");
    mina.signIn("mina@example.com");
    owner.send("DELETE", taken == "wordbook" ? book : "/v1/words/" + std::string(word["id"]));
    const std::string day = today();
    if (replaced) chooseWord(mina.add("駅", "えき", "station"));
    QTEST(mina.post("/v1/study/review", rating(word, "r1", 3, day)).status, "status");
    QCOMPARE(mina.read("/v1/study/streak")["streakDays"], 1);
    QTEST(int(mina.read("/v1/study/history/" + day)["cards"].size()), "cards");
}

void TestDevserverStudy::quizAsksFormerWordAndCorrectedOne_data() {
    QTest::addColumn<bool>("byOwner");
    QTest::newRow("the owner corrects the word, and adds the former one again") << true;
    QTest::newRow("the learner corrects the own copy") << false;
}

/// Both are wanted, and the deck of the day has one of them already.
void TestDevserverStudy::quizAsksFormerWordAndCorrectedOne() {
    QFETCH(const bool, byOwner);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json word = jun.add("辛い", "からい", "spicy"), correction = {{"reading", "つらい"}};
    const std::string book = jun.share(word);
    mina.post(book + "/subscribe");
    const std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    int ratings = 0;
    const auto rateAll = [&] {
        Json ids = Json::array();
        const Json pool = mina.read("/v1/study/new-pool");
        for (const Json &fresh : pool["words"]) ids += fresh["id"];
        const Json deck =
            mina.post("/v1/study/quiz-deck", {{"studyDate", day}, {"wordIds", ids}}).json();
        for (const Json &card : deck["cards"])
            mina.post("/v1/study/review", rating(card["word"], std::to_string(++ratings), 3, day));
    };
    if (byOwner) {
        mina.post("/v1/study/quiz-deck", {{"studyDate", day}, {"wordIds", {word["id"]}}});
        jun.send("PATCH", "/v1/words/" + std::string(word["id"]), correction);
        jun.post(book + "/words", {{"wordId", jun.add("辛い", "からい", "spicy")["id"]}});
    } else {
        rateAll();
        mina.post(book + "/copy", {{"name", "Mine"}});
        mina.send("PATCH", "/v1/words/" + std::string(mina.words()[0]["id"]), correction);
    }
    rateAll();
    QCOMPARE(mina.read("/v1/study/history/" + day)["cards"].size(), 2u);
    QCOMPARE(mina.read("/v1/study/due-count")["count"], 0);
}

/// The learner has copied its words.
void TestDevserverStudy::quizLeavesOutHiddenWordbook() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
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

/// The copy of one teacher's word gets the reading that the other teacher's word has. Both can
/// still be rated differently.
void TestDevserverStudy::keepsRatingsOfWordsThatCorrectionJoins() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false);
    const Json word = jun.add("人気", "ひとけ", "sign of life");
    mina.post(sora.share(sora.add("人気", "にんき", "popularity")) + "/subscribe");
    const std::string book = jun.share(word), day = "2026-07-01";
    mina.post(book + "/subscribe");
    mina.post(book + "/copy", {{"name", "Mine"}});
    int ratings = 0;
    const Json words = mina.words();
    for (const Json &seen : words)
        mina.post("/v1/study/review", rating(seen, std::to_string(++ratings), 3, day));
    QCOMPARE(ratings, 2);
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]), {{"reading", "にんき"}});
    QCOMPARE(mina.read("/v1/study/history/" + day)["cards"].size(), 2u);
    for (int i = 0; i < ratings; ++i) {
        const std::string id = std::to_string(i + 1);
        const Json again = {{"expectedRevision", 1}, {"review", rating(words[i], id, 1, day)}};
        QCOMPARE(mina.send("PATCH", "/v1/study/review/" + id, again).status, 200);
    }
}

/// The learner has marked another word of the corrected term as mastered, and taken that back.
void TestDevserverStudy::correctionKeepsProgressOverMarkTakenBack() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json rated = jun.add("市場", "いちば", "market"),
               marked = jun.add("市場", "しじょう", "market");
    for (const Json &word : {rated, marked}) mina.post(jun.share(word) + "/subscribe");
    const auto pathOf = [](const Json &word) {
        return "/v1/words/" + word["id"].get<std::string>();
    };
    mina.post("/v1/study/review", rating(rated, "r1", 3));
    for (const bool mastered : {true, false})
        mina.send("PATCH", pathOf(marked) + "/mastered", {{"mastered", mastered}});
    jun.send("DELETE", pathOf(marked));
    jun.send("PATCH", pathOf(rated), {{"reading", "しじょう"}});
    QCOMPARE(mina.read("/v1/study/progress/" + rated["id"].get<std::string>())["reviewCount"], 1);
}

/// The learner has corrected an own word to a reading that is known better, and sees the former one
/// in somebody else's wordbook.
void TestDevserverStudy::formerReadingIsNewAfterCorrection() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json known = jun.add("市場", "しじょう", "market");
    const std::string book = jun.share(known), day = "2026-07-03";
    mina.post(book + "/subscribe");
    mina.post("/v1/study/review", rating(known, "r1", 3, "2026-07-01"));
    mina.post("/v1/study/review", rating(known, "r2", 3, "2026-07-02"));
    const Json own = mina.add("市場", "いちば", "market"),
               former = jun.add("市場", "いちば", "market");
    mina.post("/v1/study/review", rating(own, "r3", 3, day));
    mina.send("PATCH", "/v1/words/" + std::string(own["id"]), {{"reading", "しじょう"}});
    jun.post(book + "/words", {{"wordId", former["id"]}});
    mina.post("/v1/study/review", rating(former, "r4", 3, day));
    QCOMPARE(mina.read("/v1/study/history/" + day)["cards"].size(), 2u);
}

/// The learner corrects an own word, which the teacher has too, to one that is known better.
void TestDevserverStudy::joinedWordLeavesItsProgressToOthers() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json taught = jun.add("開く", "あく", "to open"),
               known = jun.add("開く", "ひらく", "to open"),
               own = mina.add("開く", "あく", "to open");
    for (const Json &word : {taught, known}) mina.post(jun.share(word) + "/subscribe");
    int day = 0;
    for (const Json &word : {known, known, taught}) {
        const std::string date = "2026-07-0" + std::to_string(++day);
        mina.post("/v1/study/review", rating(word, std::to_string(day), 3, date));
    }
    mina.send("PATCH", "/v1/words/" + std::string(own["id"]), {{"reading", "ひらく"}});
    const auto ratings = [&](const Json &word) {
        return mina.read("/v1/study/progress/" + std::string(word["id"]))["reviewCount"];
    };
    QCOMPARE(ratings(own), Json(2));
    QCOMPARE(ratings(taught), Json(1));
}

void TestDevserverStudy::correctionsLoseNoRatings_data() {
    QTest::addColumn<int>("ofOwn");
    QTest::addColumn<int>("ofTaught");
    QTest::addColumn<bool>("byTeacher");
    QTest::newRow("the teacher corrects the word, too") << 1 << 4 << true;
    QTest::newRow("the learner takes the correction back") << 5 << 2 << false;
}

/// The learner has corrected an own word as the teacher has it.
void TestDevserverStudy::correctionsLoseNoRatings() {
    QFETCH(const int, ofOwn);
    QFETCH(const int, ofTaught);
    QFETCH(const bool, byTeacher);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json taught = jun.add("開く", "ひらく", "to open"),
               own = mina.add("開く", "あく", "to open");
    mina.post(jun.share(taught) + "/subscribe");
    int day = 0;
    const auto rate = [&](const Json &word) {
        const std::string date = "2026-07-0" + std::to_string(++day);
        mina.post("/v1/study/review", rating(word, std::to_string(day), 3, date));
    };
    const auto correct = [](ServerUser &learner, const Json &word, const char *reading) {
        learner.send("PATCH", "/v1/words/" + std::string(word["id"]), {{"reading", reading}});
    };
    for (int i = 0; i < ofOwn; ++i) rate(own);
    for (int i = 0; i < ofTaught; ++i) rate(taught);
    correct(mina, own, "ひらく");
    rate(own);
    correct(byTeacher ? jun : mina, byTeacher ? taught : own, "あく");
    const auto ratings = [&](const Json &word) {
        const std::string id = word["id"];
        return mina.read("/v1/study/progress/" + id)["reviewCount"].get<int>();
    };
    QCOMPARE(ratings(own), std::max(ofOwn, ofTaught) + 1);
    QCOMPARE(ratings(taught), std::min(ofOwn, ofTaught));
    for (; day; --day)
        QCOMPARE(
            mina.read("/v1/study/history/2026-07-0" + std::to_string(day))["cards"].size(), 1u);
}

/// Their owner may write something private once they are no longer shared.
void TestDevserverStudy::historyKeepsWordsOfOthersAsTheyWere() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto word = jun.add("会計", "かいけい", "bill");
    const auto book = jun.share(word), path = "/v1/words/" + word["id"].get<std::string>();
    mina.post(book + "/subscribe");
    mina.post("/v1/study/review", rating(word, "r1", 1));
    const auto meaning = [&] {
        return mina.read("/v1/study/history/2026-07-01")["cards"][0]["word"]["meaning"];
    };
    const auto mistakes = [&] {
        return mina.read("/v1/ai/quiz-mistakes?limit=2&offset=0")["mistakes"].size();
    };
    jun.send("PATCH", path, {{"meaning", "check"}});
    QCOMPARE(meaning(), "check");
    QCOMPARE(mistakes(), 1u);
    jun.send("PATCH", book, {{"shared", false}});
    jun.send("PATCH", path, {{"meaning", "Tom owes me 20 euros"}});
    QCOMPARE(meaning(), "check");
    QCOMPARE(mistakes(), 0u);
    // pressed before, but it arrives late
    const Json mark = mina.send("PATCH", path + "/mastered", {{"mastered", true}}).json();
    QCOMPARE(mark["meaning"], "check");
    QCOMPARE(mark["mastered"], true);
    QCOMPARE(mina.send("PATCH", path + "/mastered", {{"mastered", false}}).status, 200);
    jun.send("DELETE", path);
    QCOMPARE(meaning(), "check");
    QCOMPARE(mina.post(book + "/report", {{"reason", "Rude"}}).status, 204);
    QVERIFY(mina.read("/v1/feedback/history?limit=9")["items"][0]["subject"].is_null());
}

void TestDevserverStudy::historyTranslatesWithdrawnWords_data() {
    QTest::addColumn<QString>("written");
    QTest::addColumn<QString>("korean");
    QTest::newRow("as in the dictionary") << "hospital" << "병원";
    QTest::newRow("own words") << "big hospital" << "병원, big hospital";
}

void TestDevserverStudy::historyTranslatesWithdrawnWords() {
    QFETCH(const QString, written);
    QFETCH(const QString, korean);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json entry = server.rows("select id from dictionary.entries where term = '病院'")[0];
    const auto word = jun.post("/v1/words?locale=en",
                             {{"dictionaryEntryId", entry["id"]}, {"term", "病院"},
                                 {"reading", "びょういん"}, {"meaning", written.toStdString()}})
                          .json();
    const auto book = jun.share(word);
    mina.post(book + "/subscribe");
    mina.post("/v1/study/review?locale=ko", rating(word, "r1", 1));
    jun.send("PATCH", book, {{"shared", false}});
    for (const auto &[locale, meaning] : {std::pair("en", written), std::pair("ko", korean)})
        QCOMPARE(QString::fromStdString(mina.read("/v1/study/history/2026-07-01?locale=" +
                     std::string(locale))["cards"][0]["word"]["meaning"]),
            meaning);
}

/// The rating comes from a device that doesn't know of the mark.
void TestDevserverStudy::asksMasteredWordThatWasMissed() {
    DevServer server;
    ServerUser mina(server);
    const Json word = mina.add("一", "いち", "one");
    const auto path = "/v1/words/" + word["id"].get<std::string>();
    const auto masteredAfter = [&](const char *review, int quality, const char *day) {
        mina.send("PATCH", path + "/mastered", {{"mastered", true}});
        server.forward(1min);
        mina.post("/v1/study/review", rating(word, review, quality, day));
        return mina.read(path)["mastered"];
    };
    QCOMPARE(masteredAfter("r1", 4, "2026-07-01"), true);
    QCOMPARE(masteredAfter("r2", 1, "2026-07-02"), false);
}

/// As before an exam: the word's meaning in the class isn't that of the first wordbook.
void TestDevserverStudy::quizShowsWordsOfChosenWordbook() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), ari(server, "ari@example.com", false),
        mina(server, "mina@example.com", false);
    mina.post(jun.share(jun.add("屋根", "やね", "roof")) + "/subscribe");
    const auto book = ari.share(ari.add("屋根", "やね", "tiled roof"));
    mina.post(book + "/subscribe");
    const auto asked = [&] { return mina.read("/v1/study/new-pool")["words"][0]["meaning"]; };
    QCOMPARE(asked(), "roof");
    mina.send("PATCH", "/v1/study/settings", {{"wordbookIds", {book.substr(book.rfind('/') + 1)}}});
    QCOMPARE(asked(), "tiled roof");
}

void TestDevserverStudy::countsNoMasteredCards() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const Json studied = mina.add("工場", "こうじょう", "factory"),
               other = mina.add("二", "に", "two");
    mina.post("/v1/study/review", rating(studied, "r1", 1));
    const auto count = [&](const char *state) {
        return int(mina.read("/v1/study/card-state-distribution")[state]);
    };
    QVERIFY(count("learning") == 1 && count("new") == 1);
    for (const Json &word : {studied, other})
        mina.send(
            "PATCH", "/v1/words/" + std::string(word["id"]) + "/mastered", {{"mastered", true}});
    QVERIFY(count("learning") == 0 && count("new") == 0);
}

/// So that nobody practises the mistake later.
void TestDevserverStudy::historyKeepsCorrectionOfWithdrawnWord() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json word = jun.add("掃除", "そじ", "cleaning");
    const std::string book = jun.share(word);
    mina.post(book + "/subscribe");
    mina.post("/v1/study/review", rating(mina.words()[0], "r1", 3));
    const auto correct = [&](const char *reading) {
        jun.send("PATCH", "/v1/words/" + std::string(word["id"]), {{"reading", reading}});
    };
    correct("そうじ");
    mina.post(book + "/unsubscribe");
    correct("ひみつ");
    const Json card = mina.read("/v1/study/history/2026-07-01")["cards"][0];
    QCOMPARE(card["word"]["reading"], "そうじ");
    QCOMPARE(card["word"]["meaning"], "cleaning");
}

/// A Korean teacher corrects 金 from "money" to "gold", which somebody reads in English.
void TestDevserverStudy::historyTranslatesCorrectedWord() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json entry =
        server.rows("select id from dictionary.entries where (term, reading) = ('金', 'かね')")[0];
    const Json word = jun.post("/v1/words?locale=ko",
                             {{"dictionaryEntryId", entry["id"]}, {"term", "金"},
                                 {"reading", "かね"}, {"meaning", "돈"}})
                          .json();
    const std::string book = jun.share(word);
    mina.post(book + "/subscribe");
    mina.post("/v1/study/review", rating(mina.words()[0], "r1", 3));
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]) + "?locale=ko",
        {{"reading", "きん"}, {"meaning", "금"}});
    mina.post(book + "/unsubscribe");
    for (const auto &[locale, meaning] : {std::pair("en", "gold"), {"ko", "금"}}) {
        const std::string day = std::string("/v1/study/history/2026-07-01?locale=") + locale;
        const std::string told = mina.read(day)["cards"][0]["word"]["meaning"];
        QVERIFY2(told.starts_with(meaning), told.c_str());
    }
}

void TestDevserverStudy::asksUnmasteredWordsAgain() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const Json word = mina.add("工場", "こうじょう", "factory");
    mina.post("/v1/study/review", rating(word, "r1", 4));
    server.rows("update progress set cardState = 2, nextReview = '2099-01-01T00:00:00.000Z'");
    for (const bool mastered : {true, false}) {
        QCOMPARE(mina.read("/v1/study/due?locale=en")["cards"].size(), 0u);
        mina.send("PATCH", "/v1/words/" + std::string(word["id"]) + "/mastered",
            {{"mastered", mastered}});
        server.rows("update mastered set at = now(-86400)");
    }
    QCOMPARE(mina.read("/v1/study/due?locale=en")["cards"].size(), 1u);
}

/// The learner takes that back on the same day, and the answer to it is lost.
void TestDevserverStudy::continuesWordsMasteredByMistake() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const Json word = mina.add("工場", "こうじょう", "factory");
    const auto master = [&](bool mastered) {
        mina.send("PATCH", "/v1/words/" + std::string(word["id"]) + "/mastered",
            {{"mastered", mastered}});
    };
    const auto learnt = [&] { return server.rows("select * from progress"); };
    Json last;
    for (const int quality : {3, 4}) {
        const std::string day = "2026-07-0" + std::to_string(quality);
        last = rating(word, day, quality, day);
        last["stability"] = 90;
        mina.post("/v1/study/review", last);
        const auto before = learnt();
        for (const bool mastered : {true, false, false}) master(mastered);
        server.rows("update learntAgain set at = now(-1)");  // nobody rates it in the same moment
        QCOMPARE(learnt(), before);
    }
    // the second Easy rating masters it
    last.update({{"reviewId", "last"}, {"studyDate", "2026-07-05"}});
    QCOMPARE(mina.post("/v1/study/review", last).json()["autoMastered"], true);
    master(false);
    QCOMPARE(learnt()[0]["stability"], 90.0);
    QCOMPARE(learnt()[0]["nextReview"], last["nextReview"]);
    last.update({{"quality", 1}, {"stability", 1}});
    mina.send("PATCH", "/v1/study/review/last", {{"expectedRevision", 1}, {"review", last}});
    QCOMPARE(learnt()[0]["stability"], 1.0);
}

void TestDevserverStudy::showsReadableSentences_data() {
    QTest::addColumn<int>("level");
    QTest::addColumn<QString>("term");
    QTest::addColumn<int>("hardest");
    QTest::addColumn<int>("count");
    QTest::newRow("for a beginner") << 5 << "新聞" << 5 << 2;
    QTest::newRow("for somebody who knows more") << 4 << "新聞" << 4 << 3;
    QTest::newRow("all") << 1 << "新聞" << 2 << 4;
    QTest::newRow("the easiest if all are hard") << 5 << "大切" << 3 << 2;
}

void TestDevserverStudy::showsReadableSentences() {
    QFETCH(int, level);
    DevServer server;
    ServerUser mina(server);
    mina.send("PUT", "/v1/profile", {{"jlptLevel", level}});
    QFETCH(QString, term);
    const Json entry = mina.find(term.toStdString())[0]["id"];
    const Json found =
        mina.post("/v1/dictionary-entries/examples/batch", {{"dictionaryEntryIds", {entry}}})
            .json()["examplesByEntry"][entry.get<std::string>()];
    QTEST(int(found.size()), "count");
    Json levels = Json::array();
    for (const auto &example : found)
        levels.push_back(server.rows(
            "select level from dictionary.sentences where ja = :sentenceJa", example)[0]["level"]);
    QVERIFY(std::ranges::is_sorted(levels, std::greater()));
    QTEST(levels.back().get<int>(), "hardest");
}

QTEST_GUILESS_MAIN(TestDevserverStudy)
#include "test_devserver_study.moc"
