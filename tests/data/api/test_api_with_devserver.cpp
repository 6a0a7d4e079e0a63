#include "core/json/codec.h"
#include "data/api/ai_api.h"
#include "data/api/ai_archive_api.h"
#include "data/api/examples_api.h"
#include "data/api/words_api.h"
#include "data/repositories/auth_repository.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/feedback_repository.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/reference_repositories.h"
#include "data/repositories/study_repository.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "devserver/browser.h"
#include "domain/quiz/build_review.h"
#include "result_of.h"
#include <QtTest>

/// Sends requests to a development server.
class BrowserHttp : public HttpClient {
public:
    explicit BrowserHttp(const DevServer &server) : browser_(server) {}
    Task<HttpResponse> send(HttpRequest request) override {
        const auto body =
            request.json.isEmpty() ? dev::Json() : dev::Json::parse(request.json.toStdString());
        const auto page =
            browser_.send(request.method.toStdString(), request.path.toStdString(), body);
        const HttpResponse answer{
            .status = page.status, .body = QByteArray::fromStdString(page.body)};
        if (answer.status / 100 != 2) throw HttpFailure(answer);
        co_return answer;
    }

private:
    Browser browser_;
};

/// The client can decode all responses of the development server, during typical days of a learner.
class TestApiWithDevserver : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void managesWords();
    void studies();
    void looksUpDictionary();
    void sendsFeedback();
    void exchangesQuizData();

private:
    DevServer server_;
    BrowserHttp http_{server_};
    QueltaApiClient api_{http_, [] { return "en"; }};
    AuthRepository accounts_{api_};
    DictionaryRepository dictionary_{api_};
    QuizRepository quiz_{api_};
    QTemporaryDir folder_;
    Preferences preferences_{folder_.path()};
    StudyRepository study_{api_, preferences_, "mina"};
    WordRepository words_{api_, preferences_, "mina"};
    WordbookRepository wordbooks_{api_};
};

void TestApiWithDevserver::initTestCase() {
    server_.addAccount("mina@example.com", "kotoba123");
    QCOMPARE(resultOf(accounts_.login("mina@example.com", "kotoba123")), resultOf(accounts_.me()));
    QCOMPARE(resultOf(api_.profileController().update({.jlptLevel = 2})).jlptLevel, 2);
    resultOf(api_.accountController().consentTerms());
}

void TestApiWithDevserver::managesWords() {
    const auto entry = resultOf(dictionary_.lookup("猫")).data.value(0);
    QVERIFY(entry.id);
    const CreateWordRequest request{.dictionaryEntryId = *entry.id,
        .jlptLevel = 5,
        .meaning = "cat",
        .notes = "purrs",
        .partOfSpeech = "noun",
        .reading = "ねこ",
        .tags = {"pets"},
        .term = "猫"};
    const auto word = resultOf(words_.create(request));
    const Json sent = encode(request), saved = encode(word), none = encode(CreateWordRequest());
    for (const auto &[field, value] : sent.items()) {
        QVERIFY2(value != none[field], ("Give the request a value for " + field).c_str());
        QVERIFY2(saved.value(field, Json()) == value, ("The server forgets " + field).c_str());
    }
    QCOMPARE(word, resultOf(words_.get(word.id)));
    QCOMPARE(resultOf(words_.update(word.id, {.meaning = "tomcat"})).tags, QStringList{"pets"});
    QVERIFY(resultOf(words_.setMastered(word, true)).masteredAt);
    QCOMPARE(resultOf(words_.existingTerms({"猫", "鯨鯨"})), QSet<QString>{"猫"});
    QVERIFY(resultOf(words_.list(WordListScope::Mastered, WordSort::Newest))
            .words.contains(resultOf(words_.get(word.id))));
    resultOf(words_.examples(*entry.id));
    resultOf(words_.idioms(*entry.id));
    QVERIFY(!resultOf(words_.siblings(*entry.id)).siblings.isEmpty());
    resultOf(words_.requestMissingContent(*entry.id, RequestContentRequestKind::example));

    const auto book = resultOf(wordbooks_.create({.description = "Animals", .name = "Zoo"}));
    resultOf(wordbooks_.addWord(book.id, word.id));
    QCOMPARE(resultOf(wordbooks_.words(book.id)).totalCount, 1);
    QCOMPARE(resultOf(wordbooks_.forWord(word.id)).wordbooks.value(0).id, book.id);
    QCOMPARE(resultOf(wordbooks_.update(book.id, {.name = "Pets"})).description, "Animals");
    const auto shared = resultOf(wordbooks_.shared()).wordbooks;
    QVERIFY(!shared.isEmpty());
    resultOf(wordbooks_.subscribe(shared[0].id));
    QCOMPARE(resultOf(wordbooks_.subscribed()).wordbooks.value(0).id, shared[0].id);
    QCOMPARE(resultOf(wordbooks_.copy(shared[0].id, "Mine", {})).name, "Mine");
    resultOf(wordbooks_.remove(book.id));
    resultOf(words_.remove(word.id));
}

void TestApiWithDevserver::studies() {
    resultOf(study_.updateSettings({.sessionSize = 5}));
    QCOMPARE(resultOf(study_.syncSettings()).sessionSize, 5);
    resultOf(quiz_.due(5));
    resultOf(quiz_.distractorPool());
    const auto fresh = resultOf(quiz_.newCards(3));
    QVERIFY(!fresh.isEmpty());
    auto deck = resultOf(study_.quizDeck());
    if (!deck.initialized)
        deck = resultOf(study_.resolveQuizDeck(deck.studyDate, {fresh[0].word.id}));
    QVERIFY(deck.initialized && !deck.cards.isEmpty());

    const DueCard card = deck.cards[0];
    const Moment now =
        std::chrono::floor<std::chrono::microseconds>(std::chrono::system_clock::now());
    auto review = buildReview(card, "word", now, Rating::Good);
    review.reviewId = "2f1e0d9c-8b7a-4695-8473-625140392817";
    const auto recorded = resultOf(quiz_.review(review));
    QCOMPARE(recorded.reviewId, review.reviewId);
    QCOMPARE(recorded.progress, resultOf(study_.progress(card.word.id)));
    auto corrected = buildReview(card, "word", now, Rating::Easy);
    corrected.reviewId = review.reviewId;
    QVERIFY(
        resultOf(quiz_.correctReview(*recorded.revision, corrected, *review.reviewId)).revision >
        recorded.revision);
    QCOMPARE(resultOf(study_.historyDetail(deck.studyDate)).cards.value(0).quality, 4);
    QCOMPARE(resultOf(study_.recentDailyStats(1)).value(0).easyCount, 1);

    QVERIFY(!resultOf(study_.progress("unknown")));
    QVERIFY(!resultOf(study_.history()).isEmpty());
    QVERIFY(resultOf(study_.totalReviewed()) > 0);
    resultOf(study_.streakDays());
    resultOf(study_.cardStateDistribution());
    resultOf(study_.achievements());
    resultOf(study_.incrementPractice());
    resultOf(quiz_.dueCount());
}

void TestApiWithDevserver::looksUpDictionary() {
    QCOMPARE(resultOf(dictionary_.lookup("テレビ")).data.value(0).japanese,
        QList<JapaneseForm>{{.reading = "テレビ"}});
    QVERIFY(resultOf(dictionary_.batchLookup({"猫", "鯨鯨"})).found.contains("猫"));
    QVERIFY(!resultOf(dictionary_.segment({"昨日寿司を食べた。"})).spans.isEmpty());
    QCOMPARE(resultOf(KanjiRepository(api_).lookup("食", "en")).character, "食");
    GrammarRepository grammar(api_);
    const auto points =
        resultOf(grammar.browse(resultOf(grammar.levels()).levels.value(0).jlptLevel)).items;
    QVERIFY(!points.isEmpty());
    QCOMPARE(resultOf(grammar.get(points[0].id)).title, points[0].title);
    QVERIFY(!resultOf(IdiomRepository(api_).browse()).idioms.isEmpty());
}

void TestApiWithDevserver::sendsFeedback() {
    FeedbackRepository feedback(api_);
    resultOf(feedback.send("Good", FeedbackRequestCategory::quiz));
    resultOf(
        dictionary_.reportError(SubmitErrorReportRequestDetail::kanjiReading, {}, "猫", "Wrong"));
    QCOMPARE(
        resultOf(feedback.history({}, AuthoredFeedbackKind::dictionary, {})).items.value(0).note,
        "Wrong");
    resultOf(feedback.surveyStatus());
    QCOMPARE(
        resultOf(feedback.submitSurvey(3, {.priceBucket = SurveySubmitRequestPriceBucket::free}))
            .priceBucket,
        "free");
}

void TestApiWithDevserver::exchangesQuizData() {
    QVERIFY(resultOf(api_.aiBackupController().acceptAiUseConsent()).accepted);
    QVERIFY(resultOf(api_.aiArchiveController().acceptAiArchiveConsent()).generation);
    resultOf(api_.aiBackupController().getAiBackupInfo());
    resultOf(
        api_.aiContextController().bindAiContext({.scope = "general", .sessionKey = "general"}));
    const auto sessions = resultOf(api_.aiContextController().listAiQuizSessions({}, 10)).sessions;
    QVERIFY(!sessions.isEmpty());
    QVERIFY(!resultOf(api_.aiContextController().getAiQuizSession(sessions[0].id))
            .detail.cards.isEmpty());
    resultOf(api_.aiContextController().listAiQuizMistakes(20, 0));
    resultOf(api_.aiFeedbackController().rateAiResponse("m1", {AiFeedbackRequestRating::helpful}));
    QCOMPARE(resultOf(api_.aiFeedbackController().getAiFeedback()).value(0).rating,
        AiFeedbackResponseRating::helpful);
}

QTEST_GUILESS_MAIN(TestApiWithDevserver)
#include "test_api_with_devserver.moc"
