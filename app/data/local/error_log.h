#pragma once
#include "config/preferences.h"

/// A short description without personal data: "HTTP 409 DUPLICATE_WORD".
QString describeError(std::exception_ptr failure);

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
