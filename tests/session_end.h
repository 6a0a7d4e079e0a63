#pragma once
#include <private/qguiapplication_p.h>
#include <private/qsessionmanager_p.h>
#include <qpa/qplatformsessionmanager.h>

/// Simulates a desktop that asks its programs before the learner is logged out.
class SessionEnd : public QPlatformSessionManager {
public:
    SessionEnd() : QPlatformSessionManager({}, {}) { std::swap(place(), before_); }
    ~SessionEnd() override { std::swap(place(), before_); }
    /// Returns whether the program agrees.
    bool logOut() {
        isCancelled_ = false;
        appCommitData();
        return !isCancelled_;
    }
    int questions = 0;

private:
    static QPlatformSessionManager *&place() {
        QObject *session = QGuiApplicationPrivate::instance()->session_manager;
        return static_cast<QSessionManagerPrivate *>(QObjectPrivate::get(session))
            ->platformSessionManager;
    }
    bool allowsInteraction() override {
        ++questions;
        return true;
    }
    void cancel() override { isCancelled_ = true; }
    QPlatformSessionManager *before_ = this;
    bool isCancelled_ = false;
};
