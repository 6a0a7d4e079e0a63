#pragma once
#include "core/json/codec.h"
#include "preferences.h"
#include <QVariant>
#include <QtQml/qqmlregistration.h>

/// A setting as QML sees it: `Settings.keepScreenOn.value`. Enums appear as the names under which
/// they are stored.
class AnySetting : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(QVariant value READ qmlValue WRITE setQmlValue NOTIFY changed FINAL)
public:
    virtual QVariant qmlValue() const = 0;
    virtual void setQmlValue(const QVariant &given) = 0;
signals:
    void changed();
};

/// A setting on this device. A change takes effect at once and is written in the background.
template <class T>
class Setting : public AnySetting {
public:
    using Names = QList<std::pair<T, QString>>;

    /// For enums: `names` maps each value to its stored name. The first one is the default.
    Setting(Preferences &preferences, QString key, Names names)
        : preferences_(preferences), key_(key), value_(names[0].first) {
        toQml_ = [names](const T &value) {
            return std::ranges::find(names, value, &Names::value_type::first)->second;
        };
        toText_ = [this](const T &value) { return toQml_(value).toString(); };
        fromQml_ = [names](const QVariant &shown) {
            const auto named =
                std::ranges::find(names, shown.toString(), &Names::value_type::second);
            return named == names.end() ? std::nullopt : std::optional(named->first);
        };
        if (const auto stored = preferences.text(key)) value_ = fromQml_(*stored).value_or(value_);
    }
    /// For numbers and value types, which are stored as JSON.
    Setting(Preferences &preferences, QString key, T otherwise)
        : preferences_(preferences), key_(key), value_(otherwise) {
        toQml_ = [](const T &value) { return QVariant::fromValue(value); };
        toText_ = [](const T &value) { return jsonText(encode(value)); };
        fromQml_ = [](const QVariant &shown) { return std::optional(shown.value<T>()); };
        try {
            if (const auto stored = preferences.text(key)) value_ = decode<T>(parseJson(*stored));
        } catch (const JsonError &) {}
    }
    T value() const { return value_; }
    /// Completes when the value was written, or when that failed.
    Task<> set(T chosen) {
        value_ = chosen;
        const auto written = preferences_.setText(key_, toText_(chosen));
        emit changed();
        co_await written;
    }
    QVariant qmlValue() const override { return toQml_(value_); }
    void setQmlValue(const QVariant &given) override {
        if (const auto chosen = fromQml_(given)) set(*chosen).detach();
    }

private:
    Preferences &preferences_;
    const QString key_;
    T value_;
    std::function<QVariant(const T &)> toQml_;
    std::function<QString(const T &)> toText_;
    std::function<std::optional<T>(const QVariant &)> fromQml_;
};

/// Base of settings that belong together, which QML reads as `Settings.listen.wordRepeats`.
class SettingGroup : public QObject {
protected:
    explicit SettingGroup(Preferences &preferences) : preferences_(preferences) {}
    Preferences &preferences_;
};

/// Declares a setting of a group: `SETTING(bool, keepScreenOn, "settings_keep_screen_on", false);`
/// The arguments after the key are those of the constructor of `Setting`.
#define SETTING(type, name, key, ...)                            \
    Q_PROPERTY(AnySetting *name READ name##InQml CONSTANT FINAL) \
    AnySetting *name##InQml() { return &name; }                  \
    Setting<type> name { preferences_, key, __VA_ARGS__ }
