#pragma once
#include "core/view_model.h"
#include "photo.h"
#include "ui.h"

class AuthController;
class AvatarCache;
class ProfileRepository;

/// Replaces the avatar: selects an image, crops and uploads it.
class AvatarChange : public ViewModel {
    QML_CREATED_IN_CPP
public:
    AvatarChange(
        AuthController &auth, ProfileRepository &profiles, AvatarCache &pictures, const Ui &ui)
        : ViewModel(Ready), auth_(auth), profiles_(profiles), pictures_(pictures), ui_(ui) {}
    Q_INVOKABLE void start();

private:
    Task<> change();
    Task<> send(QImage photo, PhotoCut cut);

    AuthController &auth_;
    ProfileRepository &profiles_;
    AvatarCache &pictures_;
    const Ui &ui_;
    bool choosing_ = false;
};
