#pragma once
#include "server_call.h"

/// The learner's account.
struct AuthUserResponse {
    VALUE(AuthUserResponse)
    QML_VALUE_TYPE(authUserResponse)
    FIELD(bool, appleLinked);
    OPTIONAL(QString, avatarUrl);
    FIELD(bool, consentRequired);  // to the current version of the terms
    FIELD(QString, email);
    FIELD(bool, emailVerified);
    FIELD(bool, googleLinked);
    FIELD(QString, id);
    OPTIONAL(QString, nickname);
    FIELD(bool, passwordSet);
};

struct LoginRequest {
    VALUE(LoginRequest)
    FIELD(QString, email);
    FIELD(QString, password);
};

struct SignupRequest {
    VALUE(SignupRequest)
    FIELD(QString, email);
    FIELD(int, jlptLevel);
    OPTIONAL(QString, nickname);
    FIELD(QString, password);
    FIELD(bool, privacyAgreed);
    FIELD(bool, termsAgreed);
};

struct PasswordResetRequestRequest {
    VALUE(PasswordResetRequestRequest)
    FIELD(QString, email);
};

struct ResendVerificationRequest {
    VALUE(ResendVerificationRequest)
    FIELD(QString, email);
};

struct ChangePasswordRequest {
    VALUE(ChangePasswordRequest)
    OPTIONAL(QString, currentPassword);  // missing if the account has no password
    FIELD(QString, newPassword);
};

/// A response whose content is ignored.
struct Acknowledgement {
    VALUE(Acknowledgement)
};

struct AppleSignInRequest {
    VALUE(AppleSignInRequest)
    FIELD(QString, authorizationCode);
    FIELD(QString, identityToken);
};

struct GoogleSignInRequest {
    VALUE(GoogleSignInRequest)
    FIELD(QString, idToken);
};

struct AppleLinkRequest {
    VALUE(AppleLinkRequest)
    FIELD(QString, authorizationCode);
    FIELD(QString, currentPassword);
    FIELD(QString, identityToken);
};

struct GoogleLinkRequest {
    VALUE(GoogleLinkRequest)
    FIELD(QString, currentPassword);
    FIELD(QString, idToken);
};

struct ProfileResponse {
    VALUE(ProfileResponse)
    OPTIONAL(QString, avatarUrl);
    OPTIONAL(int, jlptLevel);
    OPTIONAL(QString, nickname);
    OPTIONAL(QString, studyPurpose);
};

struct UpdateProfileRequest {
    VALUE(UpdateProfileRequest)
    OPTIONAL(QString, avatarUrl);
    OPTIONAL(int, jlptLevel);
    OPTIONAL(QString, nickname);
    OPTIONAL(QString, studyPurpose);
};

struct ConsentResponse {
    VALUE(ConsentResponse)
    OPTIONAL(DateTime, privacyAgreedAt);
    OPTIONAL(DateTime, storageAgreedAt);
    OPTIONAL(DateTime, termsAgreedAt);
};

enum class ExtensionAuthDetailsResponseStatus { pending, approved, unknown };
WIRE_NAMES(ExtensionAuthDetailsResponseStatus, "pending", "approved")

/// A request of a browser extension for access to the account.
struct ExtensionAuthDetailsResponse {
    VALUE(ExtensionAuthDetailsResponse)
    FIELD(QString, clientName);
    FIELD(DateTime, expiresAt);
    FIELD(QString, requestId);
    FIELD(ExtensionAuthDetailsResponseStatus, status);
    FIELD(QString, userCode);  // also shown by the extension, for comparison
};

struct AuthControllerClient {
    HttpClient &http;
    Task<AuthUserResponse> me() { return call<AuthUserResponse>(http, "GET", {"auth", "me"}); }
    Task<AuthUserResponse> login(LoginRequest body) {
        return call<AuthUserResponse>(http, "POST", {"auth", "login"}, {}, body);
    }
    Task<Acknowledgement> signup(SignupRequest body) {
        return call<Acknowledgement>(http, "POST", {"auth", "signup"}, {}, body);
    }
    Task<> logout() { return call(http, "POST", {"auth", "logout"}); }
    Task<Acknowledgement> passwordResetRequest(PasswordResetRequestRequest body) {
        return call<Acknowledgement>(http, "POST", {"auth", "password-reset", "request"}, {}, body);
    }
    Task<Acknowledgement> resendVerification(ResendVerificationRequest body) {
        return call<Acknowledgement>(http, "POST", {"auth", "verify-email", "resend"}, {}, body);
    }
    Task<AuthUserResponse> changePassword(ChangePasswordRequest body) {
        return call<AuthUserResponse>(http, "POST", {"auth", "password"}, {}, body);
    }
};

struct AppleOAuthControllerClient {
    HttpClient &http;
    Task<AuthUserResponse> signInWithApple(AppleSignInRequest body) {
        return call<AuthUserResponse>(http, "POST", {"auth", "apple", "signin"}, {}, body);
    }
};

struct GoogleOAuthControllerClient {
    HttpClient &http;
    Task<AuthUserResponse> signIn(GoogleSignInRequest body) {
        return call<AuthUserResponse>(http, "POST", {"auth", "google", "signin"}, {}, body);
    }
};

struct ProfileControllerClient {
    HttpClient &http;
    Task<ProfileResponse> getV1Profile() { return call<ProfileResponse>(http, "GET", {"profile"}); }
    Task<ProfileResponse> update(UpdateProfileRequest body) {
        return call<ProfileResponse>(http, "PUT", {"profile"}, {}, body);
    }
    Task<AuthUserResponse> linkApple(AppleLinkRequest body) {
        return call<AuthUserResponse>(http, "POST", {"profile", "apple-link"}, {}, body);
    }
    Task<AuthUserResponse> linkGoogle(GoogleLinkRequest body) {
        return call<AuthUserResponse>(http, "POST", {"profile", "google-link"}, {}, body);
    }
};

struct AvatarControllerClient {
    HttpClient &http;
    /// Sets the field name that the server expects.
    Task<AuthUserResponse> upload(FormPart file) {
        file.name = "file";
        return call<AuthUserResponse>(http, "POST", {"profile", "avatar"}, {}, file);
    }
};

struct AccountControllerClient {
    HttpClient &http;
    Task<ConsentResponse> consentTerms() {
        return call<ConsentResponse>(http, "POST", {"account", "consent", "terms"});
    }
    Task<> delete2() { return call(http, "DELETE", {"account"}); }
};

struct ExtensionAuthControllerClient {
    HttpClient &http;
    Task<ExtensionAuthDetailsResponse> getExtensionAuthRequest(QString requestId) {
        return call<ExtensionAuthDetailsResponse>(
            http, "GET", {"extension-auth", "requests", requestId});
    }
    Task<ExtensionAuthDetailsResponse> approveExtensionAuthRequest(QString requestId) {
        return call<ExtensionAuthDetailsResponse>(
            http, "POST", {"extension-auth", "requests", requestId, "approve"});
    }
};

struct UserBlockControllerClient {
    HttpClient &http;
    Task<> block(QString userId) { return call(http, "POST", {"users", userId, "block"}); }
};
