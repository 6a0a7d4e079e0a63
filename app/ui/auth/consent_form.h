#pragma once
#include "core/view_model.h"
#include "ui.h"

class AuthController;
class ProfileRepository;

struct ConsentState {
    VALUE(ConsentState)
    QML_VALUE_TYPE(consentState)
    FIELD(int, jlptLevel) = 3;
};

/// Form for the required agreements.
class ConsentForm : public ViewModel {
    VIEW_MODEL(ConsentState)
public:
    ConsentForm(AuthController &auth, ProfileRepository &profile, const Ui &ui)
        : ViewModel(Ready),
          auth_(auth),
          profile_(profile),
          ui_(ui),
          preselected_(preselectLevel()) {}
    Q_INVOKABLE void chooseLevel(int level);
    Q_INVOKABLE void submit();
    Q_INVOKABLE void signOut();

private:
    Task<> preselectLevel();
    Task<> agree();
    Task<> send();

    AuthController &auth_;
    ProfileRepository &profile_;
    const Ui &ui_;
    bool levelKnown_ = false;
    const Task<> preselected_;
};
