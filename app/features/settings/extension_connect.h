#pragma once
#include "core/view_model.h"
#include "data/repositories/extension_connection_repository.h"

class AuthController;

struct ExtensionConnectState {
    VALUE(ExtensionConnectState)
    QML_VALUE_TYPE(extensionConnectState)
    // the learner compares it with the one that the extension shows
    FIELD(QString, userCode);
    FIELD(QString, account);
    FIELD(bool, pending) = false;  // can be approved
    FIELD(bool, approved) = false;
    FIELD(bool, expired) = false;
    FIELD(bool, approvalFailed) = false;
};

/// A browser extension that asks to be connected to the learner's account, until its request
/// expires.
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
