#pragma once
#include "config/preferences.h"
#include "data/http/describe_error.h"

/// The latest errors of the application on this device.
class ErrorLog : public QObject {
public:
    explicit ErrorLog(Preferences &preferences) : preferences_(preferences) {}
    /// One line per error, the newest first.
    QStringList entries() const;
    void record(std::exception_ptr failure) { write(describeError(failure)).detach(); }
    Task<> write(QString description);

private:
    Preferences &preferences_;
};
