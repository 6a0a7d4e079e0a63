#include "game_profile_editor.h"
#include "core/router.h"
#include "dialogs.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/game_ocr/assistant/picture_consent.h"
#include "game_ocr_texts.h"
#include "game_profile_controller.h"
#include "session.h"
#include "ui.h"

GameProfileEditor::GameProfileEditor(
    GameProfileController &profiles, Session &session, const CaptureProfile &profile)
    : ViewModel(Ready), profiles_(profiles), session_(session), ui_(session.ui), saved_(profile) {
    state_.profile = profile;
    state_.seesAll = profiles.host().seesAllWindows();
    findTargets();
}

Task<> GameProfileEditor::loadTargets(Run run) {
    change([](auto &next) {
        next.looking = true;
        next.code.clear();
    });
    QString code;
    try {
        // displays come last, since they may show something private
        QList<GameProfileTarget> targets, displays;
        std::ranges::partition_copy(co_await profiles_.host().targets(),
            std::back_inserter(displays), std::back_inserter(targets),
            &GameProfileTarget::isDisplay);
        targets += displays;
        change([&](auto &next) { next.targets = targets; });
        GameProfileTarget found;
        try {
            found = findTarget(
                state_.profile.target.isValid() ? state_.profile.target : saved_.target, targets);
        } catch (const GameProfileFailure &) {  // the learner selects one
        }
        co_await picture(run, found);
    } catch (const std::exception &) { code = profileCodeOf(std::current_exception()); }
    change([&](auto &next) {
        next.looking = false;
        next.code = code;
    });
}

/// Keeps the previous image until the new one is available, so that the layout doesn't jump.
Task<> GameProfileEditor::picture(Run, GameProfileTarget target) {
    change([&](auto &next) {
        next.looking = true;
        next.code.clear();
        next.profile.target = target;
        next.redrawn.clear();
    });
    GamePreview seen;
    const CaptureProfile profile = state_.profile;
    QString code;
    if (!target.id.isEmpty()) {
        try {
            seen = co_await profiles_.host().preview(target, nextRevision(profile, saved_).regions);
        } catch (const std::exception &) { code = profileCodeOf(std::current_exception()); }
    }
    places_.clear();
    for (qsizetype i = 1; i < seen.places.size(); ++i)
        places_[profile.regions[i - 1].id] = QVariant::fromValue(seen.places[i]);
    show(seen);
    change([&](auto &next) {
        next.looking = false;
        next.code = code;
    });
}

void GameProfileEditor::show(const GamePreview &preview) {
    preview_ = preview;
    emit pictured();
}

void GameProfileEditor::choose(const QString &targetId) {
    const auto target = std::ranges::find(state_.targets, targetId, &GameProfileTarget::id);
    if (target != state_.targets.end()) picture(looks_.start(), *target).detach();
}

void GameProfileEditor::draw(const QRectF &frame) {
    const double least = 0.005;
    const QRectF drawn = frame.normalized() & QRectF(0, 0, 1, 1);
    if (drawn.width() < least || drawn.height() < least) return;
    change([&](auto &next) {
        auto &regions = next.profile.regions;
        auto region =
            std::ranges::find(regions, std::exchange(next.redrawn, {}), &CaptureRegion::id);
        if (region == regions.end()) {
            regions += {.id = newGameProfileId(),
                .label = GameOcrTexts(ui_.texts).profileDefaultRegion(int(regions.size()) + 1)};
            region = regions.end() - 1;
        }
        region->x = drawn.x();
        region->y = drawn.y();
        region->width = drawn.width();
        region->height = drawn.height();
        const GameProfileRegion whole = preview_.places.value(0);
        region->drawnWidth = whole.drawnWidth;
        region->drawnHeight = whole.drawnHeight;
        region->contentWidth = whole.contentWidth;
        region->contentHeight = whole.contentHeight;
        places_.remove(region->id);
        next.edited = true;
    });
}

Task<> GameProfileEditor::chooseMode(QString regionId, GameRegionAiMode::Value mode) {
    const auto regionIn = [&](auto &regions) {
        return std::ranges::find(regions, regionId, &CaptureRegion::id);
    };
    const QString label = regionIn(state_.profile.regions)->label;
    const bool isSent = mode != GameRegionAiMode::LocalOnly;
    if (isSent && !profiles_.canAsk())
        co_return change([](auto &next) { next.code = "aiUnavailable"; });
    if (isSent && !co_await agreeToSendPictures(session_, label)) co_return;
    const QString provider = wireName(session_.service<AiChatSettings>().provider.value());
    edit([&](auto &regions) {
        const auto region = regionIn(regions);  // its index may have changed
        if (region == regions.end()) return;
        region->aiMode = mode;
        region->aiProvider = isSent ? std::optional(provider) : std::nullopt;
    });
    change([](auto &next) { next.code.clear(); });
}

Task<> GameProfileEditor::saveProfile(QString name) {
    if (state_.saving) co_return;
    CaptureProfile profile = state_.profile;
    profile.name = name;
    QString code = "invalidProfile";
    const bool isNamed = std::ranges::none_of(profile.regions,
        [](const CaptureRegion &region) { return region.label.trimmed().isEmpty(); });
    change([](auto &next) {
        next.saving = true;
        next.code.clear();
    });
    if (isNamed) code = co_await profiles_.save(profile);
    finish(code);
}

Task<> GameProfileEditor::askToRemove() {
    const GameOcrTexts t(ui_.texts);
    if (!co_await confirm(ui_.router,
            {.title = t.profileDelete(),
                .message = t.profileDeleteConfirm(saved_.name),
                .confirmLabel = t.profileDelete(),
                .confirmKey = "game-profile-settings-confirm-delete",
                .iconName = "trash-2",
                .destructive = true}))
        co_return;
    finish(co_await profiles_.remove(state_.profile.id));
}

void GameProfileEditor::finish(const QString &code) {
    if (code.isEmpty()) ui_.router.close(this);
    else
        change([&](auto &next) {
            next.saving = false;
            next.code = code;
        });
}
