#include "splash_view_model.h"
#include "core/waiting.h"
#include "data/auth/auth_controller.h"

SplashViewModel::SplashViewModel(AuthController &auth) : ViewModel(Ready), auth_(auth) {
    if (auth.isSigningOut()) {
        publish({.signingOut = true});
        return;
    }
    connect(&auth, &AuthController::changed, this,
        [this] { change([this](auto &s) { s.offline = auth_.state().offline; }); });
    watch().detach();
}

void SplashViewModel::signIn() { auth_.continueWithoutKeychain(); }

Task<> SplashViewModel::watch() {
    do {
        co_await pause(*this, std::chrono::seconds(3));
        change([this](auto &s) { s.keychainSilent = auth_.waitsForKeychain(); });
    } while (state_.keychainSilent);
    // only a hint: the request itself times out much later
    co_await pause(*this, std::chrono::seconds(5));
    change([](auto &s) { s.offline = true; });
}
