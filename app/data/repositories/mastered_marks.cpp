#include "mastered_marks.h"
#include "data/api/quelta_api_client.h"
#include "data/api/study_api.h"
#include "data/api/word.h"
#include "data/api/words_api.h"
#include "retry_unanswered.h"
#include "word_repository.h"

using namespace std::chrono_literals;

MasteredMarks::MasteredMarks(
    QueltaApiClient &api, WordRepository &words, Preferences &preferences, const QString &userId)
    : api_(api),
      words_(words),
      marks_(preferences, "mastered_v1:" + userId),
      waiting_(marks_.all()) {}

static QString wordOf(const QString &mark) { return mark.section(' ', 0, 0).mid(1); }
static bool masters(const QString &mark) { return mark.startsWith('+'); }

Task<WordResponse> MasteredMarks::set(WordResponse word, bool mastered) {
    const QString time = QString::fromStdString(DateTime::now().text());
    const QString mark = (mastered ? '+' : '-') + word.id + ' ' + time;
    marks_.add({mark}).detach();
    for (const QString &earlier : marks_.all())
        if (earlier != mark && wordOf(earlier) == word.id) marks_.remove(earlier).detach();
    try {
        co_return co_await retryUnanswered(
            *this, [=, this] { return deliver(mark); },
            [=, this] { return marks_.contains(mark); });
    } catch (const std::exception &) {
        const auto failure = std::current_exception();
        if (!isWorthRetrying(failure)) {
            forget(mark);
            throw;
        }
    }
    if (!marks_.contains(mark))
        co_return co_await words_.get(word.id);  // decided otherwise meanwhile
    if (!waiting_.contains(mark)) waiting_ += mark;
    retry_.start();
    word.mastered = mastered;
    emit words_.changed(word);
    co_return word;
}

/// If nobody is told that the server has refused a mark, the next start sends it again.
void MasteredMarks::forget(const QString &mark) {
    if (words_.canTell()) marks_.remove(mark).detach();
}

Task<WordResponse> MasteredMarks::deliver(QString mark) {
    const QString id = wordOf(mark);
    const auto word = co_await words_.follow(
        id, api_.wordController().setMastered(id, api_.language(), {masters(mark)}));
    marks_.remove(mark).detach();
    emit words_.changed(word);
    co_return word;
}

/// Whether the learner has put the word back to learning: it is due since then, before its
/// schedule.
static bool learnsAgain(const StudyProgressResponse &progress) {
    const auto due = progress.nextReview.moment();
    const std::chrono::days planned(progress.scheduledDays);
    return progress.lastReviewedAt && due <= DateTime::now().moment() &&
        due + 24h < progress.lastReviewedAt->moment() + planned;
}

/// Whether the word was mastered since, or rated less than Easy, or put back to learning. Earlier
/// versions stored no time.
Task<bool> MasteredMarks::isOutdated(QString mark) {
    const auto time = DateTime::fromText(mark.section(' ', 1).toStdString());
    const auto isLater = [&](const std::optional<DateTime> &event) {
        return event && event->moment() > time->moment();
    };
    if (!time) co_return false;
    if (!masters(mark)) co_return isLater((co_await ask(wordOf(mark))).masteredAt);
    try {
        const auto progress = co_await api_.studyController().progress(wordOf(mark));
        co_return (isLater(progress.lastReviewedAt) && !progress.consecutiveEasyCount) ||
            (isLater(progress.nextReview) && learnsAgain(progress));
    } catch (const std::exception &) {
        if (!answered(std::current_exception(), 404)) throw;
    }
    co_return false;
}

Task<> MasteredMarks::send() {
    if (!sending_ || sending_->settled()) sending_ = sendWaiting();
    return *sending_;
}

Task<> MasteredMarks::sendWaiting() {
    for (const QString &mark : QStringList(waiting_)) {
        try {
            const bool isOver = marks_.contains(mark) && co_await isOutdated(mark);
            if (!marks_.contains(mark)) continue;  // the learner has changed it back
            if (isOver) {
                emit words_.changed(co_await ask(wordOf(mark)));
                marks_.remove(mark).detach();
            } else co_await deliver(mark);
        } catch (const std::exception &) {
            const auto failure = std::current_exception();
            if (unanswered(failure)) break;
            if (isWorthRetrying(failure)) continue;
            forget(mark);
            emit words_.markRejected(masters(mark));
        }
    }
    waiting_.removeIf([this](const QString &mark) { return !marks_.contains(mark); });
    if (!waiting_.isEmpty()) retry_.start();
}

/// The word on the server, which may lack the waiting marks.
Task<WordResponse> MasteredMarks::ask(QString id) {
    return words_.follow(id, api_.wordController().get1(id, api_.language()));
}
