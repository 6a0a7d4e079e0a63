/*
 * Shows the recorded lines of the active profile as a paged list and carries out the actions on a
 * single line. `take` copies the controller's state on every change and closes the page once
 * another profile is active. Newly recorded lines arrive by a refresh, which loads pages through
 * `fetch`. The run and region filters and `waiting_` together decide what `fetch` returns. Actions
 * get only an ID and look the line up themselves, so they end early if it is gone.
 */
#include "game_profile_lines.h"
#include "core/background.h"
#include "core/router.h"
#include "dialogs.h"
#include "features/game_ocr/assistant/picture_consent.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"
#include "game_ocr_texts.h"
#include "game_profile_controller.h"
#include "session.h"
#include "ui.h"
#include "ui/assistant/assistant_access.h"
#include <QImage>

GameProfileLines::GameProfileLines(GameProfileController &profiles, Session &session)
    : profiles_(profiles), session_(session) {
    // A profile must be active when the page is created, since the result is dereferenced
    // unchecked. Its ID then ties the page to this profile: `take` compares it on each change.
    state_.profile = *profiles.active();
    refreshAfter(profiles, &GameProfileController::recorded);
    connect(&profiles, &GameProfileController::changed, this, &GameProfileLines::take);
    take();
}

void GameProfileLines::take() {
    if (profiles_.state().activeId != state_.profile.id) return session_.ui.router.close(this);
    change([&](auto &next) {
        next.profile = *profiles_.active();
        next.runs = profiles_.history().runs;
        std::ranges::reverse(next.runs);
        next.canAsk = profiles_.canAsk();
        next.isAsking = profiles_.state().isAsking;
        next.code = profiles_.state().code;
        // A history that can't be read may list no runs, but must still be clearable, so the error
        // code counts as well. Nothing can be cleared during a run.
        next.clearable =
            !profiles_.state().running && (!next.runs.isEmpty() || next.code == "historyCorrupt");
    });
}

Task<GameProfileLines::Page> GameProfileLines::fetch(int offset, int wanted) {
    const CaptureHistory &history = profiles_.history();
    // new lines may have been added at the start
    const OcrObservation *last = offset ? history.find(loaded()[offset - 1].id)
        : waiting_                      ? &*waiting_
                                        : nullptr;
    Page page{.total = history.count(state_.regionId, state_.runId)};
    for (const OcrObservation &line : history.page(last, wanted, state_.regionId, state_.runId))
        page.rows += {.id = line.id,
            .label = line.regionLabel,
            .at = line.at,
            .text = line.text,
            .aiText = history.attempts.value(line.id).text,
            .hasPicture = line.imageId.has_value()};
    co_return page;
}

void GameProfileLines::hold(bool pointing) {
    waiting_.reset();
    // The marker is one microsecond newer than the first loaded line, so a refreshed first page
    // still begins with that line and leaves out those recorded later. An empty list has nothing
    // to keep in place.
    if (pointing && !loaded().isEmpty())
        waiting_ = {.at = loaded().first().at.moment() + std::chrono::microseconds(1)};
    if (!pointing) refresh();
}

void GameProfileLines::showRun(const QString &id) {
    state_.runId = id;
    // The marker was taken from the first line under the former filter, which may not fit the new
    // one.
    waiting_.reset();
    reload();
}

void GameProfileLines::showRegion(const QString &id) {
    state_.regionId = id;
    waiting_.reset();
    reload();
}

Task<> GameProfileLines::askToClear() {
    const GameOcrTexts t(session_.ui.texts);
    if (!co_await confirm(session_.ui.router,
            {.title = t.profileClearHistory(),
                .message = t.profileClearConfirm(),
                .confirmLabel = t.profileClearHistory(),
                .confirmKey = "game-profile-history-confirm-clear",
                .iconName = "trash-2",
                .destructive = true}))
        co_return;
    const QString code = co_await profiles_.clearHistory();
    // The filters may name a run or region that went with the history, which would leave the list
    // empty even after new lines come in.
    state_.runId.clear();
    state_.regionId.clear();
    if (!code.isEmpty()) change([&](auto &next) { next.code = code; });
    reload();
}

Task<> GameProfileLines::openPicture(QString id) {
    const OcrObservation *line = profiles_.history().find(id);
    if (!line) co_return;
    QImage picture;
    bool hasFailed = false;
    try {
        const QByteArray file = co_await profiles_.imageOf(*line);
        picture = co_await inBackground([file] { return QImage::fromData(file, "PNG"); });
    } catch (const std::exception &) { hasFailed = true; }
    co_await session_.ui.router.ask("GameOcr/GameProfilePictureSheet",
        {{"picture", picture}, {"size", QSizeF(picture.size())}, {"hasFailed", hasFailed}});
}

Task<> GameProfileLines::askToReadAgain(QString id) {
    if (!co_await agreeToSendPicture(session_)) co_return;
    // Looked up only after the consent, because the history can change while the dialog is open
    // and a pointer from before could dangle.
    const OcrObservation *line = profiles_.history().find(id);
    if (!line) co_return;
    const QString code = co_await profiles_.readAgain(*line);
    if (!code.isEmpty()) change([&](auto &next) { next.code = code; });
}

QString GameProfileLines::textOf(const OcrObservation &line) const {
    const QString aiText = profiles_.history().attempts.value(line.id).text;
    return aiText.isEmpty() ? line.text : aiText;
}

void GameProfileLines::lookUp(const QString &id) {
    const OcrObservation *line = profiles_.history().find(id);
    if (!line) return;
    session_.service<GameVocabularyController>().textFilter().prefer(textOf(*line));
    session_.ui.router.close(this);
}

void GameProfileLines::discuss(const QString &id) {
    const OcrObservation *line = profiles_.history().find(id);
    if (!line) return;
    const QString question =
        GameOcrTexts(session_.ui.texts)
            .profileContextPrompt(profiles_.history().context(*line).join('\n'), textOf(*line));
    session_.service<AssistantAccess>()
        .showAssistantSheet({question, GeneralScope()}, true)
        .detach();
}
