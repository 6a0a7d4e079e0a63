#pragma once
#include "config/preferences.h"

/// The e-mail address that the learner wants to find filled in at the next sign-in.
class RememberedEmail {
public:
    explicit RememberedEmail(Preferences &preferences) : preferences_(preferences) {}
    std::optional<QString> email() const { return preferences_.text(key); }
    Task<bool> save(const QString &email) { return preferences_.setText(key, email); }
    Task<bool> clear() { return preferences_.remove(key); }

    // on another page of the way in, and not to be typed again: it lasts until somebody signs in
    QString typed;

private:
    // its first name: under any other, addresses that were kept would be lost
    static constexpr auto key = "tarnwick_remembered_email";
    Preferences &preferences_;
};
