#pragma once
#include "core/task.h"
#include <QAccessible>

/// Whether a screen reader is running, with which nobody can write by hand. Other accessibility
/// clients, such as magnifiers, on-screen keyboards and test tools, don't count.
class ScreenReaderStatus : public QObject, QAccessible::ActivationObserver {
    Q_OBJECT
public:
    ScreenReaderStatus();
    ~ScreenReaderStatus() override;
    bool isRunning() const { return running_; }

signals:
    void changed();

private slots:
    void ask();

private:
    void accessibilityActiveChanged(bool active) override;
    Task<> read(Run);
    void set(bool running);

    LatestOnly reading_;
    bool running_ = false;
};
