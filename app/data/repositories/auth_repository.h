#pragma once
#include "data/api/account_api.h"
#include "data/api/quelta_api_client.h"

/// Signs learners up, in and out.
class AuthRepository {
public:
    explicit AuthRepository(QueltaApiClient &api) : api_(api) {}

    Task<AuthUserResponse> me() { return api_.authController().me(); }
    Task<AuthUserResponse> login(QString email, QString password) {
        return api_.authController().login({.email = email, .password = password});
    }
    /// The screen lets only those sign up who have agreed to both.
    Task<Acknowledgement> signup(QString email, int jlptLevel, QString password) {
        return api_.authController().signup({.email = email,
            .jlptLevel = jlptLevel,
            .password = password,
            .privacyAgreed = true,
            .termsAgreed = true});
    }
    Task<> logout() { return api_.authController().logout(); }
    Task<AuthUserResponse> googleSignIn(QString idToken) {
        return api_.googleOAuthController().signIn({idToken});
    }
    Task<Acknowledgement> requestPasswordReset(QString email) {
        return api_.authController().passwordResetRequest({email});
    }
    Task<Acknowledgement> resendVerification(QString email) {
        return api_.authController().resendVerification({email});
    }
    /// An account without a password has no current one.
    Task<AuthUserResponse> changePassword(
        std::optional<QString> currentPassword, QString newPassword) {
        return api_.authController().changePassword(
            {.currentPassword = currentPassword, .newPassword = newPassword});
    }

private:
    QueltaApiClient &api_;
};
