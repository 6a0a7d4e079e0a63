#pragma once
#include "core/json/codec.h"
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
    Setting(Preferences &preferences, QString key, Names names)
        : preferences_(preferences),
          key_(key),
          value_(names[0].first),
          stored_([names](const T &value) {
              return std::ranges::find(names, value, &Names::value_type::first)->second;
          }) {
        const auto stored = preferences.text(key);
        for (const auto &[value, name] : names)
            if (name == stored) value_ = value;
    }
    /// For numbers and values of several parts, which are stored as JSON. `otherwise` holds until
    /// the learner chooses.
    Setting(Preferences &preferences, QString key, T otherwise)
        : preferences_(preferences),
          key_(key),
          value_(otherwise),
          stored_([](const T &value) { return QString::fromUtf8(jsonText(encode(value))); }) {
        try {
            if (const auto stored = preferences.text(key))
                value_ = decode<T>(parseJson(stored->toUtf8()));
        } catch (const JsonError &) {}
    }
    T value() const { return value_; }
    Task<> set(T chosen) {
        co_await preferences_.setText(key_, stored_(chosen));
        value_ = chosen;
        emit changed();
    }

private:
    Preferences &preferences_;
    const QString key_;
    T value_;
    const std::function<QString(const T &)> stored_;
};
