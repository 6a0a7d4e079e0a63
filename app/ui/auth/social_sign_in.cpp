#include "social_sign_in.h"
#include "config/env.h"
#include "data/auth/auth_controller.h"
#include "notices.h"
#include "l10n/texts.h"
#include "native/google_auth.h"

SocialSignIn::SocialSignIn(AuthController &auth, Notices &notices, Texts &texts)
    : ViewModel(Ready), auth_(auth), notices_(notices), texts_(texts) {}

bool SocialSignIn::available() { return Env::isProd(); }

void SocialSignIn::google() {
    if (!state_.googleBusy) signInWithGoogle().start();
}

Task<> SocialSignIn::signInWithGoogle() {
    change([](auto &s) { s.googleBusy = true; });
    bool failed = false;
    try {
        const auto idToken = co_await askGoogleForIdToken(*this);
        if (idToken) co_await auth_.signInWithGoogle(*idToken);
    } catch (const std::exception &) {
        failed = true;
    }
    change([](auto &s) { s.googleBusy = false; });
    if (failed) notices_.show(texts_.auth().googleSignInFailed(), Notices::Warning);
}
