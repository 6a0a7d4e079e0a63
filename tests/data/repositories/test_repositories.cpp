#include "core/http/fake_http.h"
#include "core/json/codec.h"
#include "data/api/examples_api.h"
#include "data/api/words_api.h"
#include "data/repositories/auth_repository.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/extension_connection_repository.h"
#include "data/repositories/feedback_repository.h"
#include "data/repositories/profile_repository.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/reference_repositories.h"
#include "data/repositories/study_repository.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "domain/quiz/build_review.h"
#include "result_of.h"
#include <QtTest>

/// All repositories with a fake server.
struct Repositories {
    FakeHttp server;
    QString language = "en";
    QueltaApiClient api{server, [this] { return language; }};
    AuthRepository accounts{api};
    DictionaryRepository dictionary{api};
    FeedbackRepository feedback{api};
    GrammarRepository grammar{api};
    IdiomRepository idioms{api};
    QuizRepository quiz{api};
    QTemporaryDir folder;
    Preferences preferences{folder.path()};
    StudyRepository study{api, preferences, "mina"};
    WordRepository words{api, preferences, "mina"};
    WordbookRepository wordbooks{api};
    ProfileRepository profile{api};

    void answer(const Json &json) {
        server.answer = [text = jsonBytes(json)](
                            auto &) { return HttpResponse{.status = 200, .body = text}; };
    }
    void answer(const HttpFailure &failure) {
        server.answer = [failure](auto &) -> HttpResponse { throw failure; };
    }
    /// The last request in one line.
    QByteArray asked() const {
        const HttpRequest &last = server.requests.last();
        return last.method + ' ' + last.path + (last.json.isEmpty() ? "" : ' ' + last.json);
    }
};

static const WordResponse cat = {.dictionaryEntryId = "e1",
    .id = "w1",
    .jlptLevel = 5,
    .meaning = "cat",
    .reading = "ねこ",
    .term = "猫"};

class TestRepositories : public QObject {
    Q_OBJECT
private slots:
    void omittedParametersHaveDefaults_data();
    void omittedParametersHaveDefaults();
    void repeatsChangeIfResponseIsLost_data();
    void repeatsChangeIfResponseIsLost();
    void repeatsNoChangeThatWasChangedBack_data();
    void repeatsNoChangeThatWasChangedBack();
    void correctsWordOfLostCreation();
    void sendsCurrentLanguage();
    void newWordsGetProgress();
    void asksOnceForEachEntry();
    void missingProgressIsNoFailure();
    void convertsRatingToReview();
    void studyingEarlierTeachesAsMuch();
    void dayStartFollowsSummerTime_data();
    void dayStartFollowsSummerTime();
    void dayStartStaysWhereAnotherDeviceHasPutIt();
    void dayStartMovesOnceInTwoTimeZones();
    void wordPutBackToLearningReturns();
    void cachesLevelButNoFailure();
};

using Call = std::function<void(Repositories &)>;
Q_DECLARE_METATYPE(Call)

void TestRepositories::omittedParametersHaveDefaults_data() {
    QTest::addColumn<Call>("call");
    const auto row = [](const char *request, auto call) {
        QTest::newRow(request) << Call([call](Repositories &all) { std::ignore = call(all); });
    };
    row(R"(POST /v1/auth/signup {"email":"a@b.c","jlptLevel":5,"nickname":null,"password":"pw","privacyAgreed":true,"termsAgreed":true})",
        [](auto &all) { return all.accounts.signup("a@b.c", 5, "pw"); });
    row("GET /v1/words?limit=30&scope=mastered&sort=alphabetical&offset=0&locale=en",
        [](auto &all) { return all.words.list(WordListScope::Mastered, WordSort::Alphabetical); });
    row("GET /v1/words?scope=active&sort=newest&offset=0&locale=en",
        [](auto &all) { return all.words.allActive(); });
    row("GET /v1/words?limit=5&scope=all&sort=random&offset=0&locale=en",
        [](auto &all) { return all.words.random(5); });
    row("GET /v1/words?limit=200&scope=all&sort=random&offset=0&locale=en",
        [](auto &all) { return all.quiz.distractorPool(); });
    row("GET /v1/wordbooks/b1/words?sort=newest&offset=0&locale=en",
        [](auto &all) { return all.wordbooks.words("b1"); });
    row("GET /v1/dictionary?q=neko&locale=en&expand=false",
        [](auto &all) { return all.dictionary.lookup("neko"); });
    row("GET /v1/dictionary?q=neko&locale=ko&expand=true",
        [](auto &all) { return all.dictionary.lookup("neko", true, "ko"); });
    row(R"(POST /v1/dictionary/batch {"aiFallback":null,"cacheOnly":null,"locale":null,"terms":["猫"]})",
        [](auto &all) { return all.dictionary.batchLookup({"猫"}); });
    row(R"(POST /v1/dictionary/error-reports {"detail":"reading","dictionaryEntryId":null,"kanjiCharacter":null,"note":null,"subjectKind":"dictionary_entry"})",
        [](auto &all) {
            return all.dictionary.reportError(SubmitErrorReportRequestDetail::reading, {}, {}, {});
        });
    row(R"(POST /v1/dictionary/error-reports {"detail":"meaning","dictionaryEntryId":null,"kanjiCharacter":"猫","note":"No","subjectKind":"kanji"})",
        [](auto &all) {
            return all.dictionary.reportError(
                SubmitErrorReportRequestDetail::meaning, {}, "猫", "No");
        });
    row(R"(POST /v1/feedback {"category":null,"message":"Good"})",
        [](auto &all) { return all.feedback.send("Good", {}); });
    row("GET /v1/grammar?limit=50&offset=0&level=5",
        [](auto &all) { return all.grammar.browse(5); });
    row("GET /v1/idioms?limit=50&offset=0&type=kotowaza",
        [](auto &all) { return all.idioms.browse(50, 0, {}, "kotowaza"); });
    row("GET /v1/study/daily-stats?days=30",
        [](auto &all) { return all.study.recentDailyStats(); });
    row(R"(POST /v1/study/daily-stats/writing {"known":false})",
        [](auto &all) { return all.study.incrementWriting(); });
    row(R"(POST /v1/study/quiz-deck?locale=en {"studyDate":"2026-07-01","wordIds":["w1"]})",
        [](auto &all) {
            return all.study.resolveQuizDeck(*DateTime::fromText("2026-07-01"), {"w1"});
        });
    row("GET /v1/study/history/0987-01-07?locale=en", [](auto &all) {
        return all.study.historyDetail(*DateTime::fromText("0987-01-07T23:00:00Z"));
    });
}

void TestRepositories::omittedParametersHaveDefaults() {
    QFETCH(Call, call);
    Repositories all;
    call(all);
    QCOMPARE(all.server.requests.size(), 1);
    QCOMPARE(all.asked(), QTest::currentDataTag());
}

void TestRepositories::repeatsChangeIfResponseIsLost_data() {
    QTest::addColumn<Call>("call");
    const auto row = [](const char *name, auto call) {
        QTest::newRow(name) << Call([call](Repositories &all) { resultOf(call(all)); });
    };
    row("avatar", [](auto &all) { return all.profile.uploadAvatar("picture"); });
    row("missing examples", [](auto &all) {
        return all.words.requestMissingContent("e1", RequestContentRequestKind::example);
    });
}

void TestRepositories::repeatsChangeIfResponseIsLost() {
    QFETCH(Call, call);
    Repositories all;
    all.server.answer = [&](auto &) -> HttpResponse {
        if (all.server.requests.size() == 1)
            throw HttpFailure(HttpFailure::ConnectionError, "closed");
        return {.status = 200, .body = jsonBytes(encode(AuthUserResponse()))};
    };
    call(all);
    QCOMPARE(all.server.requests.size(), 2);
}

void TestRepositories::repeatsNoChangeThatWasChangedBack_data() {
    QTest::addColumn<Call>("change");
    QTest::addColumn<Call>("back");
    const auto row = [](const char *name, auto change, auto back) {
        QTest::newRow(name) << Call([change](auto &all) { change(all).detach(); })
                            << Call([back](auto &all) { back(all).detach(); });
    };
    row(
        "wordbook", [](auto &all) { return all.wordbooks.removeWord("b1", "w1"); },
        [](auto &all) { return all.wordbooks.addWord("b1", "w1"); });
    row(
        "several in a wordbook",
        [](auto &all) { return all.wordbooks.addWords("b1", {"w1", "w2"}); },
        [](auto &all) { return all.wordbooks.removeWord("b1", "w1"); });
    row(
        "mastered", [](auto &all) { return all.words.setMastered(cat, true); },
        [](auto &all) { return all.words.setMastered(cat, false); });
    row(
        "meaning", [](auto &all) { return all.words.update("w1", {.meaning = "dog"}); },
        [](auto &all) { return all.words.update("w1", {.meaning = "cat"}); });
}

/// The server has the first change, but its response is lost only after the learner has thought
/// better of it.
void TestRepositories::repeatsNoChangeThatWasChangedBack() {
    QFETCH(Call, change);
    QFETCH(Call, back);
    Repositories all;
    int changes = 0;
    all.server.answer = [&](const HttpRequest &request) -> HttpResponse {
        if (request.method != "GET" && ++changes == 1) {
            back(all);
            throw HttpFailure(HttpFailure::ReceiveTimeout, "nobody answered");
        }
        return {.status = 200, .body = jsonBytes(encode(cat))};
    };
    change(all);
    QTest::qWait(10);
    QCOMPARE(changes, 2);
}

/// The word was created, but the response got lost. Meanwhile the learner has emptied some fields.
void TestRepositories::correctsWordOfLostCreation() {
    Repositories all;
    CreateWordRequest word = {.dictionaryEntryId = "e1",
        .meaning = "cat",
        .notes = "meows",
        .partOfSpeech = "noun",
        .reading = "ねこ",
        .tags = {"animal"},
        .term = "猫"};
    WordResponse made = cat;
    made.createdAt = momentNow();
    made.notes = word.notes;
    made.partOfSpeech = word.partOfSpeech;
    made.tags = word.tags;
    all.answer(HttpFailure(HttpFailure::ConnectionError, "closed"));
    QVERIFY_THROWS_EXCEPTION(HttpFailure, resultOf(all.words.create(word)));
    all.server.answer = [&](const HttpRequest &request) -> HttpResponse {
        const Json answer = request.path.contains("/auth/") ? encode(AuthUserResponse())
            : request.path.contains("/search")              ? encode(WordListResponse{1, {made}})
                                                            : encode(made);
        return {.status = 200, .body = jsonBytes(answer)};
    };
    word.notes = word.partOfSpeech = std::nullopt;
    word.tags.clear();
    resultOf(all.words.create(word));
    QCOMPARE(all.asked(),
        R"(PATCH /v1/words/w1?locale=en {"jlptLevel":null,"meaning":null,"notes":"","partOfSpeech":"","reading":null,"tags":[],"term":null})");
}

void TestRepositories::sendsCurrentLanguage() {
    Repositories all;
    all.answer(encode(cat));
    all.language = "ko";
    QCOMPARE(resultOf(all.words.get("w1")), cat);
    QCOMPARE(all.asked(), "GET /v1/words/w1?locale=ko");
}

void TestRepositories::newWordsGetProgress() {
    Repositories all;
    QVERIFY(resultOf(all.quiz.newCards(0)).isEmpty());
    QVERIFY(all.server.requests.isEmpty());
    all.answer(encode(NewPoolResponse{{cat}}));
    const auto cards = resultOf(all.quiz.newCards(5));
    QCOMPARE(all.asked(), "GET /v1/study/new-pool?count=5&locale=en");
    QCOMPARE(cards.size(), 1);
    QCOMPARE(cards[0].word, cat);
    QCOMPARE(cards[0].progress,
        (StudyProgressResponse{
            .easeFactor = 2.5, .nextReview = cards[0].progress.nextReview, .wordId = "w1"}));
    QVERIFY(std::chrono::system_clock::now() - cards[0].progress.nextReview.moment() <
        std::chrono::minutes(1));
}

void TestRepositories::asksOnceForEachEntry() {
    Repositories all;
    QVERIFY(resultOf(all.quiz.examplesByEntry({})).isEmpty());
    QVERIFY(all.server.requests.isEmpty());
    all.answer(encode(WordExampleBatchResponse{
        {{"e1", {{.id = "x1", .sentenceJa = "猫がいる。", .sentenceReading = "ねこがいる。"}}}}}));
    const auto sentences = resultOf(all.quiz.examplesByEntry({"e1", "e2", "e1"}));
    QCOMPARE(all.asked(),
        R"(POST /v1/dictionary-entries/examples/batch {"dictionaryEntryIds":["e1","e2"]})");
    QCOMPARE(sentences,
        (Keyed<QList<ExampleSentence>>{{"e1", {{"x1", "猫がいる。", "ねこがいる。", {}}}}}));
}

void TestRepositories::missingProgressIsNoFailure() {
    Repositories all;
    all.answer(HttpFailure(HttpResponse{404}));
    QVERIFY(!resultOf(all.study.progress("w1")));
    all.answer(HttpFailure(HttpResponse{500}));
    QVERIFY_THROWS_EXCEPTION(HttpFailure, resultOf(all.study.progress("w1")));
    all.answer(HttpFailure(HttpFailure::ConnectionError, "no network"));
    QVERIFY_THROWS_EXCEPTION(HttpFailure, resultOf(all.study.progress("w1")));
}

void TestRepositories::convertsRatingToReview() {
    const Moment now = DateTime::fromText("2026-01-02T03:04:05Z")->moment();
    const StudyProgress before = {.nextReview = now,
        .intervalDays = 7,
        .reviewCount = 6,
        .lastReviewedAt = now - std::chrono::days(7),
        .stability = 7.25,
        .difficulty = 5.5,
        .elapsedDays = 3,
        .scheduledDays = 7,
        .lapses = 1,
        .cardState = CardState::Review};
    const StudyProgress after = reviewCard(before, Rating::Again, now);
    const DueCard card = {{.cardState = 2,
                              .difficulty = 5.5,
                              .elapsedDays = 3,
                              .intervalDays = 7,
                              .lapses = 1,
                              .lastReviewedAt = *before.lastReviewedAt,
                              .nextReview = now,
                              .reviewCount = 6,
                              .scheduledDays = 7,
                              .stability = 7.25},
        cat};
    const ReviewSnapshot snapshot = {.writing = WritingSnapshot{"猫", false, "描"}};
    QCOMPARE(buildReview(card, "writing", now, Rating::Again, snapshot),
        (RecordReviewRequest{.cardState = 3,
            .cardType = "writing",
            .difficulty = after.difficulty,
            .easeFactor = 2.5,
            .elapsedDays = after.elapsedDays,
            .intervalDays = after.intervalDays,
            .lapses = 2,
            .learningSteps = after.learningSteps,
            .nextReview = after.nextReview,
            .quality = 1,
            .scheduledDays = after.scheduledDays,
            .snapshot = snapshot,
            .stability = after.stability,
            .wordId = "w1"}));
}

/// The quiz asks a word once a study day, which begins before the hour of the last rating.
void TestRepositories::studyingEarlierTeachesAsMuch() {
    const Moment due = DateTime::fromText("2026-01-02T03:04:05Z")->moment();
    const auto stabilityAfter = [](const RecordReviewRequest &last, Moment given, Moment at) {
        const DueCard card = {{.cardState = last.cardState,
                                  .difficulty = last.difficulty,
                                  .lastReviewedAt = given,
                                  .learningSteps = last.learningSteps,
                                  .nextReview = last.nextReview,
                                  .scheduledDays = last.scheduledDays,
                                  .stability = last.stability},
            cat};
        return buildReview(card, "word", at, Rating::Good).stability;
    };
    for (const Rating first : {Rating::Again, Rating::Hard, Rating::Good, Rating::Easy}) {
        const Moment given = due - std::chrono::days(first == Rating::Easy ? 16 : 1);
        const auto last = buildReview({{}, cat}, "word", given, first);
        QCOMPARE(stabilityAfter(last, given, due - std::chrono::hours(15)),
            stabilityAfter(last, given, due));
    }
}

/// It was rated Easy twice and so mastered, which the learner takes back on the next day.
void TestRepositories::wordPutBackToLearningReturns() {
    const Moment now = DateTime::fromText("2026-01-02T03:04:05Z")->moment();
    const std::chrono::days planned(194);
    const DueCard card{{.cardState = 2,
                           .difficulty = 1,
                           .lastReviewedAt = now - std::chrono::days(1),
                           .nextReview = now,
                           .reviewCount = 2,
                           .scheduledDays = planned.count(),
                           .stability = double(planned.count())},
        cat};
    QVERIFY(buildReview(card, "word", now, Rating::Good).scheduledDays < 1.2 * planned.count());
}

void TestRepositories::cachesLevelButNoFailure() {
    Repositories all;
    all.answer(HttpFailure(HttpResponse{500}));
    QCOMPARE(resultOf(all.profile.jlptLevel()), std::nullopt);
    all.answer(encode(ProfileResponse{.jlptLevel = 3}));
    QCOMPARE(resultOf(all.profile.jlptLevel()), 3);
    QCOMPARE(resultOf(all.profile.jlptLevel()), 3);  // cached
    all.answer(encode(ProfileResponse{.jlptLevel = 2}));
    resultOf(all.profile.update({.jlptLevel = 2}));
    QCOMPARE(resultOf(all.profile.jlptLevel()), 2);
}

static void comeTo(const QByteArray &timeZone, const char *time) {
    qputenv("TZ", timeZone);
    tzset();
    syncClock(DateTime::fromText(time)->moment());
}

/// Devices of a learner, with the hour that their server has.
struct Devices {
    int hour = 9;
    Repositories one, other;

    Devices() {
        for (Repositories *each : {&one, &other})
            each->server.answer = [this](const HttpRequest &request) {
                if (request.method == "PATCH") hour = parseJson(request.json)["notificationHour"];
                return HttpResponse{.status = 200,
                    .body = jsonBytes(encode(QuizSettingsResponse{.notificationHour = hour}))};
            };
    }
    ~Devices() {
        qunsetenv("TZ");
        tzset();
        syncClock(std::chrono::floor<std::chrono::microseconds>(std::chrono::system_clock::now()));
    }
    static void choose(Repositories &device, int hour) {
        resultOf(device.study.updateSettings({.notificationHour = hour}));
    }
    /// The hour after both were used.
    int hourOnBoth() {
        for (Repositories *each : {&one, &other, &one}) resultOf(each->study.syncSettings());
        return hour;
    }
};

void TestRepositories::dayStartFollowsSummerTime_data() {
    QTest::addColumn<QByteArray>("home");
    QTest::addColumn<QByteArray>("place");  // in summer
    QTest::addColumn<int>("winter");        // hour in UTC+9
    QTest::addColumn<int>("summer");
    const auto row = [](const char *name, const char *home, const char *place, int winter,
                         int summer) {
        QTest::newRow(name) << QByteArray(home) << QByteArray(place) << winter << summer;
    };
    row("9 o'clock in Berlin", "Europe/Berlin", "Europe/Berlin", 17, 16);
    row("9 o'clock in Sydney", "Australia/Sydney", "Australia/Sydney", 7, 8);
    row("no summer time", "Asia/Seoul", "Asia/Seoul", 9, 9);
    row("a journey to another summer time", "Europe/Berlin", "America/New_York", 17, 16);
    row("a journey to where there is none", "Europe/Berlin", "Asia/Tokyo", 17, 16);
    row("midnight in Korea", "Europe/Berlin", "Europe/Berlin", 0, 0);
}

/// The hour was chosen on one device only. The second one to be used doesn't move it again.
void TestRepositories::dayStartFollowsSummerTime() {
    QFETCH(QByteArray, home);
    QFETCH(QByteArray, place);
    QFETCH(int, winter);
    QFETCH(int, summer);
    Devices devices;
    comeTo(home, "2026-01-10T12:00:00Z");
    Devices::choose(devices.one, winter);
    QCOMPARE(devices.hourOnBoth(), winter);
    for (int year = 0; year < 2; ++year) {
        comeTo(place, "2026-07-10T12:00:00Z");
        resultOf(devices.other.study.syncSettings());
        QCOMPARE(devices.hour, summer);
        QCOMPARE(devices.hourOnBoth(), summer);
        comeTo(home, "2027-01-10T12:00:00Z");
        QCOMPARE(devices.hourOnBoth(), winter);
    }
}

void TestRepositories::dayStartStaysWhereAnotherDeviceHasPutIt() {
    Devices devices;
    comeTo("Europe/Berlin", "2026-01-10T12:00:00Z");
    Devices::choose(devices.one, 17);
    Devices::choose(devices.other, 18);
    QCOMPARE(devices.hourOnBoth(), 18);
    comeTo("Europe/Berlin", "2026-07-10T12:00:00Z");
    QCOMPARE(devices.hourOnBoth(), 17);
}

/// Summer time is longer in New York than in Berlin.
void TestRepositories::dayStartMovesOnceInTwoTimeZones() {
    Devices devices;
    comeTo("Europe/Berlin", "2026-01-10T12:00:00Z");
    Devices::choose(devices.one, 17);
    for (const auto &[time, hour] : {std::pair("2026-02-10T12:00:00Z", 17),
             {"2026-03-10T12:00:00Z", 16}, {"2026-04-01T12:00:00Z", 16},
             {"2026-10-01T12:00:00Z", 16}, {"2026-10-27T12:00:00Z", 17},
             {"2026-11-03T12:00:00Z", 17}, {"2027-02-10T12:00:00Z", 17}}) {
        for (int visit = 0; visit < 2; ++visit) {
            comeTo("America/New_York", time);
            resultOf(devices.other.study.syncSettings());
            comeTo("Europe/Berlin", time);
            resultOf(devices.one.study.syncSettings());
        }
        QCOMPARE(devices.hour, hour);
    }
}

QTEST_GUILESS_MAIN(TestRepositories)
#include "test_repositories.moc"
