#include "chat_repository.h"
#include "chat_tool.h"
#include "core/japanese.h"
#include "core/json/codec.h"
#include "data/api/ai_api.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "domain/assistant/quiz_summary.h"
#include "features/assistant/prompts/scope_blocks.h"
#include "session.h"
#include "tool_schemas.h"

namespace {

/// Subscribed wordbooks come first, after one with exactly the name searched for. A wordbook in
/// both lists counts as the learner's own.
Task<Json> listWordbooks(ChatRepository &chat, ToolQuery asked) {
    auto &wordbooks = chat.session.service<WordbookRepository>();
    const auto own = wordbooks.owned(), subscribed = wordbooks.subscribed();
    QList<WordbookResponse> all = (co_await subscribed).wordbooks;
    for (const WordbookResponse &wordbook : (co_await own).wordbooks) {
        const auto both = std::ranges::find(all, wordbook.id, &WordbookResponse::id);
        if (both == all.end()) all += wordbook;
        else *both = wordbook;
    }
    const QString query = searchKey(asked.text("query").trimmed());
    all.removeIf([&](const WordbookResponse &wordbook) {
        return !searchKey(wordbook.name).contains(query);
    });
    const auto isExact = [&](const auto &wordbook) { return searchKey(wordbook.name) == query; };
    if (const auto exact = std::ranges::find_if(all, isExact); exact != all.end())
        all.move(exact - all.begin(), 0);
    const int offset = asked.offset();
    const auto page = all.mid(offset, asked.limit());
    Json rows = Json::array();
    for (const WordbookResponse &wordbook : page)
        rows.push_back({{"id", encode(chat.refs.ref(wordbook.id))},
            {"name", promptText(wordbook.name)}, {"wordCount", wordbook.wordCount},
            {"owned", wordbook.userId == chat.session.userId}});
    co_return Json{{"total", all.size()},
        {"nextOffset", nextAfter(offset + page.size(), all.size())}, {"wordbooks", rows}};
}

Task<Json> listWords(ChatRepository &chat, ToolQuery asked) {
    auto &words = chat.session.service<WordRepository>();
    const int limit = asked.limit(), offset = asked.offset();
    if (!asked.isSet("random"))
        co_return chat.wordPage(
            co_await words.list(WordListScope::All, WordSort::Newest, limit, offset), offset);
    Json sample = chat.wordPage(co_await words.random(limit), 0);
    sample["nextOffset"] = nullptr;
    co_return sample;
}

Task<Json> listQuizSessions(ChatRepository &chat, ToolQuery asked) {
    const int limit = asked.limit(10);
    const auto sessions = (co_await chat.session.api.aiContextController().listAiQuizSessions(
                               nonEmpty(asked.text("before")), limit))
                              .sessions;
    Json rows = Json::array();
    for (const AiQuizSessionRow &each : sessions)
        rows.push_back(
            {{"id", encode(chat.refs.ref(each.id))}, {"date", encode(dateOf(each.studyDate))},
                {"total", each.total}, {"ratedHardOrAgain", each.incorrect}});
    co_return Json{{"sessions", rows},
        {"nextBefore", sessions.size() == limit ? rows.back()["date"] : Json()}};
}

Task<Json> listQuizMistakes(ChatRepository &chat, ToolQuery asked) {
    const int limit = asked.limit();
    Json rows = Json::array();
    std::optional<int> next = asked.offset();
    while (next && int(rows.size()) < limit) {
        const AiQuizMistakeList page =
            co_await chat.session.api.aiContextController().listAiQuizMistakes(
                std::min(limit - int(rows.size()), 20), *next);
        for (const AiQuizMistakeRow &each : page.mistakes)
            rows.push_back({{"id", encode(chat.wordRef(each.word))},
                {"term", promptText(each.word.term)}, {"meaning", promptText(each.word.meaning)},
                {"ratedHardOrAgain", each.incorrect}, {"total", each.total}});
        next = page.nextOffset;
        if (page.mistakes.isEmpty()) break;
    }
    co_return Json{
        {"period", "all recorded quiz history"}, {"nextOffset", encode(next)}, {"words", rows}};
}

const char *nameOf(QuizAnswerOutcome outcome) {
    return std::array{"correct", "incorrect", "selfRated", "unknown"}[size_t(outcome)];
}

Json quizCard(const QuizHistoryCardResponse &card) {
    const QuizMiss outcome = quizHistorySummaryCard(card);
    const bool correct = card.quality == 3 || card.quality == 4;
    Json json{{"term", promptText(card.word.term)},
        {"meaning", promptText(card.word.meaning, ofSentence)},
        {"cardType", encode(outcome.nameOfKind())}, {"rating", encode(ratingWord(card.quality))},
        {"outcome", correct ? "correct" : "incorrect"}, {"correct", correct},
        {"answerOutcome", nameOf(outcome.outcome)}};
    if (!card.snapshot) return json;
    if (const auto &example = card.snapshot->example)
        json.update({{"picked", encode(example->picked)},
            {"question", promptText(example->sentence, ofSentence)},
            {"answer", encode(example->answer)}, {"choices", encode(example->choices)}});
    if (const auto &writing = card.snapshot->writing)
        json.update(
            {{"recognized", encode(writing->recognized)}, {"answer", encode(writing->answer)}});
    return json;
}

Task<Json> getQuizSession(ChatRepository &chat, ToolQuery asked) {
    const QString id = chat.named(asked.text("sessionId")).id;
    const QuizHistoryDetailResponse detail =
        (co_await chat.session.api.aiContextController().getAiQuizSession(id)).detail;
    const QuizSessionSummary summary = summaryOf(detail);
    const int offset = asked.offset(), incorrect = summary.total - summary.correct;
    const auto page = detail.cards.mid(offset, asked.limit(20));
    Json outcomes = Json::object(), cards = Json::array(), mistakes = Json::array();
    for (size_t i = 0; i < summary.outcomeCounts.size(); ++i)
        outcomes[nameOf(QuizAnswerOutcome(i))] = summary.outcomeCounts[i];
    for (const QuizHistoryCardResponse &each : page) {
        cards.push_back(quizCard(each));
        if (cards.back()["correct"] == false) mistakes.push_back(cards.back());
    }
    co_return Json{{"date", encode(summary.date)}, {"total", summary.total},
        {"correct", summary.correct}, {"incorrect", incorrect}, {"ratedHardOrAgain", incorrect},
        {"answerOutcomes", outcomes},
        {"nextOffset", nextAfter(offset + page.size(), detail.cards.size())}, {"cards", cards},
        {"mistakes", mistakes}};
}

Task<Json> listWordbookWords(ChatRepository &chat, ToolQuery asked) {
    const QString id = chat.named(asked.text("wordbookId")).id;
    const int limit = asked.limit(), offset = asked.offset();
    WordListResponse words =
        co_await chat.session.service<WordbookRepository>().words(id, limit, offset);
    words.words = words.words.mid(0, limit);
    co_return chat.wordPage(words, offset);
}

Task<Json> getWordExamples(ChatRepository &chat, ToolQuery asked) {
    const QString dictRef = asked.text("dictRef");
    const auto entry = chat.named(dictRef.isEmpty() ? asked.text("wordId") : dictRef);
    const QString entryId = entry.dictionaryEntryId.value_or("");
    if (entryId.isEmpty())
        co_return Json{{"found", false}, {"reason", "no dictionary entry for this word"}};
    const auto examples =
        (co_await chat.session.service<WordRepository>().examples(entryId)).examples.mid(0, 5);

    DictionaryEvidence evidence = chat.evidence.value(entry.id);
    Json rows = Json::array();
    for (const WordExampleResponse &example : examples) {
        rows.push_back({{"sentenceJa", promptText(example.sentenceJa, ofSentence)},
            {"sentenceReading", promptText(example.sentenceReading, ofSentence)},
            {"sentenceMeaning", promptText(example.sentenceMeaning, ofSentence)}});
        const bool fits = !example.id.isEmpty() && example.dictionaryEntryId == entryId &&
            !example.sentenceJa.trimmed().isEmpty();
        const bool met = std::ranges::find(evidence.examples, example.id,
                             &WordExampleResponse::id) != evidence.examples.end();
        if (fits && !met && evidence.examples.size() < 2) evidence.examples += example;
    }
    if (evidence.dictionaryEntryId == entryId && !evidence.examples.isEmpty())
        *asked.evidence += evidence;
    co_return Json{{"examples", rows}};
}

}  // namespace

const QList<QueryTool> &listTools() {
    using namespace schema;
    static const QList<QueryTool> tools{
        {{"list_wordbooks", "Search my wordbook names; returns ids and nextOffset.",
             object({{"query", text}, {"offset", offset}, {"limit", integer(1, 100)}})},
            listWordbooks},
        {{"list_words", "List my words; random=true samples my vocabulary.",
             object({{"random", flag}, {"offset", offset}, {"limit", integer(1, 100)}})},
            listWords},
        {{"list_quiz_sessions",
             "List my quiz ids, dates and counts of Hard/Again ratings; newest first.",
             object({{"before", described(text, "Exclusive yyyy-MM-dd date cursor.")},
                 {"limit", integer(1, 10)}})},
            listQuizSessions},
        {{"list_quiz_mistakes",
             "Rank words by how often they were rated Hard/Again across quiz history.",
             object({{"offset", offset}, {"limit", integer(1, 100)}})},
            listQuizMistakes},
        {{"get_quiz_session",
             "Get quiz results by sessionId; paginated. Good/Easy are correct, Again/Hard are "
             "incorrect. Mistakes includes the incorrect cards on this page. Recorded answer "
             "evidence is separate.",
             object({"sessionId"},
                 {{"sessionId", text}, {"offset", offset}, {"limit", integer(1, 20)}})},
            getQuizSession},
        {{"list_wordbook_words", "List words using wordbookId from list_wordbooks; paginated.",
             object({"wordbookId"},
                 {{"wordbookId", text}, {"limit", integerUpTo(100)}, {"offset", offset}})},
            listWordbookWords},
        {{"get_word_examples", "Get example sentences for a word already in view.",
             object({{"wordId", text}, {"dictRef", text}})},
            getWordExamples},
    };
    return tools;
}
