#pragma once
#include "core/view_model.h"
#include "ui.h"

class AuthController;
class ProfileRepository;

/// Links a Google account for signing in. Busy until the sign-in with Google is completed.
class GoogleLink : public ViewModel {
    QML_CREATED_IN_CPP
    Q_PROPERTY(bool available READ available CONSTANT FINAL)
public:
    GoogleLink(AuthController &auth, ProfileRepository &profiles, const Ui &ui)
        : ViewModel(Ready), auth_(auth), profiles_(profiles), ui_(ui) {
        endsWithPage_ = true;
    }
    bool available() const;
    Q_INVOKABLE void start();

private:
    Task<> link();

    AuthController &auth_;
    ProfileRepository &profiles_;
    const Ui &ui_;
};

struct GoogleLinkState {
    VALUE(GoogleLinkState)
    QML_VALUE_TYPE(googleLinkState)
    FIELD(bool, passwordWrong) = false;
};

/// Asks for the password before a Google account is linked.
class GoogleLinkForm : public ViewModel {
    VIEW_MODEL(GoogleLinkState)
public:
    GoogleLinkForm(AuthController &auth, ProfileRepository &profiles, const Ui &ui, QString idToken)
        : ViewModel(Ready),
          auth_(auth),
          profiles_(profiles),
          ui_(ui),
          idToken_(std::move(idToken)) {}
    Q_INVOKABLE void submit(const QString &password);

private:
    Task<> send(QString password);

    AuthController &auth_;
    ProfileRepository &profiles_;
    const Ui &ui_;
    const QString idToken_;
};
