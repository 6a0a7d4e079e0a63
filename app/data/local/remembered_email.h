#pragma once
#include "config/preferences.h"

/// The email address that is filled in at the next sign-in, if the learner wants that.
class RememberedEmail {
public:
    explicit RememberedEmail(Preferences &preferences) : preferences_(preferences) {}
    std::optional<QString> email() const { return preferences_.text(key); }
    Task<bool> save(const QString &email) { return preferences_.setText(key, email); }
    Task<bool> clear() { return preferences_.remove(key); }

    // shared between the pages before the sign-in, in memory only
    QString typed;

private:
    // stored by all versions, so it must not change
    static constexpr auto key = "tarnwick_remembered_email";
    Preferences &preferences_;
};
