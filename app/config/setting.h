#pragma once
#include "core/json/codec.h"
#include "preferences.h"
#include <QVariant>
#include <QtQml/qqmlregistration.h>

/// What QML knows of a setting: `Settings.keepScreenOn.value`. It reads a value by the name under
/// which it is stored, where it has one.
class AnySetting : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(QVariant value READ shown WRITE choose NOTIFY changed FINAL)
public:
    virtual QVariant shown() const = 0;
    virtual void choose(const QVariant &shown) = 0;
signals:
    void changed();
};

/// One choice of the learner, kept on this device. It holds at once, and is written in the
/// background.
template <class T>
class Setting : public AnySetting {
public:
    using Names = QList<std::pair<T, QString>>;

    /// `names` says how each value is stored. The first one holds until the learner chooses.
    Setting(Preferences &preferences, QString key, Names names)
        : preferences_(preferences), key_(key), value_(names[0].first) {
        shown_ = [names](const T &value) {
            return std::ranges::find(names, value, &Names::value_type::first)->second;
        };
        stored_ = [this](const T &value) { return shown_(value).toString(); };
        chosen_ = [names](const QVariant &shown) {
            const auto named =
                std::ranges::find(names, shown.toString(), &Names::value_type::second);
            return named == names.end() ? std::nullopt : std::optional(named->first);
        };
        if (const auto stored = preferences.text(key)) value_ = chosen_(*stored).value_or(value_);
    }
    /// For numbers and values of several parts, which are stored as JSON. `otherwise` holds until
    /// the learner chooses.
    Setting(Preferences &preferences, QString key, T otherwise)
        : preferences_(preferences), key_(key), value_(otherwise) {
        shown_ = [](const T &value) { return QVariant::fromValue(value); };
        stored_ = [](const T &value) { return QString::fromUtf8(jsonText(encode(value))); };
        chosen_ = [](const QVariant &shown) { return std::optional(shown.value<T>()); };
        try {
            if (const auto stored = preferences.text(key))
                value_ = decode<T>(parseJson(stored->toUtf8()));
        } catch (const JsonError &) {}
    }
    T value() const { return value_; }
    /// Ends when the disk has taken it, or refuses it.
    Task<> set(T chosen) {
        value_ = chosen;
        const auto written = preferences_.setText(key_, stored_(chosen));
        emit changed();
        co_await written;
    }
    QVariant shown() const override { return shown_(value_); }
    void choose(const QVariant &shown) override {
        if (const auto chosen = chosen_(shown)) set(*chosen).start();
    }

private:
    Preferences &preferences_;
    const QString key_;
    T value_;
    std::function<QVariant(const T &)> shown_;
    std::function<QString(const T &)> stored_;
    std::function<std::optional<T>(const QVariant &)> chosen_;
};

/// Settings that belong together. QML reaches each as `Settings.listen.wordRepeats`.
class SettingGroup : public QObject {
protected:
    explicit SettingGroup(Preferences &preferences) : preferences_(preferences) {}
    Preferences &preferences_;
};

/// Declares a setting of a group: `SETTING(bool, keepScreenOn, "settings_keep_screen_on", false);`
/// After its key stands what `Setting` is told.
#define SETTING(type, name, key, ...)                            \
    Q_PROPERTY(AnySetting *name READ name##InQml CONSTANT FINAL) \
    AnySetting *name##InQml() { return &name; }                  \
    Setting<type> name { preferences_, key, __VA_ARGS__ }
