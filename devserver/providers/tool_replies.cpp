/*
 * Answers a learner's question without a language model, by matching its text against patterns and
 * filling fixed sentences with what tools and the dictionary return. replyFromTools first
 * completes and normalizes the text, then tries the scripted replies in order, and only then the
 * dictionary lookups, from the most specific to the vaguest. A scripted reply that needs data
 * returns tool calls instead of a final text and is run again with the results. The replies here
 * keep no state between those runs: each works out its stage from question.rounds and the results
 * so far, so the same text must lead to the same reply in every round.
 */
#include "devserver/providers/added_words.h"
#include "devserver/providers/any_case.h"
#include "devserver/providers/dictionary_questions.h"
#include "devserver/providers/endings.h"
#include "devserver/providers/follow_ups.h"
#include "devserver/providers/sounds_in_kana.h"
#include "devserver/providers/tool_results.h"
#include "devserver/providers/translations.h"
#include "devserver/providers/word_replies.h"
#include <QStringList>

namespace dev {

namespace {

/// A scripted reply. Called again with the results of its tool calls. 語 in the pattern is any
/// Japanese text.
struct ScriptedReply {
    // Matched against the question after withoutJapanese, so a pattern can't name a particular
    // Japanese word.
    QRegularExpression question;
    std::function<ModelReply(const Question &, bool korean)> reply;
};

/// The learner's wordbook of that name, if there was one already.
std::string wordbookInTheWay(const Question &question) {
    // The id is only found in the wording of the refusal, so this pattern has to follow the error
    // text of create_wordbook. If the call succeeded or was never made, the error is empty,
    // nothing matches, and the result is an empty string.
    static const QRegularExpression advice("use (\\S+) as the wordbookId");
    const auto refusal = textOf(resultOf(question, "create_wordbook"), "error");
    return advice.match(QString::fromStdString(refusal)).captured(1).toStdString();
}

// Tells the outcome from the last call that added words, so a second attempt replaces the first. A
// single word with a "ref" is enough to ask for confirmation, even if others were refused.
std::string whatBecomesOfWordbook(const Question &question, bool korean) {
    const Json words = listFrom(question, "add_word_to_wordbook", "items").value_or(Json::array());
    const auto isProposed = [](const Json &word) { return word.contains("ref"); };
    const auto isThere = [](const Json &word) {
        return holds(textOf(word, "error"), "already in the wordbook");
    };
    if (std::ranges::any_of(words, isProposed))
        return korean ? "아래에서 확인하면 단어장에 담아 드려요."
                      : "Confirm below, and they go into the wordbook.";
    // The check for an empty list has to stay, because all_of is true for no words at all and
    // would claim that they are all there already. Any other error among the words counts as a
    // failure.
    if (words.empty() || !std::ranges::all_of(words, isThere)) return failure(korean);
    return korean ? "모두 단어장에 이미 있어요." : "They are all in the wordbook already.";
}

// Round 0 fetches the mistakes, round 1 creates a wordbook and fills it, and round 2 either tries
// the existing wordbook or tells the outcome. The mistakes are read again from the results in
// every round, so the ids and the table come from the same list.
ModelReply wordbookOfMistakes(const Question &question, bool korean) {
    if (question.rounds == 0)
        return callTool("list_quiz_mistakes", {{"limit", 8}},
            korean ? "자주 틀린 단어부터 볼게요." : "Let me see which words you miss most.");
    const auto words = listFrom(question, "list_quiz_mistakes", "words");
    if (!words) return {.text = failure(korean)};
    if (words->empty())
        return {.text = korean ? "아직 틀린 단어가 없어요. 잘하고 있어요! 🎉"
                               : "You haven't missed a single word yet. Well done! 🎉"};
    Json ids = Json::array();
    for (const auto &word : *words) ids.push_back(word["id"]);
    // Both calls leave in one reply, before the new wordbook has an id, so "@0" takes its place.
    // The order of the two calls matters for that.
    if (question.rounds == 1)
        return {.calls = {{"create_wordbook",
                              {{"name", korean ? "자꾸 틀리는 단어" : "Words I keep missing"},
                                  {"description", nullptr}}},
                    {"add_word_to_wordbook", {{"wordIds", ids}, {"wordbookId", "@0"}}}}};
    const auto existing = wordbookInTheWay(question);
    // The refusal is still among the results in round 3, so without the check of the round this
    // would ask for the same call forever.
    if (question.rounds == 2 && !existing.empty())
        return callTool("add_word_to_wordbook", {{"wordIds", ids}, {"wordbookId", existing}});
    std::string table = korean ? "| 단어 | 뜻 | 틀린 횟수 |\n|:--|:--|--:|\n"
                               : "| Word | Meaning | Missed |\n|:--|:--|--:|\n";
    for (const auto &word : *words)
        table += "| **" + textOf(word, "term") + "** | " + textOf(word, "meaning") + " | " +
            word["ratedHardOrAgain"].dump() + " / " + word["total"].dump() + " |\n";
    table =
        (korean ? "가장 자주 틀린 단어들이에요.\n\n" : "These are the words you miss most.\n\n") +
        table;
    return {.text = table + "\n" + whatBecomesOfWordbook(question, korean)};
}

// Takes the mistakes from the prompt if it has any. Otherwise it asks for one session and then for
// its pages, one page a round, until none is left.
ModelReply lastMistakes(const Question &question, bool korean) {
    // a line of the quiz summary in the prompt
    static const QRegularExpression miss("  \\[[^\\]]+\\] ([^\\n(]+)\\(([^)\\n]*)\\) — ([^\\n·]*)");
    // A line such as "  [1] 猫(ねこ) — cat · again" gives 猫, ねこ and "cat". The meaning runs up to the
    // "·", so the space before that has to be trimmed.
    Json words = Json::array();
    for (const auto &match : miss.globalMatch(QString::fromStdString(question.instructions)))
        words.push_back({{"term", match.captured(1).toStdString()},
            {"reading", match.captured(2).toStdString()},
            {"meaning", match.captured(3).trimmed().toStdString()}});
    if (words.empty() && question.rounds == 0)
        return callTool("list_quiz_sessions", {{"before", nullptr}, {"limit", 1}});
    if (words.empty() && question.rounds > 0) {
        const auto sessions = listFrom(question, "list_quiz_sessions", "sessions");
        const Json page = resultOf(question, "get_quiz_session");
        // From round 2 on there must be a page with mistakes. In round 1 none has been asked for
        // yet, so its absence is no failure.
        if (!sessions || (question.rounds > 1 && !page.contains("mistakes")))
            return {.text = failure(korean)};
        const Json next = page.is_null() ? Json() : page["nextOffset"];
        // Round 1 asks for the first page with a null offset. If that page says nextOffset 20,
        // round 2 asks from 20 on, and if the next says null, round 3 goes on to the answer.
        // Without any session, nothing is fetched and the reply is that nothing was wrong.
        if (!sessions->empty() && (question.rounds == 1 || !next.is_null()))
            return callTool("get_quiz_session",
                {{"sessionId", (*sessions)[0]["id"]}, {"offset", next}, {"limit", nullptr}});
        // Joins all pages, as resultOf alone would give only the last one.
        words = allOf(question, "get_quiz_session", "mistakes");
    }
    if (words.empty())
        return {.text = korean ? "틀린 문항이 없었어요. 👏" : "There was nothing wrong. 👏"};
    return {.text = (korean ? "틀린 단어를 모아 봤어요.\n\n" : "Here is what went wrong.\n\n") +
            tableOf(words, korean) +
            (korean ? "\n뜻이 비슷한 것끼리, 또 한자가 겹치는 것끼리 나란히 놓고 **다른 점 "
                      "하나만** 말해 보세요. 그 하나가 다음에 떠올라요."
                    : "\nPut those side by side that mean nearly the same or share a kanji, and "
                      "name **one difference** only. That one comes back to you next time.")};
}

// Shows the words of the wordbook that is open according to the prompt, or else the names of all
// wordbooks that the tool lists. The second round tells the two cases apart by which tool has left
// a result.
ModelReply wordbook(const Question &question, bool korean) {
    static const QRegularExpression open("CURRENT WORDBOOK: id=([^,]+)");
    const auto id =
        open.match(QString::fromStdString(question.instructions)).captured(1).toStdString();
    if (question.rounds == 0 && id.empty())
        return callTool(
            "list_wordbooks", {{"query", nullptr}, {"offset", nullptr}, {"limit", nullptr}});
    if (question.rounds == 0)
        return callTool(
            "list_wordbook_words", {{"wordbookId", id}, {"limit", 8}, {"offset", nullptr}});
    if (const auto books = listFrom(question, "list_wordbooks", "wordbooks")) {
        std::string list = korean ? "이런 단어장이 있어요.\n\n" : "These are your wordbooks.\n\n";
        for (const auto &book : *books)
            list += "- **" + textOf(book, "name") + "** — " + book["wordCount"].dump() +
                (korean ? "단어\n" : " words\n");
        return {.text = list};
    }
    const auto page = resultOf(question, "list_wordbook_words");
    // A failed list of wordbooks ends here as well: list_wordbook_words was never called then, so
    // the page is null and has no words.
    if (!page.contains("words")) return {.text = failure(korean)};
    if (page["words"].empty())
        return {.text = korean ? "이 단어장은 아직 비어 있어요." : "This wordbook is still empty."};
    return {.text = (korean ? "모두 " + page["total"].dump() + "단어 가운데 이것부터 보세요.\n\n"
                            : "Of all " + page["total"].dump() + " words, begin with these.\n\n") +
            tableOf(page["words"], korean) +
            (korean ? "\n소리가 비슷한 것은 서로 다른 날에 외우면 덜 섞여요."
                    : "\nLearn those that sound alike on different days, and they mix less.")};
}

ModelReply addNothing(const Question &, bool korean) {
    return {.text = korean ? "알겠어요. 아무것도 추가하지 않을게요." : "All right, I add nothing."};
}

ModelReply web(const Question &question, bool korean) {
    // Removes the whole sentence that asks for the search, not just the verb: "When is the test?
    // Look it up." becomes the query "When is the test?"
    static const QRegularExpression asking =
        anyCase("\\s*(search the web|look it up|웹에서|검색해|찾아)[^.?!]*[.?!]?");
    const bool offered =
        std::ranges::find(question.tools, "search_public_web") != question.tools.end();
    // Asks only in round 0 and only if the tool is offered. A later round without searches means
    // that the search gave nothing, and it ends in the failure text rather than in another call.
    if (!question.searches && offered && question.rounds == 0)
        return callTool("search_public_web",
            {{"query",
                QString::fromStdString(question.text)
                    .remove(asking)
                    .trimmed()
                    .left(100)
                    .toStdString()}});
    if (!question.searches) return {.text = failure(korean)};
    return {.text = korean
            ? "찾아봤어요.\n\n- 시험은 해마다 **7월과 12월의 첫 일요일**에 있어요. "
              "[[https://example.org/exams/2027|시험 일정 📅]]\n"
              "- 접수는 3월 말과 9월 초에 시작해요. [[https://example.org/exams/apply|접수 "
              "<b>안내</b>]]\n\n"
              "개발용 서버라서 늘 같은 것을 찾아요. "
              "[그림](https://commons.wikimedia.org/wiki/File:Itsukushima_gate.jpg)도 하나 "
              "찾았어요."
            : "I looked it up.\n\n- The test takes place on the **first Sunday of July and "
              "December**. [[https://example.org/exams/2027|Dates of the test 📅]]\n"
              "- Registration opens at the end of March and early in September. "
              "[[https://example.org/exams/apply|How to <b>register</b>]]\n\n"
              "This development server always finds the same. There is [a "
              "picture](https://commons.wikimedia.org/wiki/File:Itsukushima_gate.jpg), too."};
}

/// How people ask to add words: with what they mean by "them", with the words themselves, or below
/// a text.
QString addRequest() {
    const QString isRequest = "(?!.*\\b(how|where|what)\\b|.*(어떻게|방법))",
                  add = "(추가해|담아|넣어|저장해)(?! ?(둔|놓|뒀|놨|야|도|서|본))",
                  them =
                      "(it|them|all|both|every\\w*|this|these|those|only|just|any|words|"
                      "the (first|second|third|fourth|fifth|last|words?|rest|others?|new))\\b",
                  addThem = "(?<!did you )\\b(add|save|put(?=.*\\bmy\\b)) " + them;
    // The first way allows no Japanese before the verb. Requests that name the words need the
    // third or fourth, which must account for the text up to its end: "Add 猫 to my list" fits, but
    // "Put 猫 in a sentence" doesn't. The last one looks for a request on a line below a text.
    return QStringList{"^" + isRequest + "[^語]*(" + add + "|" + addThem + "|only (add|save)\\b)",
        "(빼고|제외하고|말고|만) .*" + add,
        "^(please |can you |could you |i want to |now )?(add|save|put) "
        "(語|the words?|and|but not|except|without|all|of|these|from|in|this sentence|[: ])+"
        "((to |in |into )?my \\w+( list)?)?( please)?[^\\p{L}]*$",
        "^(語|이?랑|하고|전부|모두|단어들?|[와과도을를은는좀다]|(내 )?단어장?에| "
        ")+(추가|담아|넣어|저장)해? "
        "?(줘요?|주세요|줄래요?|줄 수 있[어나]요?)?[^\\p{L}]*$",
        "\n[^語\n]*(단어[^語\n]*" + add + "|" + addThem + "[^語\n]*\\bwords?\\b)"}
        .join('|');
}

/// The question as a request of its own, if it only changes the last one: "Without 映画" after "Add
/// them".
std::string inFull(const Question &question) {
    static const QRegularExpression
        change = anyCase(
            "^(?:(?:and|but|no|ok|also)[, ]+)*(?:without|except|not|only|just)\\b|(?:빼고|빼 "
            "?줘|말고|만)[요.! ]*$"),
        added = anyCase(addRequest());
    const QString text = QString::fromStdString(question.text);
    // Only the question right before this one counts, and it must have been a request to add.
    // Otherwise "only 猫" would add words that nobody asked to add.
    if (question.earlier.empty() || !text.contains(change) ||
        !withoutJapanese(QString::fromStdString(question.earlier.back().question)).contains(added))
        return question.text;
    // The result has to match addRequest again, or it won't reach addWords. So 映画 빼 줘 becomes 映画
    // 빼고 추가해 줘, which fits the pattern with 빼고 before the verb.
    return inKorean(question) ? QString(text).replace("빼 줘", "빼고").toStdString() + " 추가해 줘"
                              : "Add them " + question.text;
}

// The first match wins, so the order matters. "Don't add them" also contains "add them" and must
// meet addNothing before addWords, and a request for a wordbook of mistakes may also read like a
// request to add.
const std::vector<ScriptedReply> &ways() {
    static const std::vector<ScriptedReply> ways{
        {anyCase("(틀리|틀린|헷갈리).*단어장|wordbook.*(wrong|miss)"), wordbookOfMistakes},
        {anyCase("\\b(don['’]t|do not) (add|save)\\b|((추가|저장)하|담|넣)지 ?(마|말아)"),
            addNothing},
        {anyCase(addRequest()), addWords},
        {anyCase("^(?!.*(語|(quiz|test) me|a quiz|(문제|퀴즈|시험).{0,3}(내|풀))).*"
                 "(틀린 ?([단문카한]|[것거](?! 같))|(단어|문제|뭐|뭘).*틀렸|got wrong|my mistakes|"
                 "did i (miss|forget|get wrong)|words i('ve| have)? (missed|forgot))"),
            lastMistakes},
        {anyCase("search the web|웹에서|인터넷에서 (검색|찾)|^[^語]*(look it up|검색해)"), web},
        {anyCase(
             "^(?!.*일본어로).*(이 단어장|여기서|내 단어장 (이름|목록)|this wordbook|words here|"
             "study first|my wordbooks)"),
            wordbook},
    };
    return ways;
}

/// Says so if the reply only has the words of what was asked.
ModelReply withLimits(ModelReply reply, bool isAnswered, bool korean) {
    // A reply with tool calls isn't the answer yet, so the remark waits for the round that has the
    // text.
    if (isAnswered || !reply.calls.empty()) return reply;
    reply.text.insert(0,
        korean ? "그건 진짜 모델이 할 수 있는 일이에요. 개발용 서버는 단어만 찾아볼 수 있어요.\n\n"
               : "That takes a real model. The development server can only look words up.\n\n");
    return reply;
}

/// The word that "it" means: the one of the last reply, or else of the page beside the
/// conversation.
std::optional<SoughtWord> wordReferredTo(const Question &question, const QString &said) {
    static const QRegularExpression onScreen("(?:CURRENT WORD|QUIZ CARD): id=[^,]+, ([^(]+)\\("),
        here = anyCase("\\bthis\\b|이 ");
    const auto word = onScreen.match(QString::fromStdString(question.instructions));
    const auto told = wordTold(question);
    // The last reply wins unless the question says "this" while a word or quiz card is on the
    // screen. Without a word on the screen, "this" means the last reply, too.
    if (told && !(word.hasMatch() && said.contains(here))) return told;
    return word.hasMatch() ? std::optional(SoughtWord{word.captured(1).toStdString()})
                           : std::nullopt;
}

/// Explains the word that the question calls "it".
std::optional<ModelReply> aboutIt(const Question &question, const QString &said, bool korean) {
    static const QRegularExpression it =
        anyCase("\\b(it|that|this( word)?)\\b|[이그] ?(거|건|게|단어)");
    // With 語 for the pronoun, "What does it mean?" is judged just like the same question about a
    // Japanese word.
    const QString asked = QString(said).replace(it, "語");
    const auto word = wordReferredTo(question, said);
    const bool isAnswered = isAnsweredByDictionary(asked);
    // The text has no Japanese of its own when replyFromTools gets here, so a 語 can only come from
    // a pronoun. Without one, the question must at least be of a kind that the dictionary answers.
    if (!word || !(isAnswered || asked.contains("語"))) return {};
    return withLimits(aboutWord(question, *word, korean), isAnswered, korean);
}

}  // namespace

// Returns nothing if no step knows an answer, and the caller has to deal with that. The steps run
// from explicit requests to guesses, so moving one up can take questions away from those below it.
std::optional<ModelReply> replyFromTools(const Question &sent) {
    Question question = sent;
    // Has to come before the change to kana and the patterns, which both work on the completed
    // request.
    question.text = inFull(sent);
    question.text = withSoundsInKana(question);
    const auto asked = QString::fromStdString(question.text);
    const bool korean = inKorean(question);
    // Once there are search results they decide the reply, even if the text doesn't match the
    // pattern for web.
    if (question.searches) return web(question, korean);
    const QString said = withoutJapanese(asked);
    for (const auto &way : ways())
        if (said.contains(way.question)) return way.reply(question, korean);
    if (const auto note = aboutEnding(question, korean)) return note;
    // Comes after aboutEnding, which may still answer some questions about grammar, and before the
    // lookups, which would only explain the words in it.
    if (isAboutGrammar(asked)) return {};
    const bool isAnswered = isAnsweredByDictionary(said);
    static const QRegularExpression amount("^\\p{Nd}+\\D{1,2}$");  // 20日 isn't read like its 日
    if (const QString text = japaneseIn(asked); !text.isEmpty())
        return withLimits(
            aboutText(question, text, korean), isAnswered && !text.contains(amount), korean);
    // A phrase goes before a word, since phraseAskedFor only finds what the list has without a
    // dictionary entry.
    if (const auto phrase = phraseAskedFor(question)) return aboutPhrase(question, *phrase, korean);
    // A word marked as a form fits the request only in part, so its explanation comes with the
    // remark about a real model.
    if (const auto word = wordAskedFor(question))
        return withLimits(aboutWord(question, *word, korean), !word->isForm, korean);
    if (const auto reply = aboutLastReply(question, korean)) return reply;
    if (const auto reply = aboutIt(question, said, korean)) return reply;
    return unknownMeaning(question, korean);
}

}  // namespace dev
