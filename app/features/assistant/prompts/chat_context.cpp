/*
 * Loads the subject of a conversation and turns it into a title or a part of the prompt.
 * std::visit picks the titleOf() or blockOf() overload for the type of scope; the blocks are then
 * worded by the functions of scope_blocks.h. resolveScope() replaces a provisional quiz ID with
 * that of the recorded session, and bindContext() registers a quiz only when it has such an ID.
 * The loaders let their errors through, and titleForScope() and scopeBlock() replace them with a
 * fallback text.
 */
#include "chat_context.h"
#include "assistant_texts.h"
#include "data/api/ai_api.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "features/assistant/tools/chat_repository.h"
#include "scope_blocks.h"
#include "session.h"
#include "ui.h"

namespace {

// An empty ID, "quiz" and "practice" are placeholders, so a session must not be requested from the
// server by them.
bool isRecorded(const QuizScope &quiz) {
    return !quiz.sessionId.isEmpty() && quiz.sessionId != "quiz" && quiz.sessionId != "practice";
}

/// Adds a word to the prompt together with a reference that the model can use.
Task<std::optional<WordResponse>> shownWord(Session &session, std::optional<QString> id) {
    // No ID gives no word, so the result of cardOf() can be passed on unchecked.
    if (!id) co_return std::nullopt;
    const WordResponse word = co_await session.service<WordRepository>().get(*id);
    session.service<ChatRepository>().wordRef(word);
    co_return word;
}

struct Wordbooks {
    QList<WordbookResponse> own, subscribed;
};
Task<Wordbooks> wordbooksOf(Session &session) {
    auto &wordbooks = session.service<WordbookRepository>();
    const auto own = wordbooks.owned(), subscribed = wordbooks.subscribed();
    co_return Wordbooks{(co_await own).wordbooks, (co_await subscribed).wordbooks};
}

Task<QString> blockOf(Session &session, GeneralScope) {
    const auto all = co_await wordbooksOf(session);
    co_return wordbookListBlock(all.own, all.subscribed, session.service<ChatRepository>().refs);
}

// A failed lookup counts as no wordbooks, so the word can still be described without them. The ID
// is taken by value because a coroutine may go on after the caller's argument is gone.
Task<QList<WordbookResponse>> holding(Session &session, QString wordId) {
    try {
        co_return (co_await session.service<WordbookRepository>().forWord(wordId)).wordbooks;
    } catch (const std::exception &) { co_return QList<WordbookResponse>(); }
}

Task<QString> blockOf(Session &session, WordScope scope) {
    const auto wordbooks = holding(session, scope.wordId);
    const auto word = co_await shownWord(session, scope.wordId);
    // shownWord() returns nothing only when it gets no ID, and here it gets one, so the word can
    // be dereferenced. If loading fails, the exception goes on to scopeBlock().
    co_return wordContextBlock(*word, co_await wordbooks, word->userId == session.userId,
        session.service<ChatRepository>().refs);
}

Task<QString> blockOf(Session &session, WordbookScope scope) {
    auto &wordbooks = session.service<WordbookRepository>();
    auto &known = session.service<ChatRepository>();
    const auto asked = wordbooks.get(scope.wordbookId);
    const auto content = wordbooks.words(scope.wordbookId);
    const auto others = wordbooksOf(session);
    const WordbookResponse wordbook = co_await asked;
    const QList<WordResponse> words = (co_await content).words;
    // Registers all words of the wordbook, although the block lists no more than ten of them.
    for (const WordResponse &word : words) known.wordRef(word);
    const auto all = co_await others;
    co_return wordbookContextBlock(wordbook, words, wordbook.userId == session.userId, known.refs) +
        "\n\n" + wordbookListBlock(all.own, all.subscribed, known.refs);
}

/// The ID of the card's word. An earlier card is only known by its writing. Another word with the
/// same writing is less likely than one of that day.
Task<std::optional<QString>> cardOf(
    Session &session, QuizScope quiz, QList<QuizHistoryCardResponse> rated) {
    // Also returns when neither an ID nor a term is known, with an empty result.
    if (quiz.wordId || !quiz.term) co_return quiz.wordId;
    // The rated cards come first, and the search is needed only if none of them has this term.
    for (const QuizHistoryCardResponse &card : rated)
        if (card.word.term == quiz.term) co_return card.word.id;
    // Search results may merely resemble the term, so only an exact match is accepted.
    for (const WordResponse &word :
        (co_await session.service<WordRepository>().search(*quiz.term)).words)
        if (word.term == quiz.term) co_return word.id;
    co_return std::nullopt;
}

Task<QString> blockOf(Session &session, QuizScope quiz) {
    auto &refs = session.service<ChatRepository>().refs;
    // There are no rated cards to look through yet, so a card without an ID is found by search
    // alone.
    if (!isRecorded(quiz))
        co_return quizContextBlock(
            quiz, co_await shownWord(session, co_await cardOf(session, quiz, {})), refs);
    const AiQuizSessionDetail recorded =
        co_await session.api.aiContextController().getAiQuizSession(quiz.sessionId);
    const auto word =
        co_await shownWord(session, co_await cardOf(session, quiz, recorded.detail.cards));
    // A scope without a card, so that quizContextBlock() writes the summary of the whole session
    // for it.
    const QuizScope whole{.sessionId = recorded.id,
        .summary = summaryOf(recorded.detail),
        .studyDate = quiz.studyDate};
    // The card comes first, if there is one, then the session. Instructions for a report are added
    // only without a card, when the session itself is the subject.
    co_return (word ? quizContextBlock(quiz, word, refs) + '\n' : QString()) +
        quizSessionSeedBlock(recorded.detail, refs.ref(recorded.id)) + '\n' +
        quizSessionDetailBlock(recorded.detail) + '\n' + quizContextBlock(whole, {}, refs, !word);
}

Task<QString> titleOf(Session &session, GeneralScope) {
    co_return AssistantTexts(session.ui.texts).sessionTitleGeneral();
}
Task<QString> titleOf(Session &session, WordScope scope) {
    co_return (co_await session.service<WordRepository>().get(scope.wordId)).term;
}
Task<QString> titleOf(Session &session, WordbookScope scope) {
    co_return (co_await session.service<WordbookRepository>().get(scope.wordbookId)).name;
}
// Tries the date in the summary first, which needs no request, then the date of the recorded
// session, and finally the word on the card.
Task<QString> titleOf(Session &session, QuizScope quiz) {
    const AssistantTexts texts(session.ui.texts);
    if (quiz.summary && quiz.summary->date) co_return *quiz.summary->date;
    if (isRecorded(quiz))
        co_return dateOf(
            (co_await session.api.aiContextController().getAiQuizSession(quiz.sessionId))
                .detail.studyDate);
    if (!quiz.wordId) co_return texts.sessionTitleQuizNone();
    co_return texts.sessionTitleQuiz(
        (co_await session.service<WordRepository>().get(*quiz.wordId)).term);
}

}  // namespace

// Scopes other than quizzes and quizzes with a recorded session come back unchanged. A practice
// card without a word and a quiz without a date throw, as there is nothing to look up.
Task<ChatScope> resolveScope(Session &session, ChatScope scope) {
    auto *quiz = std::get_if<QuizScope>(&scope);
    if (!quiz || isRecorded(*quiz)) co_return scope;
    if (quiz->sessionId == "practice") {
        if (!quiz->wordId) throw std::runtime_error("Practice word unavailable");
        co_return WordScope{*quiz->wordId};
    }
    // The study date takes precedence over the date of the summary. Whichever is found is kept in
    // the scope, even if the server has no session for it.
    const auto date = quiz->studyDate ? quiz->studyDate
        : quiz->summary               ? quiz->summary->date
                                      : std::nullopt;
    if (!date) throw std::runtime_error("Quiz session unavailable");
    quiz->studyDate = date;
    try {
        // On success the scope gets the real ID, so isRecorded() is true from then on. After a 404
        // it keeps its placeholder and can be resolved again later; other errors are passed on.
        const AiQuizSessionDetail recorded =
            co_await session.api.aiContextController().resolveAiQuizSessionOn(*date);
        quiz->sessionId = recorded.id;
        quiz->summary = summaryOf(recorded.detail);
    } catch (const std::exception &) {
        // the first card of a day is shown before its session exists
        if (!answered(std::current_exception(), 404)) throw;
    }
    co_return scope;
}

Task<> bindContext(Session &session, QString sessionKey, ChatScope scope) {
    AiContextRequest context;
    context.scope = wireName(kindOf(scope));
    context.sessionKey = sessionKey;
    if (const auto *word = std::get_if<WordScope>(&scope)) context.wordId = word->wordId;
    if (const auto *wordbook = std::get_if<WordbookScope>(&scope))
        context.wordbookId = wordbook->wordbookId;
    if (const auto *quiz = std::get_if<QuizScope>(&scope)) {
        // Without a recorded session there is no ID to register, so no request is made.
        if (!isRecorded(*quiz)) co_return;
        context.quizSessionId = quiz->sessionId;
    }
    co_await session.api.aiContextController().bindAiContext(context);
}

Task<QString> titleForScope(Session &session, ChatScope scope) {
    QString title;
    try {
        title =
            co_await std::visit([&](const auto &which) { return titleOf(session, which); }, scope);
    } catch (const std::exception &) {
        title = AssistantTexts(session.ui.texts).sessionTitleUnavailable();
    }
    // Applies to the fallback as well: at most 60 characters, followed by an ellipsis if cut.
    co_return sanitizeForPrompt(title, 60);
}

Task<QString> scopeBlock(Session &session, ChatScope scope) {
    try {
        co_return co_await std::visit(
            [&](const auto &which) { return blockOf(session, which); }, scope);
    } catch (const std::exception &) {
        // The model gets an instruction in place of the context, so a failed request doesn't
        // prevent the reply.
        co_return "SCOPE: context unavailable — ask the user to restate which word or wordbook they mean.";
    }
}
