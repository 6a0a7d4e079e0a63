#pragma once
#include "core/task.h"

/// Inhibits the screen saver while anybody needs it. Does nothing on desktops without such a
/// service.
class WakeLock : public QObject {
public:
    ~WakeLock() override;
    /// `who` identifies the caller, such as "settings".
    void setNeeded(const QString &who, bool needed);

private:
    Task<> follow();

    QSet<QString> needs_;
    std::optional<uint> cookie_;  // identifies the inhibition
    bool following_ = false;
};
