/*
 * Builds the JSON answers that stand in for a server during a tour, by method and path. all()
 * first creates words_ from a fixed table, then the add methods turn them and some fixed texts
 * into typed responses, which answer() encodes and stores in bodies_. Lists, single words,
 * progress, examples and quiz cards derive from the same words_, so their ids and counts agree
 * from page to page.
 */
#include "demo_data.h"
#include "core/json/codec.h"
#include "data/api/ai_archive_api.h"
#include "data/api/examples_api.h"
#include "data/api/reference_api.h"
#include "data/api/study_api.h"
#include "data/api/study_cards.h"
#include "data/api/wordbooks_api.h"

using namespace std::chrono;

namespace {

/// A text in both languages of the interface.
struct Said {
    const char *ko, *en;
};
struct DemoWord {
    const char *term, *reading;
    Said meaning;
    int jlptLevel, priority;
};

// The order matters: word() makes the first entry "demo-1", the only one with a tag, and the
// fourth "demo-4", the only leech. The length may grow freely, since all() reads it from the array
// and the word counts follow words_.
constexpr DemoWord demoWords[] = {
    {"勉強", "べんきょう", {"공부", "study"}, 5, 0},
    {"約束", "やくそく", {"약속", "promise"}, 4, 1},
    {"経験", "けいけん", {"경험", "experience"}, 3, 1},
    {"難しい", "むずかしい", {"어렵다", "difficult"}, 5, 0},
    {"説明", "せつめい", {"설명", "explanation"}, 4, 2},
    {"今夜", "こんや", {"오늘 밤", "tonight"}, 4, 1},
    {"最初", "さいしょ", {"처음", "beginning"}, 4, 0},
    {"太る", "ふとる", {"살찌다", "to gain weight"}, 4, 2},
    {"遊び", "あそび", {"놀이", "play"}, 4, 1},
    {"引き出し", "ひきだし", {"서랍", "drawer"}, 4, 2},
    {"済む", "すむ", {"끝나다", "to be finished"}, 4, 1},
    {"沸かす", "わかす", {"끓이다", "to boil"}, 4, 2},
    {"植える", "うえる", {"심다", "to plant"}, 4, 1},
    {"女性", "じょせい", {"여성", "woman"}, 4, 0},
    {"教育", "きょういく", {"교육", "education"}, 4, 1},
    {"昼間", "ひるま", {"낮", "daytime"}, 4, 2},
    {"謝る", "あやまる", {"사과하다", "to apologize"}, 4, 0},
    {"取り替える", "とりかえる", {"교환하다", "to exchange"}, 4, 1},
    {"予約", "よやく", {"예약", "reservation"}, 4, 0},
    {"気持ち", "きもち", {"기분", "feeling"}, 4, 1},
};

// A fixed moment gives the same dates in each run. The last reviews are on 1 July, so progress()
// puts the next ones on 4 July.
const DateTime epoch = Moment(sys_days(2026y / July / 1));

// Keeps only a reference to the learner, who must outlive it. The methods that list or count words
// need words_ to be filled, which all() does first.
class DemoData {
public:
    // Any language other than Korean gets the English texts.
    DemoData(const AuthUserResponse &learner, AppLocale language)
        : learner_(learner), korean_(language == AppLocale::ko) {}
    // To be called once per object: a second call would append the same words to words_ again,
    // with duplicate ids.
    QHash<QByteArray, QByteArray> all();

private:
    QString in(Said text) const { return korean_ ? text.ko : text.en; }
    template <class T>
    void answer(const QString &path, const T &body, const char *method = "GET") {
        // The key has one space between method and path, as in "GET /v1/words/demo-1", because
        // DemoServer::send() looks it up in that form. A second answer with the same key would
        // replace the first.
        bodies_[method + (" /v1/" + path).toUtf8()] = jsonBytes(encode(body));
    }
    void addAccount();
    void addWords();
    void addWordbooks();
    void addIdioms();
    void addGrammar();
    void addStudy();
    WordResponse word(int number) const;
    StudyProgressResponse progress(const WordResponse &word) const;
    WordExampleResponse example(const WordResponse &word) const;
    WordbookResponse ownWordbook() const;

    const AuthUserResponse &learner_;
    const bool korean_;
    QList<WordResponse> words_;
    QHash<QByteArray, QByteArray> bodies_;
};

QHash<QByteArray, QByteArray> DemoData::all() {
    // The words come first: with an empty words_ the lists and quiz cards would be empty and the
    // counts 0. The calls below may run in any order, as no two of them write the same key.
    for (int number = 1; number <= int(std::size(demoWords)); ++number) words_ += word(number);
    addAccount();
    addWords();
    addWordbooks();
    addIdioms();
    addGrammar();
    addStudy();
    return bodies_;
}

/// The account needs no further steps and may use the assistant.
void DemoData::addAccount() {
    // A copy, as the flags differ only in the demo. The id remains the learner's and so matches
    // the userId in the other answers.
    AuthUserResponse learner = learner_;
    learner.consentRequired = false;
    learner.emailVerified = true;
    answer("auth/me", learner);
    // Besides the batch of examples, this is the only answer to a method other than GET. Without
    // it DemoServer would report a connection failure.
    answer("ai/consent", AiConsentResponse{.accepted = true, .currentVersion = 1}, "PUT");
}

WordResponse DemoData::word(int number) const {
    // Numbers start at 1 and the table at 0, so number 20 reads index 19. The number must lie
    // within the table.
    const DemoWord &word = demoWords[number - 1];
    // Both ids carry the same number: word 4 is "demo-4" with the entry "demo-dict-4". The paths
    // in addWords() are built from them.
    return {.createdAt = epoch,
        .dictionaryEntryId = "demo-dict-" + QString::number(number),
        .id = "demo-" + QString::number(number),
        .jlptLevel = word.jlptLevel,
        .leech = number == 4,
        .mastered = false,
        .meaning = in(word.meaning),
        .priority = word.priority,
        .reading = word.reading,
        .tags = number == 1 ? QStringList(in({"예시", "example"})) : QStringList(),
        .term = word.term,
        .updatedAt = epoch,
        .userId = learner_.id};
}

// The values fit together: a review at the epoch with an interval of 3 days makes the next one due
// 3 days later. A leech gets 9 lapses, above the leechThreshold of 8 in addStudy(), and the other
// words get 1.
StudyProgressResponse DemoData::progress(const WordResponse &word) const {
    return {.cardState = 2,
        .consecutiveEasyCount = 1,
        .difficulty = 5.2,
        .easeFactor = 2.5,
        .elapsedDays = 2,
        .id = "demo-progress-" + word.id,
        .intervalDays = 3,
        .lapses = word.leech ? 9 : 1,
        .lastReviewedAt = epoch,
        .learningSteps = 0,
        .nextReview = epoch.moment() + days(3),
        .reviewCount = 7,
        .scheduledDays = 3,
        .stability = 12.5,
        .userId = learner_.id,
        .wordId = word.id};
}

WordExampleResponse DemoData::example(const WordResponse &word) const {
    // The term is only quoted, never inflected, so the same sentence fits nouns, verbs and
    // adjectives. The meaning inserted for %1 is already in the chosen language, because word()
    // has picked it.
    return {.createdAt = epoch,
        .dictionaryEntryId = word.dictionaryEntryId,
        .id = "demo-example-" + word.id,
        .sentenceJa = "「" + word.term + "」という言葉を覚えました。",
        .sentenceMeaning =
            in({"「%1」라는 말을 외웠어요.", "I learned the word “%1”."}).arg(word.meaning),
        .sentenceReading = "「" + word.reading + "」ということばをおぼえました。",
        .source = "demo"};
}

void DemoData::addWords() {
    // DemoServer ignores the query of a path, so this complete list is returned for any offset or
    // limit. The total equals its length, which tells callers that nothing follows.
    const WordListResponse list{int(words_.size()), words_};
    answer("words", list);
    // The id in this path has to be the one from ownWordbook(), which contains all the words.
    answer("wordbooks/demo-wb-1/words", list);
    WordExampleBatchResponse examples;
    // Each word gets five answers, so the 20 words of the table make 100 entries.
    for (const WordResponse &word : words_) {
        const QString entry = "dictionary-entries/" + word.dictionaryEntryId;
        answer("words/" + word.id, word);
        answer("words/" + word.id + "/wordbooks", WordbookListResponse{{ownWordbook()}});
        answer("study/progress/" + word.id, progress(word));
        answer(entry + "/examples", WordExampleListResponse{{example(word)}});
        // An empty list is still an answer. Without this entry the request would fail with status
        // 404.
        answer(entry + "/idioms", IdiomListResponse());
        // The key is the id of the dictionary entry, not that of the word.
        examples.examplesByEntry[word.dictionaryEntryId] = {example(word)};
    }
    // DemoServer doesn't look at the body of a request, so the answer holds the examples of all
    // words, whichever entries were asked for.
    answer("dictionary-entries/examples/batch", examples, "POST");
}

WordbookResponse DemoData::ownWordbook() const {
    // The count is taken from words_, which makes it 20 here and keeps it equal to the list under
    // "wordbooks/demo-wb-1/words".
    return {.createdAt = epoch,
        .description = in({"가장 먼저 외우면 좋은 단어를 모았어요.", "The words to learn first."}),
        .id = "demo-wb-1",
        .importCount = 0,
        .name = in({"N5 기초 단어", "N5 basics"}),
        .shared = false,
        .system = false,
        .tags = {"N5"},
        .updatedAt = epoch,
        .userId = learner_.id,
        .wordCount = int(words_.size())};
}

void DemoData::addWordbooks() {
    // These texts are used twice, because one wordbook appears both as subscribed, "demo-wb-2",
    // and as shared, "demo-shared-2". Its counts of 120 words and 128 imports are written in both
    // places and must be changed together.
    const QString fromOthers =
                      in({"다른 사용자가 공유한 단어장이에요.", "Shared by another learner."}),
                  essentials = in({"JLPT N4 필수", "JLPT N4 essentials"}), author = "demo-author";
    answer("wordbooks", WordbookListResponse{{ownWordbook()}});
    answer("wordbooks/demo-wb-1", ownWordbook());
    answer("wordbooks/subscribed",
        WordbookListResponse{{{.createdAt = epoch,
            .description = fromOthers,
            .id = "demo-wb-2",
            .importCount = 128,
            .name = essentials,
            .shared = true,
            .system = false,
            .tags = {"N4"},
            .updatedAt = epoch,
            .userId = author,
            .wordCount = 120}}});
    // The system wordbook has no ownerNickname, while the two by other learners have one. The word
    // counts are plain numbers for display, unlike that of ownWordbook().
    answer("wordbooks/shared",
        SharedWordbookListResponse{{
            {.createdAt = epoch,
                .description = in({"앱이 준비한 기본 단어장이에요.", "Comes with the app."}),
                .id = "demo-shared-1",
                .importCount = 342,
                .name = in({"JLPT N5 전체", "All of JLPT N5"}),
                .ownerId = author,
                .system = true,
                .tags = {"N5"},
                .wordCount = 680},
            {.createdAt = epoch,
                .description = fromOthers,
                .id = "demo-shared-2",
                .importCount = 128,
                .name = essentials,
                .ownerId = author,
                .ownerNickname = "Haru",
                .system = false,
                .tags = {"N4"},
                .wordCount = 120},
            {.createdAt = epoch,
                .description = in({"공항과 호텔에서 쓰는 표현이에요.", "For airports and hotels."}),
                .id = "demo-shared-3",
                .importCount = 57,
                .name = in({"여행 일본어", "Japanese for travelling"}),
                .ownerId = author,
                .ownerNickname = "Sora",
                .system = false,
                .tags = {in({"여행", "travel"})},
                .wordCount = 64},
        }});
}

void DemoData::addIdioms() {
    // The 3 after the list is the number of idioms. It is written by hand and has to change with
    // the list. The second idiom has no linkedTerms, so that field keeps its default.
    answer("idioms",
        IdiomPageResponse{
            {
                {.id = "demo-idiom-1",
                    .linkedTerms = {"腹"},
                    .meaning = in({"화가 나다", "to get angry"}),
                    .reading = "はらがたつ",
                    .term = "腹が立つ",
                    .type = "kanyouku"},
                {.id = "demo-idiom-2",
                    .meaning = in({"일석이조", "killing two birds with one stone"}),
                    .reading = "いっせきにちょう",
                    .term = "一石二鳥",
                    .type = "yojijukugo"},
                {.id = "demo-idiom-3",
                    .linkedTerms = {"猿"},
                    .meaning = in({"원숭이도 나무에서 떨어진다", "even monkeys fall from trees"}),
                    .reading = "さるもきからおちる",
                    .term = "猿も木から落ちる",
                    .type = "kotowaza"},
            },
            3});
}

void DemoData::addGrammar() {
    // This type has separate fields for both languages, so in() isn't needed and the answers are
    // the same for either. The detail, the levels and the page below all describe this one point.
    const GrammarPointResponse point{.examples = {{.en = "May I come in?",
                                         .jp = "入ってもいいですか。",
                                         .ko = "들어가도 될까요?",
                                         .romaji = "はいってもいいですか"}},
        .formation = "Verb te-form + もいい",
        .formationKo = "동사 て형 + もいい",
        .id = "demo-grammar-1",
        .jlptLevel = 5,
        .longExplanation = "Use this pattern to give permission or ask if something is allowed.",
        .longExplanationKo = "어떤 행동을 해도 된다고 허락하거나, 해도 되는지 물을 때 써요.",
        .shortExplanation = "Expressing permission",
        .shortExplanationKo = "허가를 나타내는 표현",
        .slug = "te-mo-ii",
        .source = "hanabira",
        .title = "〜てもいい",
        .titleKo = "〜해도 된다"};
    answer("grammar/" + point.id, point);
    // The count of 1 for level 5 and the 1 that ends the page below both stand for this single
    // point. Another point would need both changed.
    answer("grammar/levels", GrammarLevelsResponse{{{.count = 1, .jlptLevel = 5}}});
    answer("grammar",
        GrammarPageResponse{{{.id = point.id,
                                .jlptLevel = 5,
                                .shortExplanation = point.shortExplanation,
                                .shortExplanationKo = point.shortExplanationKo,
                                .slug = point.slug,
                                .title = point.title,
                                .titleKo = point.titleKo}},
            1});
}

void DemoData::addStudy() {
    QList<DueCard> cards;
    // Each word becomes a due card. The deck, the due list and the due count use the same cards,
    // so they all speak of 20.
    for (const WordResponse &word : words_) cards += DueCard{progress(word), word};
    answer("study/quiz-deck",
        QuizDeckResponse{.cards = cards,
            .initialized = true,
            .sessionId = "demo-quiz-session",
            .studyDate = epoch});
    answer("study/due", DueCardsResponse{cards});
    answer("study/due-count", DueCountResponse{int(cards.size())});
    // Default values suffice, since every word already has a progress with 7 reviews.
    answer("study/new-pool", NewPoolResponse());
    answer("study/streak", StreakResponse{5});
    // A single day with only its date set. The figures keep their defaults.
    answer("study/daily-stats", DailyStatsRangeResponse{{{.statDate = epoch}}});
    // A session size of 20 takes in the whole deck of 20 cards.
    answer("study/settings",
        QuizSettingsResponse{.cardDirection = "JA_TO_KO",
            .cardMixMode = "random",
            .leechThreshold = 8,
            .maxReviewsPerDay = 100,
            .newCardOrder = "RANDOM",
            .newCardRatio = 20,
            .newMixMode = NewMixMode::automatic,
            .newPerDay = 10,
            .notificationHour = 21,
            .sessionSize = 20,
            .userId = learner_.id});
}

}  // namespace

// The builder lives only for this statement. The returned hash is a copy, so it depends on neither
// the builder nor the learner afterwards.
QHash<QByteArray, QByteArray> demoData(const AuthUserResponse &learner, AppLocale language) {
    return DemoData(learner, language).all();
}
