#include "avatar_change.h"
#include "core/background.h"
#include "core/router.h"
#include "data/auth/auth_controller.h"
#include "data/repositories/profile_repository.h"
#include "avatar_cache.h"
#include "photo_crop.h"
#include "profile_failures.h"
#include "settings_texts.h"

void AvatarChange::start() {
    if (!choosing_ && !busy()) change().detach();
}

Task<> AvatarChange::change() {
    const auto texts = SettingsTexts(ui_.texts).profile();
    choosing_ = true;
    const QVariant file =
        co_await ui_.router.ask("Kit/FileChooser", {{"title", texts.changePhoto()}});
    choosing_ = false;
    if (!file.isValid()) co_return;

    const Task<Photo> reading =
        inBackground([path = file.toUrl().toLocalFile()] { return readPhoto(path); });
    co_await failureOf(reading);
    const Photo photo = co_await reading;
    switch (photo.fault) {
    case Photo::None: break;
    case Photo::Unreadable: co_return ui_.warn(texts.avatarUploadFailed());
    case Photo::UnsupportedType: co_return ui_.warn(texts.avatarUnsupportedType());
    case Photo::TooLarge: co_return ui_.warn(texts.avatarTooLarge());
    }
    const QVariant cut = co_await ui_.router.ask(
        "Settings/Profile/PhotoCropPage", {}, std::make_unique<PhotoCrop>(photo.image));
    if (!cut.isValid()) co_return;
    const auto failure = co_await failureOf(send(photo.image, cut.value<PhotoCut>()));
    if (failure) ui_.warn(avatarUploadErrorMessage(ui_.texts, failure));
    else ui_.say(texts.avatarUpdated());
}

/// Caches the new image before the profile is updated, so that it appears without delay.
static Task<> replaceAvatar(
    AuthController &auth, ProfileRepository &profiles, AvatarCache &pictures, QByteArray file) {
    const AuthUserResponse user = co_await profiles.uploadAvatar(file);
    if (user.avatarUrl) co_await pictures.fetch(*user.avatarUrl);
    co_await auth.loadSession();
}

Task<> AvatarChange::send(QImage photo, PhotoCut cut) {
    const QByteArray file = co_await inBackground([=] { return cutOut(photo, cut); });
    co_await replaceAvatar(auth_, profiles_, pictures_, file);
}
