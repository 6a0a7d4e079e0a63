#pragma once
#include "core/task.h"

/// Keeps the screen from turning itself off as long as anybody needs it on. Where the desktop can't
/// do that, nothing happens.
class WakeLock : public QObject {
public:
    ~WakeLock() override;
    /// `who` names what needs the screen, such as "settings".
    void need(const QString &who, bool needed);

private:
    Task<> follow();

    QSet<QString> needs_;
    std::optional<uint> cookie_;  // what the desktop gave us to end the lock with
    bool following_ = false;
};
