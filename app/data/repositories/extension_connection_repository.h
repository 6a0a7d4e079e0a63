#pragma once
#include "data/api/account_api.h"
#include "data/api/quelta_api_client.h"

/// Requests of browser extensions for access to the account.
class ExtensionConnectionRepository {
public:
    explicit ExtensionConnectionRepository(QueltaApiClient &api) : api_(api) {}
    Task<ExtensionAuthDetailsResponse> details(QString requestId) {
        return api_.extensionAuthController().getExtensionAuthRequest(requestId);
    }
    Task<ExtensionAuthDetailsResponse> approve(QString requestId) {
        return api_.extensionAuthController().approveExtensionAuthRequest(requestId);
    }

private:
    QueltaApiClient &api_;
};
