#pragma once
#include "config/preferences.h"

/// Says in a few words what failed, without anything that belongs to the learner: "HTTP 409
/// DUPLICATE_WORD".
QString describeError(std::exception_ptr failure);

/// The last failures of the application on this device.
class ErrorLog : public QObject {
public:
    explicit ErrorLog(Preferences &preferences) : preferences_(preferences) {}
    /// One line for each failure, the newest first.
    QStringList entries() const;
    void record(std::exception_ptr failure) { write(describeError(failure)).start(); }
    Task<> write(QString description);

private:
    Preferences &preferences_;
};
