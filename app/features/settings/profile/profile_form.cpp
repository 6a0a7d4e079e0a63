#include "profile_form.h"
#include "account_change.h"
#include "core/router.h"
#include "core/waiting.h"
#include "data/http/api_failure.h"
#include "data/repositories/profile_repository.h"
#include "settings_texts.h"
#include "ui/auth/sign_out.h"

ProfileForm::ProfileForm(
    AuthController &auth, ProfileRepository &profiles, AvatarCache &pictures, const Ui &ui)
    : auth_(auth),
      profiles_(profiles),
      ui_(ui),
      avatar_(auth, profiles, pictures, ui),
      google_(auth, profiles, ui) {
    read();
    connect(&auth, &AuthController::changed, this, &ProfileForm::read);
    auth.loadSession().detach();  // the nickname may have been changed on another device
}

void ProfileForm::read() {
    const AuthUserResponse &user = auth_.state().user;
    change([&](auto &s) {
        s.avatarUrl = user.avatarUrl.value_or("");
        s.nickname = user.nickname.value_or("");
        s.email = user.email;
        s.googleLinked = user.googleLinked;
        s.appleLinked = user.appleLinked;
        s.passwordSet = user.passwordSet;
    });
}

/// Reads the level. Doesn't replace a selection that was made meanwhile.
Task<> ProfileForm::load(Run) {
    const ProfileResponse profile = co_await profiles_.get();
    ProfileState next = state_;
    if (next.jlptLevel == next.savedLevel) next.jlptLevel = profile.jlptLevel;
    next.savedLevel = profile.jlptLevel;
    publish(next);
}

void ProfileForm::chooseLevel(int level) {
    change([=](auto &s) { s.jlptLevel = level; });
}

void ProfileForm::save(const QString &nickname) {
    if (!busy()) send(nickname.trimmed()).detach();
}

Task<> ProfileForm::send(QString nickname) {
    const auto level = state_.jlptLevel;
    const bool sendsAll = std::exchange(isUnsure_, false);
    const UpdateProfileRequest changes{
        .jlptLevel = sendsAll || level != state_.savedLevel ? level : std::nullopt,
        .nickname = sendsAll ? nickname : ifChanged(nickname, state_.nickname)};
    const auto failure = co_await failureOf(reloadUserAfter(auth_, profiles_.update(changes)));
    isUnsure_ = failure && mayBeDone(failure);
    if (failure) co_return ui_.warn(failure, SettingsTexts(ui_.texts).profile().saveFailed());
    if (changes.jlptLevel) change([=](auto &s) { s.savedLevel = level; });
    ui_.say(SettingsTexts(ui_.texts).profile().saved());
}

/// Without an answer, the learner has probably left, and somebody else may come. Continues without
/// the page, which may close meanwhile.
static Task<> signOutAfter(AuthController &auth, const Ui &ui, Task<bool> agreement,
    std::chrono::milliseconds timeToAnswer) {
    const bool isAnswered = co_await waitWithTimeout(auth, timeToAnswer, agreement);
    if (!isAnswered || co_await agreement) co_await signOutOrWarn(auth, ui);
}

void ProfileForm::signOut() {
    signOutAfter(auth_, ui_, ui_.router.confirmLeaving({}, true), timeToAnswer).detach();
}
