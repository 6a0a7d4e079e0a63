#pragma once
#include "core/view_model.h"
#include "photo.h"
#include "ui.h"

class AuthController;
class LearnerPictures;
class ProfileRepository;

/// Gives the learner another picture: chosen from the disk, cut to a square and sent.
class AvatarChange : public ViewModel {
    HANDED_TO_QML
public:
    AvatarChange(
        AuthController &auth, ProfileRepository &profiles, LearnerPictures &pictures, const Ui &ui)
        : ViewModel(Ready), auth_(auth), profiles_(profiles), pictures_(pictures), ui_(ui) {}
    Q_INVOKABLE void start();

private:
    Task<> change();
    Task<> send(QImage photo, PhotoCut cut);

    AuthController &auth_;
    ProfileRepository &profiles_;
    LearnerPictures &pictures_;
    const Ui &ui_;
    bool choosing_ = false;
};
