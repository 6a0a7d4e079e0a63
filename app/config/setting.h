#pragma once
#include "preferences.h"

/// Tells when a setting has another value.
class SettingSignal : public QObject {
    Q_OBJECT
signals:
    void changed();
};

/// One choice of the learner, kept on this device. It changes as soon as the new value is stored.
template <class T>
class Setting : public SettingSignal {
public:
    using Names = QList<std::pair<T, QString>>;

    /// `names` says how each value is stored. The first one holds until the learner chooses.
    Setting(Preferences &preferences, QString key, Names names) : preferences_(preferences), key_(key), names_(names), value_(names[0].first) {
        const auto stored = preferences.text(key);
        for (const auto &[value, name] : names_)
            if (name == stored) value_ = value;
    }
    T value() const { return value_; }
    Task<> set(T chosen) {
        co_await preferences_.setText(key_, nameOf(chosen));
        value_ = chosen;
        emit changed();
    }

private:
    QString nameOf(T value) const {
        return std::find_if(names_.begin(), names_.end(), [&](const auto &each) { return each.first == value; })->second;
    }

    Preferences &preferences_;
    const QString key_;
    const Names names_;
    T value_;
};
