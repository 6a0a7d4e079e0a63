#include "devserver/routes/routes.h"
#include "devserver/routes/study.h"
#include "devserver/routes/words.h"

namespace dev {

// Parts of queries with the learner as `:me`, most of them with the study day as `:day`.

static const std::string quizWords = wordsInScopeSql() +
    "and w.termId not in (select termId from masteredTerms where userId = :me) ";

/// Of a word that was never rated.
static Json newProgress(const Call &call, const Json &wordId) {
    return {{"cardState", 0}, {"consecutiveEasyCount", 0}, {"difficulty", 0.0}, {"easeFactor", 2.5},
        {"elapsedDays", 0}, {"id", ""}, {"intervalDays", 0.0}, {"lapses", 0},
        {"lastReviewedAt", nullptr}, {"learningSteps", 0}, {"nextReview", call.backend.data.now()},
        {"reviewCount", 0}, {"scheduledDays", 0}, {"stability", 0.0}, {"userId", call.values["me"]},
        {"wordId", wordId}};
}

/// The words `w` selected by `from`, with the learner's progress.
static std::vector<Json> cardsOf(const Call &call, const std::string &from) {
    std::vector<Json> cards;
    for (const auto &word : wordsOf(call, from)) {
        auto progress = progressOf(call, word["id"]);
        if (progress.is_null()) progress = newProgress(call, word["id"]);
        cards.push_back({{"progress", progress}, {"word", word}});
    }
    return cards;
}

/// Also tells when the learner has put the word back to learning, even if it was never rated:
/// another device may have mastered it before, and not told us yet.
static Response progress(Call &call) {
    const Json &wordId = call.values["wordId"];
    Json progress = progressOf(call, wordId);
    const Json again = call.row("select at from learntAgain where userId = :me and studyId = " +
        studySql("(select termId from wordTerms where wordId = :wordId)"));
    if (again.is_null() && progress.is_null())
        throw HttpError{404, "NOT_FOUND", "This word was never studied."};
    if (progress.is_null()) progress = newProgress(call, wordId);
    if (!again.is_null())
        progress["lastReviewedAt"] = std::max(progress["lastReviewedAt"], again["at"]);
    return progress;
}

/// Words are due from the beginning of their study day on, whatever the hour of the last rating.
/// Nothing is asked twice a day, nor again for a day after whose quiz it was rated: the learner may
/// have moved the start of the day.
static std::string isDueSql(const std::string &term) {
    return "(p.cardState > 0 and " + studyDaySql("p.nextReview") + " <= :day and " + term +
        " not in (select termId from history where userId = :me and studyDate >= :day)) ";
}
static const std::string isToStudy = "(p.studyId is null or " + isDueSql("w.termId") + ") ";
static const std::string dueWords = quizWords + "and " + isDueSql("w.termId");

/// Those that are being learnt come first: after a pause they would wait behind all others.
static Response due(Call &call) {
    call.values["day"] = today(call);
    return Json{{"cards",
        cardsOf(call,
            dueWords +
                "order by p.cardState = 2 and not exists (select 1 from learntAgain a where "
                "(a.userId, a.studyId, at) = (p.userId, p.studyId, lastReviewedAt)), "
                "p.nextReview limit coalesce(:limit, -1)")}};
}

static Response newPool(Call &call) {
    return Json{{"words", wordsOf(call, quizWords + R"(
        and p.studyId is null and (:jlpt is null or w.jlptLevel = :jlpt) and (:priority is null or w.priority = :priority)
        order by case s.newCardOrder when 'recent' then -julianday(w.createdAt) when 'oldest' then julianday(w.createdAt) else random() end, w.rowid
        limit coalesce(:count, -1))")}};
}

/// Words of the deck that were rated and not deleted, or are still to be learnt and weren't rated
/// for another day since.
static const std::string kept = R"(
    from deckTerms d where userId = :me and studyDate = :day and (
    termId in (select termId from history where userId = :me and studyDate = :day)
    or termId in (select termId from seen where learnerId = :me except select termId from masteredTerms where userId = :me)
    and not exists (select 1 from progress p join settings using (userId) where userId = :me and p.studyId = )" +
    studySql("d.termId") + " and not " + isDueSql("d.termId") + ")) ";

/// How many words the deck may have: those that were rated offline before it was chosen count too.
static const std::string deckSize = R"(
    (sessionSize - (select count(*) from history where userId = :me and studyDate = :day
                    and termId not in (select termId from deckTerms where userId = :me and studyDate = :day))) )";

/// The words that the client has chosen for the deck.
static const std::string chosen = R"(
    from (select value as wordId, (select termId from wordTerms where wordId = value) as termId from json_each(:wordIds)) )";

static const std::string scope = "json_array(jlptFilter, priorityFilter, wordbookIds)";
/// Other filters hold from the next day on: a day that is done stays done.
static const std::string hasSameScope = "coalesce(scope, " + scope + ") = " + scope;

static const std::string isNotInDeck =
    "w.termId not in (select termId from deckTerms where userId = :me and studyDate = :day) ";

/// How many words the deck lacks for the daily goal, for example after a teacher has deleted some.
static int freePlaces(const Call &call) {
    const auto deck = call.row("select " + deckSize + " - (select count(distinct termId) " + kept +
        ") as places from decks join settings using (userId) "
        "where userId = :me and studyDate = :day and " +
        hasSameScope);
    return deck.is_null() ? 0 : std::max(deck["places"].get<int>(), 0);
}

/// Whether the deck isn't full although there are other words, for example after adding some.
static bool wantsMore(const Call &call) {
    return freePlaces(call) &&
        call.has("select 1 " + quizWords + "and " + isToStudy + "and " + isNotInDeck);
}

/// What the deck of the day still asks, and the due words that it has room for. Before it is
/// chosen, all of them count.
static Response dueCount(Call &call) {
    call.values["day"] = today(call);
    const bool isChosen = call.has("select 1 from decks where userId = :me and studyDate = :day");
    call.values["places"] = isChosen ? freePlaces(call) : -1;
    return call.row("select (select count(distinct termId) " + kept +
        "and termId not in (select termId from history where userId = :me and studyDate = :day)) + "
        "(select count(*) from (select 1 " +
        dueWords + "and " + isNotInDeck + "limit :places)) as count");
}

/// Their ratings may arrive when they are hidden or deleted.
static void keepWordsOfOthers(const Call &call, const Json &cards) {
    Json words = Json::array();
    for (const Json &card : cards)
        if (const Json word = wordToKeep(call, card["word"]["id"]); !word.is_null())
            words.push_back(word);
    call.with({{"words", words}}).run(R"(
        update decks set words = (select json_group_array(json(value)) from (
            select value from json_each(:words) union all
            select value from json_each(decks.words) where value ->> 'id' not in (select value ->> 'id' from json_each(:words))))
        where userId = :me and studyDate = :day)");
}

/// The deck of the day, without words that were removed or mastered elsewhere.
static Json deck(Call &call, bool complete) {
    const auto deck = call.row("select idOf(userId, studyDate) as sessionId, " + hasSameScope +
        R"( as takesWords from decks join settings using (userId)
            where userId = :me and studyDate = :day)");
    Json completed = Json::array();
    for (const auto &word : call.rows(R"(
             select wordId from seen where learnerId = :me
             and termId in (select termId from history where userId = :me and studyDate = :day))"))
        completed.push_back(word["wordId"]);
    call.values["completed"] = completed;
    const auto cards = cardsOf(call,
        R"(
        from (select * )" +
            kept + R"(limit -1) d  -- so that it is evaluated once
        join seen on seen.termId = d.termId and learnerId = :me join words w on w.id = seen.wordId
        group by w.id order by min(d.place))");
    keepWordsOfOthers(call, cards);
    return Json{{"cards", cards}, {"closed", !deck.is_null() && deck["takesWords"] == 0},
        {"completedWordIds", completed}, {"initialized", !deck.is_null() && complete},
        {"sessionId", deck.is_null() ? Json() : deck["sessionId"]},
        {"studyDate", call.values["day"]}};
}

/// Who looks when there is nothing to study has a day of rest, although words may come later.
static void noteRestToday(const Call &call) {
    call.run("insert or ignore into restDays select :me, :day where not exists (select 1 " + kept +
        ") and not exists (select 1 " + quizWords + "and " + isToStudy + ")");
}

/// The first selection is final for all devices. An incomplete deck accepts additional words, and a
/// goal that was reached stays reached. An empty selection is ignored.
static Response chooseDeck(Call &call) {
    call.values["day"] = call.text("studyDate");
    // with the words that the learner has now: another one may have the term since, and this one
    // joins the deck with its corrected term
    if (wantsMore(call))
        call.run(
            R"(update decks as d set terms = (select json_group_object(coalesce(s.wordId, card.wordId), card.termId) from (
                        select wordId, termId )" +
            kept + R"(group by termId union all
                        select wordId, termId )" +
            chosen + "where termId not in (select termId " + kept + R"()
                        limit (select )" +
            deckSize + R"(from settings where userId = :me)) card
                        left join (select * from seen where learnerId = :me limit -1) s using (termId)),
                        goal = iif(goal <= (select count(*) from reviews where userId = :me and studyDate = :day),
                                   goal, (select sessionSize from settings where userId = :me))
                    where userId = :me and studyDate = :day)");
    else if (!call.values.value("wordIds", Json()).empty())
        call.run(R"(
            insert or ignore into decks (userId, studyDate, terms, goal, scope)
            select :me, :day, (select json_group_object(wordId, termId) )" +
            chosen + "), sessionSize, " + scope + " from settings where userId = :me");
    return deck(call, true);
}

std::vector<Route> quizRoutes() {
    return {
        {"GET", "/v1/study/due", due},
        {"GET", "/v1/study/due-count", dueCount},
        {"GET", "/v1/study/new-pool", newPool},
        {"GET", "/v1/study/quiz-deck",
            [](Call &call) {
                call.values["day"] = today(call);
                noteRestToday(call);
                return deck(call, !wantsMore(call));
            }},
        {"POST", "/v1/study/quiz-deck", chooseDeck},
        {"GET", "/v1/study/progress/{wordId}", progress},
    };
}

}  // namespace dev
