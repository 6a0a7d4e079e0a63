#pragma once
#include "account_api.h"

/// Everything that can be asked of the maker's server, one client for each of its controllers.
class QueltaApiClient {
public:
    explicit QueltaApiClient(HttpClient &http) : http_(http) {}

    AccountControllerClient accountController() { return {http_}; }
    AppleOAuthControllerClient appleOAuthController() { return {http_}; }
    AuthControllerClient authController() { return {http_}; }
    AvatarControllerClient avatarController() { return {http_}; }
    ExtensionAuthControllerClient extensionAuthController() { return {http_}; }
    GoogleOAuthControllerClient googleOAuthController() { return {http_}; }
    ProfileControllerClient profileController() { return {http_}; }
    UserBlockControllerClient userBlockController() { return {http_}; }

private:
    HttpClient &http_;
};
