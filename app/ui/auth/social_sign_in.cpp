#include "social_sign_in.h"
#include "auth_texts.h"
#include "config/env.h"
#include "data/auth/auth_controller.h"

bool SocialSignIn::available() { return Env::isProd(); }

void SocialSignIn::google() {
    if (!busy()) signInWithGoogle().detach();
}

Task<> SocialSignIn::signInWithGoogle() {
    const bool before = std::exchange(auth_.formInUse, true);
    const auto failure = co_await failureOf(askGoogle());
    auth_.formInUse = before;
    if (failure) ui_.warn(AuthTexts(ui_.texts).googleSignInFailed());
}

Task<> SocialSignIn::askGoogle() {
    const auto idToken = co_await auth_.askGoogle();
    if (idToken) co_await auth_.signInWithGoogle(*idToken, closing_.get_token());
}
