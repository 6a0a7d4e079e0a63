/*
 * Finds out whether a learner needs the welcome and which wordbook suits their level.
 * loadStarter() publishes the level and the starter separately, so the page can show what has
 * arrived when load() stops waiting. From there the learner subscribes, begins the tour or skips,
 * and both ways out mark the onboarding as seen first.
 */
#include "welcome.h"
#include "app.h"
#include "core/router.h"
#include "core/waiting.h"
#include "data/local/onboarding_seen.h"
#include "data/repositories/profile_repository.h"
#include "data/repositories/study_repository.h"
#include "data/repositories/word_repository.h"
#include "dialogs.h"
#include "domain/quiz/day_start.h"
#include "features/wordbooks/wordbook_failures.h"
#include "first_tour.h"
#include "onboarding_texts.h"
#include "session.h"
#include "ui.h"

using namespace std::chrono_literals;
using std::chrono::seconds;

Welcome::Welcome(App &app)
    : app_(app), session_(*app.session), wordbooks_(session_.service<WordbookRepository>()) {}

/// Waits at most 5 seconds. Later responses still update the page.
Task<> Welcome::load(Run) {
    co_await waitWithTimeout(*this, 5s, loadStarter());
    finishLoading();
}

Task<> Welcome::loadStarter() {
    try {
        if (co_await session_.service<WordRepository>().count(WordListScope::All)) {
            // After the timeout the page is in use, so words that are found late no longer close
            // it.
            if (status() == Loading) leave();
            co_return;  // somebody who has words needs no starter
        }
        // Not awaited, since nothing on this page depends on it.
        startDaysInMorning().detach();
        const auto level = co_await session_.service<ProfileRepository>().jlptLevel();
        if (!level) co_return;
        change([&](auto &next) { next.level = *level; });
        const auto shared = (co_await wordbooks_.shared()).wordbooks;
        // For level 4 only a system wordbook named exactly "JLPT N4" matches. Without one the
        // starter stays empty.
        const auto starter = std::ranges::find_if(shared, [&](const auto &each) {
            return each.system && each.name == "JLPT N" + QString::number(*level);
        });
        if (starter != shared.end()) change([&](auto &next) { next.starter = *starter; });
    } catch (const std::exception &) {
        // The welcome also works without this data.
    }
}

/// By default study days start in the morning of Korea, which is the evening in America.
Task<> Welcome::startDaysInMorning() {
    auto &study = session_.service<StudyRepository>();
    const auto start = usualDayStart(seconds(QDateTime::currentDateTime().offsetFromUtc()));
    try {
        // Only the default of 9h is replaced. Nothing is written if 9h is also usual in this time
        // zone, which saves the request, or if the settings already hold another time.
        if (start == 9h || dayStartOf(co_await study.syncSettings()) != 9h) co_return;
        // Splits the time into hours and minutes: 22h 30min gives 22 and 30.
        co_await study.updateSettings(
            {.notificationHour = int(start / 1h), .notificationMinute = int(start % 1h / 1min)});
    } catch (const std::exception &) {
        // The quiz settings show the time.
    }
}

Task<> Welcome::subscribe() {
    const auto failure = co_await failureOf(wordbooks_.subscribe(state_.starter.value().id));
    const OnboardingTexts texts(app_.texts);
    // A failure leaves added false, so addStarter() can try again.
    if (failure)
        co_return app_.ui.warn(
            failure, wordbookErrorMessage(app_.texts, failure, texts.starterFailed()));
    change([](auto &next) { next.added = true; });
    app_.ui.tell(texts.starterDone());
}

void Welcome::begin() {
    session_.service<OnboardingSeen>().markSeen();
    session_.service<FirstTour>().begin(app_);
}

Task<> Welcome::askAndLeave() {
    const OnboardingTexts texts(app_.texts);
    const bool agreed = co_await confirm(app_.router,
        {.title = texts.skipConfirmTitle(),
            .message = texts.skipConfirmBody(),
            .confirmLabel = texts.skip(),
            .cancelLabel = texts.skipCancel(),
            .confirmKey = "welcome-skip-confirm",
            .iconName = "circle-question-mark",
            .calm = true});
    if (agreed) leave();
}

void Welcome::leave() {
    session_.service<OnboardingSeen>().markSeen();
    app_.router.go("/words");
}
