#pragma once
#include "core/view_model.h"
#include "data/repositories/extension_connection_repository.h"

class AuthController;

struct ExtensionConnectState {
    VALUE(ExtensionConnectState)
    QML_VALUE_TYPE(extensionConnectState)
    // also shown by the extension, for comparison
    FIELD(QString, userCode);
    FIELD(QString, account);
    FIELD(bool, pending) = false;  // can be approved
    FIELD(bool, approved) = false;
    FIELD(bool, expired) = false;
    FIELD(bool, approvalFailed) = false;
};

/// Approves the request of a browser extension for access to the account.
class ExtensionConnect : public ViewModel {
    VIEW_MODEL(ExtensionConnectState)
public:
    ExtensionConnect(QueltaApiClient &api, const AuthController &auth, QString requestId)
        : requests_(api), auth_(auth), requestId_(std::move(requestId)) {}
    Q_INVOKABLE void approve();

private:
    Task<> load(Run) override;
    Task<> expire(Run);
    Task<> askForApproval();
    Task<> sendApproval();
    void show(const ExtensionAuthDetailsResponse &details);
    std::chrono::microseconds left() const { return expiresAt_ - momentNow(); }
    bool isOver() const { return left() <= std::chrono::microseconds(0); }

    ExtensionConnectionRepository requests_;
    const AuthController &auth_;
    const QString requestId_;
    Moment expiresAt_;
    LatestOnly timers_;
};
