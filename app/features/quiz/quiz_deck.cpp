#include "quiz_deck.h"
#include "core/background.h"
#include "core/convert.h"
#include "core/japanese.h"
#include "data/api/word.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "domain/quiz/daily_budget.h"
#include "domain/quiz/day_start.h"
#include "domain/quiz/word_choice.h"
#include "domain/study/study_day.h"
#include "native/screen_reader.h"
#include "session.h"

static bool isSeen(const QuizCardParts &parts, const DueCard &due) {
    return parts.seen && parts.seen->dueCard.word.id == due.word.id;
}

/// Nobody can fill in or write a word that they have never seen. It is shown first, unless the
/// learner wants no word cards.
static bool isFirstShown(const QuizCardParts &parts, const DueCard &due) {
    return !due.progress.reviewCount && parts.shares.example + parts.shares.writing < 100;
}

static QuizCard makeCard(
    const DueCard &due, QuizCardKind kind, const QuizCardParts &parts, QRandomGenerator &random) {
    const WordResponse &word = due.word;
    if (isFirstShown(parts, due)) kind = QuizCardKind::Word;
    const auto examples = parts.examples.value(word.dictionaryEntryId);
    if (kind == QuizCardKind::Writing && hasKanjiToLearn(word.term))
        return {.dueCard = due, .cardType = QuizCardKind::Writing};
    if (kind == QuizCardKind::Example) {
        if (isSeen(parts, due) && parts.seen->quiz)
            return {.dueCard = due, .cardType = QuizCardKind::Example, .quiz = parts.seen->quiz};
        if (const auto quiz =
                buildExampleCard(convert<ExampleChoice>(word), examples, parts.distractors, random))
            return {.dueCard = due, .cardType = QuizCardKind::Example, .quiz = quiz};
    }
    return {.dueCard = due, .cardType = QuizCardKind::Word, .examples = examples};
}

/// Swaps cards of this type whose words don't support it with others, as far as possible.
static void moveToSuitableWords(QuizCardKind kind, QList<QuizCardKind> &kinds,
    const QuizCardParts &parts, QRandomGenerator &random) {
    if (!kinds.contains(kind)) return;
    QList<qsizetype> unsuitable, free;
    for (qsizetype place = 0; place < kinds.size(); ++place) {
        const bool suits = makeCard(parts.due[place], kind, parts, random).cardType == kind;
        if (kinds[place] == kind && !suits) unsuitable += place;
        const bool isTaken = kinds[place] == kind || kinds[place] == QuizCardKind::Example;
        if (suits && !isTaken && !isSeen(parts, parts.due[place])) free += place;
    }
    shuffleInPlace(free, random);
    for (qsizetype i = 0; i < std::min(unsuitable.size(), free.size()); ++i)
        kinds.swapItemsAt(unsuitable[i], free[i]);
}

/// Keeps the type of the card that the learner has already seen, by swapping with a later card if
/// possible. Not if that type was disabled.
static void keepKind(const QuizCard &seen, QList<QuizCardKind> &kinds, const QuizCardParts &parts) {
    const auto same = [&](const DueCard &due) { return isSeen(parts, due); };
    const auto place = std::ranges::find_if(parts.due, same) - parts.due.begin();
    if (place == kinds.size() || !previewCardMix(100, parts.shares).contains(seen.cardType)) return;
    if (const auto other = kinds.indexOf(seen.cardType); other >= 0)
        kinds.swapItemsAt(place, other);
    else kinds[place] = seen.cardType;
}

QList<QuizCard> makeQuizCards(const QuizCardParts &parts, QRandomGenerator &random) {
    auto kinds = allocateCardKinds(int(parts.due.size()), parts.shares, random);
    if (parts.seen) keepKind(*parts.seen, kinds, parts);
    for (const QuizCardKind kind : {QuizCardKind::Example, QuizCardKind::Writing})
        moveToSuitableWords(kind, kinds, parts, random);
    QList<QuizCard> cards;
    for (const QuizCardKind kind : kinds)
        cards += makeCard(parts.due[cards.size()], kind, parts, random);
    return cards;
}

QuizDeck::QuizDeck(Session &session)
    : study_(session.service<StudyRepository>()),
      quiz_(session.service<QuizRepository>()),
      words_(session.service<WordRepository>()),
      wordbooks_(session.service<WordbookRepository>()),
      reader_(session.service<ScreenReaderStatus>()) {}

static QSet<QString> wordsOf(const QuizDeckResponse &deck) {
    QSet<QString> ids;
    for (const DueCard &card : deck.cards) ids += card.word.id;
    return ids;
}

std::optional<DailyStatsResponse> statsOf(
    const QString &day, const QList<DailyStatsResponse> &stats) {
    const auto found = std::ranges::find(stats, day,
        [](const DailyStatsResponse &each) { return localDateString(each.statDate.date()); });
    return found == stats.end() ? std::nullopt : std::optional(*found);
}

static QHash<QString, Rating> ratingsOf(DateTime day, const QList<RecordReviewRequest> &ratings) {
    QHash<QString, Rating> found;
    for (const RecordReviewRequest &rating : ratings)
        if (rating.studyDate == localDateString(day.date()))
            found[rating.wordId] = Rating(rating.quality);
    return found;
}

/// Words that aren't due on this day any more, with their ratings of other days.
static QSet<QString> wordsNotDueOn(
    DateTime day, const QList<RecordReviewRequest> &ratings, std::chrono::minutes dayStart) {
    const QString date = localDateString(day.date());
    QSet<QString> ids;
    for (const RecordReviewRequest &rating : ratings)
        if (rating.studyDate != date && studyDayOf(rating.nextReview.moment(), dayStart) > date)
            ids += rating.wordId;
    return ids;
}

static QList<DueCard> incompleteCards(const QuizDeckResponse &deck) {
    QList<DueCard> cards = deck.cards;
    cards.removeIf(
        [&](const DueCard &card) { return deck.completedWordIds.contains(card.word.id); });
    return cards;
}

/// The number of selected wordbooks, if none of them is accessible.
static int unreadableWordbooks(const QuizSettingsResponse &settings) {
    const auto isUnavailable = [&](const QString &id) {
        return settings.unavailableWordbookIds.contains(id);
    };
    return std::ranges::all_of(settings.wordbookIds, isUnavailable)
        ? int(settings.wordbookIds.size())
        : 0;
}

/// Removes the cards whose ratings are on their way, and adds those to the totals of the day.
/// Returns their number.
static int takeRated(QList<DueCard> &cards, const QHash<QString, Rating> &rated, DateTime day,
    std::optional<DailyStatsResponse> &stats) {
    const auto isRated = [&](const DueCard &card) { return rated.contains(card.word.id); };
    for (const DueCard &card : cards | std::views::filter(isRated)) {
        if (!stats) stats = DailyStatsResponse{.statDate = day};
        addRating(*stats, card.progress, rated[card.word.id]);
    }
    return int(cards.removeIf(isRated));
}

Task<QuizSessionState> QuizDeck::build(
    Run, Moment now, QList<RecordReviewRequest> unsent, std::optional<QuizCard> seen) {
    const bool movesDayStart = study_.movesDayStart();
    const auto settingsAsked = study_.syncSettings();
    if (movesDayStart) co_await settingsAsked;
    const auto statsAsked = study_.recentDailyStats(1);
    QuizDeckResponse deck = co_await study_.quizDeck();
    const QuizSettingsResponse settings = co_await settingsAsked;

    const DateTime day = deck.studyDate;
    auto stats = statsOf(localDateString(day.date()), co_await statsAsked);
    const auto [newToday, reviewsToday] =
        stats ? std::pair(stats->newCount, stats->reviewCount) : std::pair(0, 0);
    const int budget = computeSessionBudget(settings.sessionSize, newToday, reviewsToday);
    const QHash<QString, Rating> rated = ratingsOf(day, unsent);
    const QSet<QString> notDue = wordsNotDueOn(day, unsent, dayStartOf(settings));
    if (!deck.initialized)
        deck =
            co_await fill(deck, settings, budget, QSet(rated.keyBegin(), rated.keyEnd()), notDue);

    const auto priorAsked = priorCards(day);
    QList<DueCard> left = incompleteCards(deck);
    left.removeIf([&](const DueCard &card) { return notDue.contains(card.word.id); });
    const int done = newToday + reviewsToday + takeRated(left, rated, day, stats);
    const auto cards = co_await makeCards(left, deck, settings, seen);
    const QuizDay today{.startedOn = studyDayOf(now, dayStartOf(settings)),
        .studyDate = localDateString(day.date()),
        .priorCards = co_await priorAsked,
        .doneToday = done,
        .todayStats = stats,
        .dailyGoalReached = budget == 0};
    co_return {.cards = cards,
        .day = co_await completed(today, deck, settings, int(cards.size())),
        .settings = settings,
        .timeLimitSeconds = settings.timeLimitSeconds};
}

/// Adds what the settings make of the day, and why there are no more cards.
Task<QuizDay> QuizDeck::completed(
    QuizDay day, QuizDeckResponse deck, QuizSettingsResponse settings, int cards) {
    day.dayTarget = settings.sessionSize;
    day.scoped = !settings.wordbookIds.isEmpty() || settings.jlptFilter;
    day.unreadableWordbookCount = unreadableWordbooks(settings);
    const bool isShort = day.doneToday + cards < settings.sessionSize;
    // somebody who learns a single level would add words of others
    day.takesWords = isShort && !deck.closed.value_or(false) && !settings.jlptFilter &&
        co_await ownsAnyOf(settings.wordbookIds);
    const bool anythingDone = !deck.cards.isEmpty() || !deck.completedWordIds.isEmpty() ||
        day.doneToday > 0 || !day.priorCards.isEmpty();
    if (cards > 0) co_return day;
    day.dailyGoalReached |= anythingDone;
    day.withoutWords = !anythingDone && !co_await words_.count(WordListScope::All);
    co_return day;
}

/// Chooses the words of the day, or more of them if the deck has too few.
Task<QuizDeckResponse> QuizDeck::fill(QuizDeckResponse deck, QuizSettingsResponse settings,
    int budget, QSet<QString> rated, QSet<QString> notDue) {
    const QSet<QString> taken = wordsOf(deck) + rated + notDue;
    const auto asked = std::ranges::count_if(taken, [&](const QString &id) {
        return !notDue.contains(id) && !deck.completedWordIds.contains(id);
    });
    const QStringList words = co_await chooseWords(settings, budget - int(asked), taken);
    co_return co_await study_.resolveQuizDeck(deck.studyDate, words);
}

/// Whether the quiz can ask new words: nobody can put any into the wordbooks of others.
Task<bool> QuizDeck::ownsAnyOf(QStringList wordbooks) {
    if (wordbooks.isEmpty()) co_return true;
    const auto owned = (co_await wordbooks_.owned()).wordbooks;
    co_return std::ranges::any_of(
        owned, [&](const WordbookResponse &each) { return wordbooks.contains(each.id); });
}

/// If words were added during the day, excludes those already in the deck, which may be due again.
Task<QStringList> QuizDeck::chooseWords(
    QuizSettingsResponse settings, int places, QSet<QString> taken) {
    if (places <= 0) co_return {};
    const int limit = std::min(places, 200);
    const auto isTaken = [&](const DueCard &card) { return taken.contains(card.word.id); };
    const auto freshAsked = quiz_.newCards(places + int(taken.size()));
    QList<DueCard> due = co_await quiz_.due(limit + int(taken.size()));
    due.removeIf(isTaken);
    due = due.mid(0, limit);
    QList<DueCard> fresh = co_await freshAsked;
    fresh.removeIf(isTaken);
    const int reserved = reserveNewSlots(
        limit, settings.newMixMode == NewMixMode::manual, settings.newCardRatio, int(due.size()));
    // the first ones are the most urgent, so cut before the shuffle
    due = due.mid(0, places - std::min(reserved, int(fresh.size())));
    const QList<DueCard> ordered = selectDueWords(due, due.size(), momentNow(), random_);
    QStringList ids;
    for (const DueCard &card : mixCards(ordered, fresh, places, reserved)) ids += card.word.id;
    co_return ids;
}

Task<QList<QuizCard>> QuizDeck::makeCards(QList<DueCard> due, QuizDeckResponse deck,
    QuizSettingsResponse settings, std::optional<QuizCard> seen) {
    if (due.isEmpty()) co_return {};
    QuizCardParts parts{.due = due,
        .shares = {.example = settings.exampleQuizRatio,
            .writing = reader_.isRunning() ? 0 : settings.writingQuizRatio}};
    QStringList entries;
    for (const DueCard &card : std::as_const(parts.due)) entries += card.word.dictionaryEntryId;
    const auto seenAsked = withSameQuestion(seen);
    const auto examplesAsked = quiz_.examplesByEntry(entries);
    if (parts.shares.example > 0) parts.distractors = co_await quiz_.distractorPool();
    parts.examples = co_await examplesAsked;
    parts.seen = co_await seenAsked;
    auto cards = co_await inBackground([parts, seed = random_.generate()] {
        QRandomGenerator random(seed);
        return makeQuizCards(parts, random);
    });
    for (QuizCard &card : cards)
        card.hasTwin = hasTwin(card.dueCard.word, deck.cards, &DueCard::word);
    co_return cards;
}

/// Other choices would reveal the answer: it is the one that stays. A new question is necessary if
/// one of the words was deleted, or the sentence doesn't fit any more.
Task<std::optional<QuizCard>> QuizDeck::withSameQuestion(std::optional<QuizCard> seen) {
    if (!seen || !seen->quiz) co_return seen;
    try {
        const QuizCard card = co_await translated(*seen);
        const ExampleQuizCard &quiz = *card.quiz;
        if (findMaskTarget(quiz.example.sentence, quiz.answer.term) == quiz.maskTarget)
            co_return card;
    } catch (const std::exception &) {}
    seen->quiz.reset();
    co_return seen;
}

Task<QuizCard> QuizDeck::translated(QuizCard card) {
    const QString entry = card.dueCard.word.dictionaryEntryId;
    const auto examples = (co_await quiz_.examplesByEntry({entry})).value(entry);
    const auto translate = [&](ExampleSentence &example) {
        const auto same = std::ranges::find(examples, example.id, &ExampleSentence::id);
        if (same != examples.end()) example = *same;
    };
    std::ranges::for_each(card.examples, translate);
    card.dueCard.word = co_await words_.get(card.dueCard.word.id);
    if (!card.quiz) co_return card;
    translate(card.quiz->example);
    card.quiz->answer = convert<ExampleChoice>(card.dueCard.word);
    for (ExampleChoice &choice : card.quiz->choices)
        choice = convert<ExampleChoice>(co_await words_.get(choice.id));
    co_return card;
}

/// The quiz also works without them.
Task<QList<QuizHistoryCardResponse>> QuizDeck::priorCards(DateTime day) {
    try {
        co_return (co_await study_.historyDetail(day)).cards;
    } catch (const std::exception &) { co_return {}; }
}
