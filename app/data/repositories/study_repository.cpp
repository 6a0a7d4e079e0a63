/*
 * Passes study requests to the server and keeps the locally chosen start of the study day in step
 * with the server's settings. Changes of settings go through `updateSettings`, which retries,
 * records a new start and signals; `syncSettings` uses it too when the local time has shifted.
 * Counting practice or writing isn't retried, since a repeated increment could count twice.
 */
#include "study_repository.h"
#include "data/api/study_cards.h"
#include "retry_unanswered.h"

using namespace std::chrono_literals;

Task<QuizDeckResponse> StudyRepository::resolveQuizDeck(DateTime studyDate, QStringList wordIds) {
    return api_.studyController().resolveQuizDeck(
        api_.language(), {localDateString(studyDate.date()), wordIds});
}

bool StudyRepository::movesDayStart() const {
    // Without a choice there is nothing to move, so the answer is false.
    const auto choice = dayStart_.choice();
    return choice && choice->startNow() != choice->start;
}

Task<QuizSettingsResponse> StudyRepository::syncSettings() {
    const auto before = dayStart_.choice();
    const QuizSettingsResponse settings = co_await api_.studyController().getSettings();
    const auto choice = dayStart_.choice();
    const auto start = dayStartOf(settings);
    // The choice has changed during the request and differs from the response, which may have been
    // made before that change. Following it would undo the choice, so the settings are requested
    // again.
    if (choice && choice != before && choice->start != start)
        co_return co_await syncSettings();  // these may be older
    if (!choice || choice->start != start) dayStart_.follow(start);
    else if (const auto wanted = choice->startNow(); wanted != start) {
        try {
            // A start of 4 h 30 min is sent as hour 4 and minute 30.
            const auto moved = co_await updateSettings({.notificationHour = int(wanted / 1h),
                .notificationMinute = int(wanted % 1h / 1min)});
            // Has to come after `updateSettings`, which records the start without passing on this
            // time zone.
            dayStart_.choose(wanted, choice->timeZone);
            co_return moved;
        } catch (const std::exception &) {
            // moved the next time
        }
    }
    co_return settings;
}

Task<QuizSettingsResponse> StudyRepository::updateSettings(UpdateQuizSettingsRequest changes) {
    // All settings share one key, so a newer update of any setting prevents the retry of an older
    // one.
    const auto settings = co_await retryUnanswered(
        *this, [=, this] { return api_.studyController().updateSettings(changes); },
        newest_.begin("settings"));
    if (changes.notificationHour || changes.notificationMinute)
        dayStart_.choose(dayStartOf(settings));
    emit settingsChanged(settings);
    co_return settings;
}

Task<DailyStatsResponse> StudyRepository::incrementPractice() {
    const auto today = co_await api_.studyController().incrementPractice({.known = false});
    emit studied();
    co_return today;
}

Task<DailyStatsResponse> StudyRepository::incrementWriting() {
    const auto today = co_await api_.studyController().incrementWriting({.known = false});
    emit studied();
    co_return today;
}

Task<> StudyRepository::reset(PendingReviewStore &unsent) {
    const auto signal = [this] {
        emit forgotten();
        emit studied();
    };
    try {
        co_await unsent.clearAfter([this] {
            return retryUnanswered(*this, [this] { return api_.studyController().reset(); });
        });
    } catch (const std::exception &) {
        // The caller gets the error in any case. If the server has answered with a refusal,
        // nothing was reset and there are no signals.
        if (unanswered(std::current_exception())) signal();
        throw;
    }
    signal();
}

Task<std::optional<StudyProgressResponse>> StudyRepository::progress(QString wordId) {
    try {
        co_return co_await api_.studyController().progress(wordId);
    } catch (const std::exception &) {
        // Only 404 stands for a word without progress; other failures must not look like a new
        // word.
        if (!answered(std::current_exception(), 404)) throw;
    }
    co_return std::nullopt;
}

Task<QuizHistoryDetailResponse> StudyRepository::historyDetail(DateTime day) {
    return api_.studyController().historyDetail(localDateString(day.date()), api_.language());
}
