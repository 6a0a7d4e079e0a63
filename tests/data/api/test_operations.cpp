/*
 * Checks that calls of the API client send the expected request and decode the response without
 * losing fields. A row of the table holds a call, the request it must make and the name of a
 * sample response. A fake server answers with that sample, and the decoded result is encoded again
 * and compared with it. The comparisons are on text, so the order of parameters, the nulls of
 * absent fields and the form of numbers count. The samples are loaded before the first test and
 * can refer to one another. Further tests cover refused arguments, malformed responses and long
 * ones.
 */
#include "core/http/fake_http.h"
#include "core/json/codec.h"
#include "data/api/account_api.h"
#include "data/api/ai_api.h"
#include "data/api/ai_archive_api.h"
#include "data/api/dictionary_api.h"
#include "data/api/examples_api.h"
#include "data/api/feedback_api.h"
#include "data/api/game_dictionary_api.h"
#include "data/api/quelta_api_client.h"
#include "data/api/reference_api.h"
#include "data/api/study_api.h"
#include "data/api/study_cards.h"
#include "data/api/wordbooks_api.h"
#include "data/api/words_api.h"
#include "result_of.h"
#include <QtTest>

/// The expected request of an operation, and how its response is decoded.
struct Operation {
    // Method and path with query, separated by one space. It is compared literally, so the order
    // of the query parameters and the percent-encoding must match, and it doubles as the name of
    // the test row.
    const char *request;
    // The exact text of the request's body, or empty if the request has none. An upload is written
    // in the form that bodyOf() gives it, not as real multipart data.
    const char *body;
    const char *answer;  // name in answers.json, or empty if the response is ignored
    // Runs the call, waits for its result and returns that result encoded as JSON again. An
    // operation without a result gives a null Json.
    Json (*result)(QueltaApiClient &);

    // Hides the different return types of the calls behind one function type, so that all rows fit
    // into one vector. Only the type of the last argument is used, which is why it has no name:
    // the stored function creates the lambda anew with Call(). C++20 allows this for lambdas
    // without captures, so a row whose lambda captures something does not compile.
    template <class Call>
    Operation(const char *request, const char *body, const char *answer, Call)
        : request(request), body(body), answer(answer) {
        // This lambda must not capture anything either, or it would not convert to the plain
        // function pointer.
        result = [](QueltaApiClient &api) -> Json {
            const auto task = Call()(api);
            // The variable is const, so decltype gives const Task<>; compared with plain Task<>,
            // the test would fail for each call and those without a result would end up in
            // encode(). In the first branch resultOf() still runs, so that a failed task throws,
            // and the comma operator then yields the null Json.
            if constexpr (std::same_as<decltype(task), const Task<>>) return resultOf(task), Json();
            else return encode(resultOf(task));
        };
    }
};

// The review that the rows for recording and for correcting one both send. RATING is its expected
// encoding, so the two must be changed together. Fields that are not set here show their defaults
// there: learningSteps is 0, while reviewId, snapshot and studyDate are null.
static RecordReviewRequest rating() {
    return {.cardState = 2,
        .cardType = "word",
        .difficulty = 5,
        .easeFactor = 2.5,
        .elapsedDays = 3,
        .intervalDays = 7.5,
        .lapses = 1,
        .nextReview = *DateTime::fromText("2026-01-09T03:04:05Z"),
        .quality = 3,
        .scheduledDays = 7,
        .stability = 7.25,
        .wordId = "w1"};
}
// A macro rather than a constant, because the row that corrects a review joins it with the string
// literals before and after it at compile time. It also fixes how values are written: the
// difficulty is set to 5 but sent as 5.0, elapsedDays stays 3, and the time gains milliseconds,
// from 03:04:05Z to 03:04:05.000Z.
#define RATING                                                                                                                    \
    R"({"cardState":2,"cardType":"word","difficulty":5.0,"easeFactor":2.5,"elapsedDays":3,"intervalDays":7.5,"lapses":1,)"        \
    R"("learningSteps":0,"nextReview":"2026-01-09T03:04:05.000Z","quality":3,"reviewId":null,"scheduledDays":7,"snapshot":null,)" \
    R"("stability":7.25,"studyDate":null,"wordId":"w1"})"

// Builds this client from the http member of a controller of the same API client, so its requests
// reach the same fake server and can be checked like those of the other rows.
static GameDictionaryClient gameDictionary(QueltaApiClient &api) {
    return {api.dictionaryController().http};
}

// The rows also show how absent arguments are treated. In a query they are left out:
// list("newest") sends no limit, whereas list("random", 30, "mastered", 60, "en") begins with
// limit=30. In a body they are sent as null: update1() with only a meaning sends null for the
// other six fields. The tests keep pointers to the elements, which stay valid because the vector
// is const and static.
static const std::vector<Operation> operations = {
    // Account
    {"GET /v1/auth/me", "", "AuthUserResponse", [](auto &api) { return api.authController().me(); }},
    {"POST /v1/auth/login", R"({"email":"a@b.c","password":"pw"})", "AuthUserResponse",
     [](auto &api) { return api.authController().login({"a@b.c", "pw"}); }},
    {"POST /v1/auth/signup", R"({"email":"a@b.c","jlptLevel":5,"nickname":null,"password":"pw","privacyAgreed":true,"termsAgreed":true})",
     "Acknowledgement", [](auto &api) { return api.authController().signup({"a@b.c", 5, {}, "pw", true, true}); }},
    {"POST /v1/auth/logout", "", "", [](auto &api) { return api.authController().logout(); }},
    {"POST /v1/auth/password-reset/request", R"({"email":"a@b.c"})", "Acknowledgement",
     [](auto &api) { return api.authController().passwordResetRequest({"a@b.c"}); }},
    {"POST /v1/auth/verify-email/resend", R"({"email":"a@b.c"})", "Acknowledgement",
     [](auto &api) { return api.authController().resendVerification({"a@b.c"}); }},
    {"POST /v1/auth/password", R"({"currentPassword":null,"newPassword":"new"})", "AuthUserResponse",
     [](auto &api) { return api.authController().changePassword({.newPassword = "new"}); }},
    {"POST /v1/auth/apple/signin", R"({"authorizationCode":"code","identityToken":"token"})", "AuthUserResponse",
     [](auto &api) { return api.appleOAuthController().signInWithApple({"code", "token"}); }},
    {"POST /v1/auth/google/signin", R"({"idToken":"token"})", "AuthUserResponse",
     [](auto &api) { return api.googleOAuthController().signIn({"token"}); }},
    {"GET /v1/profile", "", "ProfileResponse", [](auto &api) { return api.profileController().getV1Profile(); }},
    {"PUT /v1/profile", R"({"avatarUrl":null,"jlptLevel":2,"nickname":null,"studyPurpose":null})", "ProfileResponse",
     [](auto &api) { return api.profileController().update({.jlptLevel = 2}); }},
    {"POST /v1/profile/apple-link", R"({"authorizationCode":"code","currentPassword":"pw","identityToken":"token"})", "AuthUserResponse",
     [](auto &api) { return api.profileController().linkApple({"code", "pw", "token"}); }},
    {"POST /v1/profile/google-link", R"({"currentPassword":"pw","idToken":"token"})", "AuthUserResponse",
     [](auto &api) { return api.profileController().linkGoogle({"pw", "token"}); }},
    {"POST /v1/profile/avatar", "file avatar.jpg image/jpeg JPEG", "AuthUserResponse",
     [](auto &api) { return api.avatarController().upload({.fileName = "avatar.jpg", .contentType = "image/jpeg", .content = "JPEG"}); }},
    {"POST /v1/account/consent/terms", "", "ConsentResponse", [](auto &api) { return api.accountController().consentTerms(); }},
    {"DELETE /v1/account", "", "", [](auto &api) { return api.accountController().delete2(); }},
    {"GET /v1/extension-auth/requests/r%2F1", "", "ExtensionAuthDetailsResponse",
     [](auto &api) { return api.extensionAuthController().getExtensionAuthRequest("r/1"); }},
    {"POST /v1/extension-auth/requests/r1/approve", "", "ExtensionAuthDetailsResponse",
     [](auto &api) { return api.extensionAuthController().approveExtensionAuthRequest("r1"); }},
    {"POST /v1/users/u2/block", "", "", [](auto &api) { return api.userBlockController().block("u2"); }},

    // Words
    {"GET /v1/words?scope=all&sort=newest&offset=0&locale=ko", "", "WordListResponse",
     [](auto &api) { return api.wordController().list("newest"); }},
    {"GET /v1/words?limit=30&scope=mastered&sort=random&offset=60&locale=en", "", "WordListResponse",
     [](auto &api) { return api.wordController().list("random", 30, "mastered", 60, "en"); }},
    {"GET /v1/words/w1?locale=en", "", "WordResponse", [](auto &api) { return api.wordController().get1("w1", "en"); }},
    {"GET /v1/words/search?q=%E7%8C%AB%20%26&locale=ko", "", "WordListResponse",
     [](auto &api) { return api.wordController().search("猫 &", "ko"); }},
    {"POST /v1/words/existing-terms", R"({"terms":["猫","犬"]})", "ExistingTermsResponse",
     [](auto &api) { return api.wordController().existingTerms({{"猫", "犬"}}); }},
    {"POST /v1/words?locale=ko",
     R"({"dictionaryEntryId":"e1","jlptLevel":5,"meaning":"cat","notes":null,"partOfSpeech":null,"reading":"ねこ","tags":[],"term":"猫"})",
     "WordResponse", [](auto &api) {
         // The locale goes into the query, the rest into the body. Fields left out here differ by
         // type: notes and partOfSpeech are sent as null, but tags as an empty list. In the update
         // that follows, tags left out are null instead, so a change of the meaning does not send
         // an empty list of tags.
         return api.wordController().create("ko", {.dictionaryEntryId = "e1", .jlptLevel = 5, .meaning = "cat", .reading = "ねこ", .term = "猫"});
     }},
    {"PATCH /v1/words/w1?locale=ko",
     R"({"jlptLevel":null,"meaning":"cat","notes":null,"partOfSpeech":null,"reading":null,"tags":null,"term":null})", "WordResponse",
     [](auto &api) { return api.wordController().update1("w1", "ko", {.meaning = "cat"}); }},
    {"PATCH /v1/words/w1/mastered?locale=ko", R"({"mastered":true})", "WordResponse",
     [](auto &api) { return api.wordController().setMastered("w1", "ko", {true}); }},
    {"DELETE /v1/words/w1", "", "", [](auto &api) { return api.wordController().delete_("w1"); }},
    {"GET /v1/dictionary-entries/e1/examples", "", "WordExampleListResponse",
     [](auto &api) { return api.wordExampleController().listForEntry("e1"); }},
    {"POST /v1/dictionary-entries/examples/batch", R"({"dictionaryEntryIds":["e1","e2"]})", "WordExampleBatchResponse",
     [](auto &api) { return api.wordExampleController().batch1({{"e1", "e2"}}); }},

    // Wordbooks
    {"GET /v1/wordbooks", "", "WordbookListResponse", [](auto &api) { return api.wordbookController().list1(); }},
    {"GET /v1/wordbooks/subscribed", "", "WordbookListResponse", [](auto &api) { return api.wordbookController().subscribed(); }},
    {"GET /v1/wordbooks/shared", "", "SharedWordbookListResponse", [](auto &api) { return api.wordbookController().shared(); }},
    {"GET /v1/wordbooks/b1", "", "WordbookResponse", [](auto &api) { return api.wordbookController().get2("b1"); }},
    {"GET /v1/words/w1/wordbooks", "", "WordbookListResponse", [](auto &api) { return api.wordbookController().forWord("w1"); }},
    {"GET /v1/wordbooks/b1/words?sort=newest&offset=0&locale=ko", "", "WordListResponse",
     [](auto &api) { return api.wordbookController().getWords("b1", {}, 0, "ko"); }},
    {"GET /v1/wordbooks/b1/words?limit=30&sort=newest&offset=60", "", "WordListResponse",
     [](auto &api) { return api.wordbookController().getWords("b1", 30, 60, {}); }},
    {"POST /v1/wordbooks/b1/words", R"({"wordId":"w1"})", "WordbookItemResponse",
     [](auto &api) { return api.wordbookController().addWord("b1", {"w1"}); }},
    {"POST /v1/wordbooks/b1/words/batch", R"({"wordIds":["w1","w2"]})", "AddWordsResponse",
     [](auto &api) { return api.wordbookController().addWords("b1", {{"w1", "w2"}}); }},
    {"DELETE /v1/wordbooks/b1/words/w1", "", "", [](auto &api) { return api.wordbookController().removeWord("b1", "w1"); }},
    {"POST /v1/wordbooks", R"({"description":null,"name":"Zoo","shared":false,"tags":[]})", "WordbookResponse",
     [](auto &api) { return api.wordbookController().create1({.name = "Zoo"}); }},
    {"PATCH /v1/wordbooks/b1", R"({"description":"","name":"Zoo","shared":null,"tags":null})", "WordbookResponse",
     [](auto &api) { return api.wordbookController().update2("b1", {.description = "", .name = "Zoo"}); }},
    {"DELETE /v1/wordbooks/b1", "", "", [](auto &api) { return api.wordbookController().delete1("b1"); }},
    {"POST /v1/wordbooks/b1/subscribe", "", "SubscriptionResponse", [](auto &api) { return api.wordbookController().subscribe("b1"); }},
    {"POST /v1/wordbooks/b1/unsubscribe", "", "", [](auto &api) { return api.wordbookController().unsubscribe("b1"); }},
    {"POST /v1/wordbooks/b1/copy", R"({"description":null,"name":"Mine"})", "WordbookResponse",
     [](auto &api) { return api.wordbookController().copy("b1", {.name = "Mine"}); }},
    {"POST /v1/wordbooks/b1/report", R"({"reason":"spam"})", "", [](auto &api) { return api.wordbookController().report("b1", {"spam"}); }},

    // Dictionary
    {"GET /v1/dictionary?q=neko&locale=en&expand=false", "", "DictionaryLookupResponse",
     [](auto &api) { return api.dictionaryController().lookup1("neko", "en", false); }},
    {"POST /v1/dictionary/batch", R"({"aiFallback":null,"cacheOnly":null,"locale":"ko","terms":["猫"]})", "DictionaryBatchResponse",
     [](auto &api) { return api.dictionaryController().batch({.locale = "ko", .terms = {"猫"}}); }},
    {"POST /v1/dictionary/cached-batch", R"({"aiFallback":false,"cacheOnly":true,"locale":"ko","terms":["猫"]})", "DictionaryBatchResponse",
     [](auto &api) { return gameDictionary(api).cachedBatch({.aiFallback = false, .cacheOnly = true, .locale = "ko", .terms = {"猫"}}); }},
    {"POST /v1/dictionary/resolve-batch", R"({"locale":"ko","terms":["猫"]})", "DictionaryResolveResponse",
     [](auto &api) { return gameDictionary(api).resolveBatch({"ko", {"猫"}}); }},
    {"POST /v1/dictionary/segment", R"({"lines":["食べた"]})", "SegmentResponse",
     [](auto &api) { return api.dictionaryController().segment({{"食べた"}}); }},
    {"GET /v1/dictionary-entries/e1/siblings?locale=ko", "", "DictionaryEntrySiblingListResponse",
     [](auto &api) { return api.dictionaryEntrySiblingController().listSiblingsForEntry("e1", "ko"); }},
    {"POST /v1/dictionary-entries/e1/content-requests", R"({"kind":"example"})", "",
     [](auto &api) { return api.dictionaryContentRequestController().requestEntryContent("e1", {RequestContentRequestKind::example}); }},
    {"POST /v1/dictionary/error-reports",
     R"({"detail":"kanji_reading","dictionaryEntryId":null,"kanjiCharacter":"猫","note":"Wrong","subjectKind":"kanji"})", "",
     [](auto &api) {
         // Enumerators are sent as their text in the API, which can differ from the name in C++:
         // kanjiReading becomes "kanji_reading". The entry's id is left out and therefore sent as
         // null; the character names the subject.
         return api.dictionaryErrorReportController().reportDictionaryError({.detail = SubmitErrorReportRequestDetail::kanjiReading,
             .kanjiCharacter = "猫", .note = "Wrong", .subjectKind = SubmitErrorReportRequestSubjectKind::kanji});
     }},
    {"POST /v1/dictionary/word-requests", R"({"term":"ねこじゃらす"})", "",
     [](auto &api) { return api.dictionaryWordRequestController().requestMissingWord({"ねこじゃらす"}); }},

    // Study
    {"GET /v1/study/due?limit=20&locale=ko", "", "DueCardsResponse", [](auto &api) { return api.studyController().due(20, "ko"); }},
    {"GET /v1/study/new-pool?count=5&locale=ko", "", "NewPoolResponse", [](auto &api) { return api.studyController().newPool(5, "ko"); }},
    {"GET /v1/study/due-count", "", "DueCountResponse", [](auto &api) { return api.studyController().dueCount(); }},
    {"POST /v1/study/review", RATING, "RecordReviewResponse", [](auto &api) { return api.studyController().review(rating()); }},
    {"PATCH /v1/study/review/r1", R"({"expectedRevision":2,"review":)" RATING "}", "RecordReviewResponse",
     [](auto &api) { return api.studyController().correctReview("r1", {2, rating()}); }},
    {"GET /v1/study/quiz-deck?locale=en", "", "QuizDeckResponse", [](auto &api) { return api.studyController().getQuizDeck("en"); }},
    {"POST /v1/study/quiz-deck?locale=en", R"({"studyDate":"2026-01-02","wordIds":["w1"]})", "QuizDeckResponse",
     [](auto &api) { return api.studyController().resolveQuizDeck("en", {"2026-01-02", {"w1"}}); }},
    {"GET /v1/study/progress/w1", "", "StudyProgressResponse", [](auto &api) { return api.studyController().progress("w1"); }},
    {"GET /v1/study/settings", "", "QuizSettingsResponse", [](auto &api) { return api.studyController().getSettings(); }},
    {"PATCH /v1/study/settings",
     R"({"cardDirection":null,"cardMixMode":null,"exampleQuizEnabled":null,"exampleQuizRatio":null,"followUpHours":null,"jlptFilter":0,)"
     R"("leechThreshold":null,"maxReviewsPerDay":null,"newCardOrder":null,"newCardRatio":null,"newMixMode":null,"newPerDay":null,)"
     R"("notificationEnabled":null,"notificationHour":null,"notificationMinute":null,"priorityFilter":null,"sessionSize":30,)"
     R"("timeLimitSeconds":null,"wordbookIds":null,"writingQuizEnabled":null,"writingQuizRatio":null})",
     "QuizSettingsResponse", [](auto &api) { return api.studyController().updateSettings({.jlptFilter = 0, .sessionSize = 30}); }},
    {"GET /v1/study/streak", "", "StreakResponse", [](auto &api) { return api.studyController().streak(); }},
    {"GET /v1/study/total-reviewed", "", "TotalReviewedResponse", [](auto &api) { return api.studyController().totalReviewed(); }},
    {"GET /v1/study/card-state-distribution", "", "CardStateDistributionResponse",
     [](auto &api) { return api.studyController().cardStateDistribution(); }},
    {"GET /v1/study/daily-stats?days=1", "", "DailyStatsRangeResponse", [](auto &api) { return api.studyController().recentDailyStats(1); }},
    {"POST /v1/study/daily-stats/practice", R"({"known":false})", "DailyStatsResponse",
     [](auto &api) { return api.studyController().incrementPractice({false}); }},
    {"POST /v1/study/daily-stats/writing", R"({"known":false})", "DailyStatsResponse",
     [](auto &api) { return api.studyController().incrementWriting({false}); }},
    {"GET /v1/study/history?limit=30", "", "QuizHistoryResponse", [](auto &api) { return api.studyController().history(); }},
    {"GET /v1/study/history/2026-07-01?locale=ko", "", "QuizHistoryDetailResponse",
     [](auto &api) { return api.studyController().historyDetail("2026-07-01", "ko"); }},
    {"GET /v1/study/achievements", "", "AchievementsResponse", [](auto &api) { return api.studyController().achievements(); }},
    {"POST /v1/study/reset", "", "", [](auto &api) { return api.studyController().reset(); }},

    // Feedback
    {"POST /v1/feedback", R"({"category":"tts_writing","message":"Good"})", "",
     [](auto &api) { return api.feedbackController().submitFeedback({FeedbackRequestCategory::ttsWriting, "Good"}); }},
    {"GET /v1/feedback/history?limit=20", "", "AuthoredFeedbackHistoryPage",
     [](auto &api) { return api.feedbackController().listAuthoredFeedbackHistory({}, {}, {}); }},
    {"GET /v1/feedback/history?before=c1&q=cat&kind=word_request&limit=20", "", "AuthoredFeedbackHistoryPage",
     [](auto &api) { return api.feedbackController().listAuthoredFeedbackHistory("c1", AuthoredFeedbackKind::wordRequest, "cat"); }},
    {"GET /v1/survey", "", "SurveyStatusResponse", [](auto &api) { return api.surveyController().status(); }},
    {"PUT /v1/survey/30",
     R"({"comment":null,"featureRequests":null,"painPoints":null,"price499Intent":"maybe","priceBucket":"gte7000","purchaseIntent":"no",)"
     R"("satAssistant":null,"satDictionary":null,"satQuiz":5,"satTtsWriting":null,"satWordsWordbooks":null})",
     "SurveyResponse", [](auto &api) {
         // The milestone becomes the last segment of the path and is absent from the body. Four of
         // the eleven fields are set, and the other seven must still appear, as null.
         return api.surveyController().submitByMilestone(30, {.price499Intent = SurveySubmitRequestPrice499Intent::maybe,
             .priceBucket = SurveySubmitRequestPriceBucket::gte7000, .purchaseIntent = SurveySubmitRequestPurchaseIntent::no, .satQuiz = 5});
     }},
    {"POST /v1/notifications/push-tokens", R"({"locale":"ko","platform":"android","token":"t1"})", "OkResponse",
     [](auto &api) { return api.notificationController().registerToken({"ko", "android", "t1"}); }},
    {"DELETE /v1/notifications/push-tokens?token=t%3A1%2B", "", "",
     [](auto &api) { return api.notificationController().unregisterToken("t:1+"); }},
    {"POST /v1/telemetry/ai",
     R"({"appVersion":null,"event":"chat.inference_done","modelVariant":"small","payload":{"durationMs":1200},"platform":"android","scope":"general"})",
     "", [](auto &api) {
         // In the payload, the outer braces are the object and the inner ones a pair of key and
         // value, which gives {"durationMs":1200}. The number stays a number, and the appVersion
         // left out is sent as null.
         return api.telemetryController().recordAiEvent({.event = "chat.inference_done", .modelVariant = "small",
             .payload = {{"durationMs", 1200}}, .platform = "android", .scope = "general"});
     }},

    // Assistant
    {"GET /v1/ai/archive/info", "", "AiArchiveInfo", [](auto &api) { return api.aiArchiveController().getAiArchiveInfo(); }},
    {"POST /v1/ai/archive/consent", R"({"version":2})", "AiArchiveInfo",
     [](auto &api) { return api.aiArchiveController().acceptAiArchiveConsent(); }},
    {"GET /v1/ai/archive/sessions?generation=g1&revision=r1&limit=20", "", "AiArchivePage",
     [](auto &api) { return api.aiArchiveController().getAiArchiveSessions({}, "g1", "r1"); }},
    {"GET /v1/ai/archive/sessions?generation=g1&revision=r1&limit=20&after=c2", "", "AiArchivePage",
     [](auto &api) { return api.aiArchiveController().getAiArchiveSessions("c2", "g1", "r1"); }},
    {"GET /v1/ai/archive/session/parts?generation=g1&sessionKey=word%3Aw1&revision=r1&part=0", "", "AiArchivePart",
     [](auto &api) { return api.aiArchiveController().getAiArchivePart("g1", 0, "r1", "word:w1"); }},
    {"POST /v1/ai/archive/uploads",
     R"({"expectedRevision":null,"generation":"g1","messageCount":0,"metadataJson":"{}","partCount":1,"sessionKey":"general","uploadId":"up1"})",
     "AiArchiveInfo", [](auto &api) { return api.aiArchiveController().startAiArchiveUpload({{}, "g1", 0, "{}", 1, "general", "up1"}); }},
    {"PUT /v1/ai/archive/uploads/up1/parts/0", R"({"generation":"g1","messagesJson":"[]"})", "",
     [](auto &api) { return api.aiArchiveController().putAiArchivePart("up1", 0, {"g1", "[]"}); }},
    {"POST /v1/ai/archive/uploads/up1/commit", R"({"generation":"g1"})", "AiArchiveInfo",
     [](auto &api) { return api.aiArchiveController().commitAiArchiveUpload("up1", {"g1"}); }},
    {"DELETE /v1/ai/archive?generation=g1&revision=r1&requestId=d1", "", "",
     [](auto &api) { return api.aiArchiveController().deleteAiArchive("g1", "d1", "r1"); }},
    {"GET /v1/ai/backup/info", "", "AiBackupInfo", [](auto &api) { return api.aiBackupController().getAiBackupInfo(); }},
    {"GET /v1/ai/backup", "", "AiBackupResponse", [](auto &api) { return api.aiBackupController().downloadAiBackup(); }},
    {"DELETE /v1/ai/backup?revision=r1", "", "", [](auto &api) { return api.aiBackupController().deleteAiBackup("r1"); }},
    {"PUT /v1/ai/consent", R"({"version":1})", "AiConsentResponse", [](auto &api) { return api.aiBackupController().acceptAiUseConsent(); }},
    {"DELETE /v1/ai/consent", "", "", [](auto &api) { return api.aiBackupController().revokeAiUseConsent(); }},
    {"POST /v1/ai/contexts", R"({"quizSessionId":null,"scope":"general","sessionKey":"general","wordId":null,"wordbookId":null})",
     "AiContextRequest", [](auto &api) { return api.aiContextController().bindAiContext({.scope = "general", .sessionKey = "general"}); }},
    {"GET /v1/ai/quiz-sessions/q1", "", "AiQuizSessionDetail", [](auto &api) { return api.aiContextController().getAiQuizSession("q1"); }},
    {"POST /v1/ai/quiz-sessions/by-date/2026-07-01", "", "AiQuizSessionDetail",
     [](auto &api) { return api.aiContextController().resolveAiQuizSessionOn("2026-07-01"); }},
    {"GET /v1/ai/quiz-sessions?limit=10", "", "AiQuizSessionList",
     [](auto &api) { return api.aiContextController().listAiQuizSessions({}, 10); }},
    {"GET /v1/ai/quiz-mistakes?limit=20&offset=0", "", "AiQuizMistakeList",
     [](auto &api) { return api.aiContextController().listAiQuizMistakes(20, 0); }},
    {"PUT /v1/ai/feedback/m1", R"({"rating":"unhelpful"})", "AiFeedbackResponse",
     [](auto &api) { return api.aiFeedbackController().rateAiResponse("m1", {AiFeedbackRequestRating::unhelpful}); }},
    {"DELETE /v1/ai/feedback/m1", "", "", [](auto &api) { return api.aiFeedbackController().removeAiFeedback("m1"); }},
    {"GET /v1/ai/feedback", "", "AiFeedbackResponses", [](auto &api) { return api.aiFeedbackController().getAiFeedback(); }},
    {"POST /v1/ai/reports",
     R"({"detail":"irrelevant","engine":"DEVICE","messageId":"m1","note":"No","question":null,"response":"Yes"})", "", [](auto &api) {
         // The text of an enumerator cannot be derived from its name: irrelevant is sent
         // unchanged, but device in capitals.
         return api.aiReportController().reportAiResponse({.detail = AiReportRequestDetail::irrelevant,
             .engine = AiReportRequestEngine::device, .messageId = "m1", .note = "No", .response = "Yes"});
     }},

    // Kanji, grammar and idioms
    {"GET /v1/kanji?c=%E7%8C%AB&locale=ko", "", "KanjiResponse", [](auto &api) { return api.kanjiController().lookup("猫", "ko"); }},
    {"GET /v1/grammar/levels", "", "GrammarLevelsResponse", [](auto &api) { return api.grammarController().listGrammarLevels(); }},
    {"GET /v1/grammar?limit=50&offset=0&level=5", "", "GrammarPageResponse",
     [](auto &api) { return api.grammarController().browseGrammarPoints(5, 50, 0, {}); }},
    {"GET /v1/grammar/g1", "", "GrammarPointResponse", [](auto &api) { return api.grammarController().getGrammarPoint("g1"); }},
    {"GET /v1/dictionary-entries/e1/idioms", "", "IdiomListResponse", [](auto &api) { return api.idiomController().listIdiomsForEntry("e1"); }},
    {"GET /v1/idioms?limit=50&offset=0&type=kotowaza&query=neko", "", "IdiomPageResponse",
     [](auto &api) { return api.idiomBrowseController().browseIdioms(50, 0, "kotowaza", "neko"); }},
};

// Qt Test runs the private slots as tests. Two kinds are special: initTestCase() runs once before
// the others, and a slot whose name ends in _data supplies the rows for the slot with the same
// name without that ending. Helpers must therefore stay outside the slots section, or they could
// be taken for tests.
class TestOperations : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void encodesRequestsAndDecodesResponses_data();
    void encodesRequestsAndDecodesResponses();
    void rejectsInvalidRequests();
    void emptyResponseFailsWhereOneIsExpected();
    void operationWithoutResultRejectsPages();
    void decodesLongResponsesInBackground();

private:
    /// A response of the server. A string that begins with "@" is replaced by the response with
    /// that name.
    Json answer(const std::string &name) const;
    // The content of answers.json by name of the response, with the "@" references still in it.
    // They are resolved on a copy at each use, so one test cannot change the samples of another.
    Json answers_;
};

// If the file cannot be opened, QVERIFY fails here and Qt Test skips the tests, so none of them
// reads an empty answers_.
void TestOperations::initTestCase() {
    // Searches several places, among them the directories of the test program and of this source,
    // so the test does not depend on the working directory. If nothing is found the path is empty
    // and open() fails.
    QFile file(QFINDTESTDATA("data/api/answers.json"));
    QVERIFY(file.open(QIODevice::ReadOnly));
    answers_ = parseJson(file.readAll());
}

// Works by mutual recursion: the inner function walks through a response and hands each reference
// back to this method, so references within a referenced response are resolved too. Responses that
// refer to each other in a circle would recurse without end.
Json TestOperations::answer(const std::string &name) const {
    // A std::function, because the lambda has to call itself by name, which a variable declared
    // with auto does not allow. The Json is taken by value, so that its parts can be replaced
    // without touching answers_.
    const std::function<Json(Json)> whole = [&](Json json) {
        // What follows the "@" is the name: "@WordResponse" becomes the whole sample WordResponse.
        // A sample can thus not contain ordinary text that begins with this character.
        if (json.is_string() && json.get<std::string>().starts_with("@"))
            return answer(json.get<std::string>().substr(1));
        // Limits the loop to arrays and objects; in an object it visits the values and leaves the
        // keys alone. The condition is needed because iterating over a number or a string yields
        // that value itself once, which would be passed to the function again and again.
        if (json.is_structured())
            for (Json &part : json) part = whole(part);
        return json;
    };
    // Unlike operator[], at() throws for an unknown name, so a misspelt name in a row or a
    // reference is reported instead of being read as null.
    return whole(answers_.at(name));
}

void TestOperations::encodesRequestsAndDecodesResponses_data() {
    // The column holds pointers into the table of operations, which outlives the test run.
    QTest::addColumn<const Operation *>("operation");
    // The loop variable must be a reference. With a copy, the stored address would point to an
    // object that is gone when the row is run.
    for (const Operation &each : operations) QTest::newRow(each.request) << &each;
}

// Brings both kinds of body into one text that a row can state. JSON is taken as it is; a form
// part becomes its name, file name, content type and content with spaces between them, such as
// "file avatar.jpg image/jpeg JPEG". A request without a body gives an empty text.
static QByteArray bodyOf(const HttpRequest &request) {
    QByteArray body = request.json;
    for (const FormPart &part : request.form)
        body += part.name + ' ' + part.fileName + ' ' + part.contentType + ' ' + part.content;
    return body;
}

// Decoding is checked by encoding the result again: a field that the client drops, renames or
// changes makes the result differ from the sample. Each row gets its own server and client, so the
// recorded requests are those of this row alone.
void TestOperations::encodesRequestsAndDecodesResponses() {
    QFETCH(const Operation *, operation);
    // For an empty name this is a null Json, which is also what an operation without a result
    // returns, so the comparisons below hold for both kinds of row. The method needs this->
    // because the local variable hides it.
    const Json answer = *operation->answer ? this->answer(operation->answer) : Json();
    FakeHttp server;
    server.answer = [&](auto &) {
        // An operation without a result gets an empty body here, not the text "null" that encoding
        // the null Json would give.
        return HttpResponse{.status = 200, .body = answer.is_null() ? "" : jsonBytes(answer)};
    };
    QueltaApiClient api(server);
    // Waits until the task has finished, so the request is recorded by the time it is checked
    // below.
    const Json result = operation->result(api);
    // The difference is a JSON patch, an empty array if both are equal. It is checked before the
    // full text because QCOMPARE leaves the test at the first failure, and the patch is the
    // shorter message. It does not suffice alone, since it regards 2 and 2.0 as equal.
    QCOMPARE(jsonBytes(Json::diff(answer, result)), "[]");  // shows the field that differs
    // including the order, and 2.0 apart from 2
    QCOMPARE(jsonBytes(result), jsonBytes(answer));
    // Fails if the call sends a second request as well. It has to precede the next lines, which
    // read the first request and may do so only if there is one.
    QCOMPARE(server.requests.size(), 1);
    // The path is compared in its encoded form. The id "r/1" must arrive as r%2F1, so that its
    // slash does not begin another segment, and the search for "猫 &" as %E7%8C%AB%20%26, so that
    // the ampersand does not begin another parameter.
    QCOMPARE(server.requests[0].method + ' ' + server.requests[0].path, operation->request);
    QCOMPARE(bodyOf(server.requests[0]), operation->body);
}

// Some arguments must be refused by the client itself, since sending them would address something
// else or carry a value without meaning. The task then fails, and nothing is sent.
void TestOperations::rejectsInvalidRequests() {
    FakeHttp server;
    QueltaApiClient api(server);
    // True just for an HttpFailure of kind Unknown. A task that succeeds or fails with another
    // kind gives false, and an exception of another type is not caught here, so it fails the test
    // as well.
    const auto refuses = [](const Task<> &task) {
        try {
            resultOf(task);
        } catch (const HttpFailure &failure) { return failure.kind == HttpFailure::Unknown; }
        return false;
    };
    // These ids do not work as a segment of a path, because "." and ".." are resolved away in
    // URLs. With "..", /v1/wordbooks/b1/words/.. would become /v1/wordbooks/b1/, and removing one
    // word would address the whole wordbook.
    for (const char *wordId : {"", ".", ".."})
        QVERIFY(refuses(api.wordbookController().removeWord("b1", wordId)));
    // The type of the category admits this enumerator, so the compiler cannot prevent its use; it
    // has to be refused when the request is encoded.
    QVERIFY(refuses(
        api.feedbackController().submitFeedback({FeedbackRequestCategory::unknown, "Good"})));
    // Covers all four attempts above. A client that sent the request first and failed afterwards
    // would pass the earlier checks but not this one.
    QVERIFY(server.requests.isEmpty());
}

// The counterpart of operations without a result: subscribe() has to return a value, so a response
// without one must throw rather than yield an object with default values.
void TestOperations::emptyResponseFailsWhereOneIsExpected() {
    FakeHttp server;
    QueltaApiClient api(server);
    // No answer has been set yet, so this call gets the default response of the fake server.
    QVERIFY_THROWS_EXCEPTION(JsonNullError, resultOf(api.wordbookController().subscribe("b1")));
    // The text null is valid JSON, so parsing succeeds and the failure comes from reading it as an
    // object. Hence the exception differs from the one above.
    server.answer = [](auto &) { return HttpResponse{.status = 200, .body = "null"}; };
    QVERIFY_THROWS_EXCEPTION(JsonTypeError, resultOf(api.wordbookController().subscribe("b1")));
}

// Even if the result is ignored, the body must be empty or JSON. Otherwise a web page delivered
// with status 200 in place of the real response would pass for a successful deletion of the
// account.
void TestOperations::operationWithoutResultRejectsPages() {
    FakeHttp server;
    QueltaApiClient api(server);
    // Accepted are no body, mere white space, null and an object whose content is not looked at.
    // There is no explicit check: resultOf() throws if the task fails, and that would fail the
    // test.
    for (const QByteArray body : {"", "\n", "null", R"({"deleted":true})"}) {
        // Captures the body by value, because the function stays in the server after this round of
        // the loop has ended.
        server.answer = [=](auto &) { return HttpResponse{.status = 200, .body = body}; };
        resultOf(api.accountController().delete2());
    }
    // The status is still 200, so the body alone can reveal that this is not the expected
    // response.
    server.answer = [](auto &) {
        return HttpResponse{.status = 200, .body = "<html>Back soon</html>"};
    };
    QVERIFY_THROWS_EXCEPTION(JsonFormatError, resultOf(api.accountController().delete2()));
}

// The response is large enough that the client does not decode it within the call. The test checks
// that the task is still open at first, and that both a result and an error arrive later.
void TestOperations::decodesLongResponsesInBackground() {
    Json page = answer("WordListResponse");
    // The parentheses matter: they give 1000 copies of the word, whereas braces would give an
    // array of two elements, the number 1000 and one word. The other fields of the page keep their
    // values from the sample.
    page["words"] = Json::array_t(1000, answer("WordResponse"));
    FakeHttp server;
    // The text is made once, when the lambda is created, and belongs to it, so later changes to
    // page would not affect the response.
    server.answer = [text = jsonBytes(page)](
                        auto &) { return HttpResponse{.status = 200, .body = text}; };
    QueltaApiClient api(server);
    const auto words = api.wordController().list("newest");
    // Has to come before resultOf(), which waits for the task. The fake server has its answer
    // ready at once, so a task that is still open shows that the decoding is left for later.
    QVERIFY(!words.settled());
    QCOMPARE(resultOf(words).words.size(), 1000);
    // Without its last byte the outer object is not closed, so the error shows up only at the end
    // of the text. It must reach the caller as the same exception that a short malformed response
    // causes.
    server.answer = [text = jsonBytes(page).chopped(1)](
                        auto &) { return HttpResponse{.status = 200, .body = text}; };
    QVERIFY_THROWS_EXCEPTION(JsonFormatError, resultOf(api.wordController().list("newest")));
}

// Creates a main() with a QCoreApplication, which provides an event loop without needing a
// display. The .moc file has to be included because the class with Q_OBJECT is defined in a source
// file, not in a header.
QTEST_GUILESS_MAIN(TestOperations)
#include "test_operations.moc"
