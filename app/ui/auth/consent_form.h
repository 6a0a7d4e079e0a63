#pragma once
#include "core/view_model.h"

class AuthController;
class Notices;
class QueltaApiClient;
class Texts;

struct ConsentState {
    VALUE(ConsentState)
    QML_VALUE_TYPE(consentState)
    FIELD(int, jlptLevel) = 3;
    FIELD(bool, submitting) = false;
    FIELD(bool, signingOut) = false;
};

/// Collects what a learner must agree to before going on.
class ConsentForm : public ViewModel {
    VIEW_MODEL(ConsentState)
public:
    ConsentForm(AuthController &auth, QueltaApiClient &api, Notices &notices, Texts &texts);
    Q_INVOKABLE void chooseLevel(int level);
    Q_INVOKABLE void submit();
    Q_INVOKABLE void signOut();

private:
    Task<> preselectLevel();
    Task<> agree();

    AuthController &auth_;
    QueltaApiClient &api_;
    Notices &notices_;
    Texts &texts_;
    bool levelKnown_ = false;
    const Task<> preselected_;
};
