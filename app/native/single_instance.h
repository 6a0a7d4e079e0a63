#pragma once
#include "core/single_shot_timer.h"
#include <QFileSystemWatcher>
#include <QLocalServer>

/// Ensures that only one instance uses a data folder at a time.
class SingleInstance : public QObject {
    Q_OBJECT
public:
    enum Outcome { Begun, HandedOver, Unanswered };

    explicit SingleInstance(const QString &folder);
    ~SingleInstance() override;
    /// `Begun`: this is the only instance. `HandedOver`: the other instance shows the location.
    /// `Unanswered`: the other instance doesn't respond.
    Outcome begin(const QString &location);

signals:
    void opened(const QString &location);
    /// Files were created in the folder, or deleted with or without it.
    void folderChanged();

private:
    bool lockFolder() const;
    bool forwardLocation(const QString &location, int timeout) const;
    void receive();
    void listen();
    void checkFolder();

    const QString path_;
    int folder_;                // file descriptor, locked until the process ends
    const QString socketName_;  // for messages from other instances
    QLocalServer server_;
    QFileSystemWatcher watcher_;
    SingleShotTimer check_{std::chrono::milliseconds(100), [this] { checkFolder(); }};
};
