#pragma once
#include "data/api/account_api.h"
#include "data/api/quelta_api_client.h"

/// Accounts: sign-up, sign-in and passwords.
class AuthRepository {
public:
    explicit AuthRepository(QueltaApiClient &api) : api_(api) {}

    Task<AuthUserResponse> me() { return api_.authController().me(); }
    Task<AuthUserResponse> login(QString email, QString password) {
        return api_.authController().login({.email = email, .password = password});
    }
    /// Only callable after accepting both agreements.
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
    /// `currentPassword` is missing if the account has none yet.
    Task<AuthUserResponse> changePassword(
        std::optional<QString> currentPassword, QString newPassword) {
        return api_.authController().changePassword(
            {.currentPassword = currentPassword, .newPassword = newPassword});
    }

private:
    QueltaApiClient &api_;
};
