#pragma once
#include "app_locale.h"
#include <QObject>
#include <QtQml/qqml.h>
#include <QtQml/qqmlregistration.h>

/// A named argument of a text. Integers have no digit grouping, and real numbers always have a
/// decimal.
struct TextValue {
    TextValue(QStringView name, const QString &text) : name(name), text(text) {}
    TextValue(QStringView name, int number) : name(name), text(QString::number(number)) {}
    TextValue(QStringView name, double number);
    QStringView name;
    QString text;
};
using TextValues = std::initializer_list<TextValue>;

class Texts;

/// Base of the generated classes, one for each namespace of texts.
struct TextGroup {
    TextGroup() = default;
    TextGroup(AppLocale locale) : locale(locale) {}
    explicit TextGroup(const Texts &texts);
    AppLocale locale = AppLocale::ko;

protected:
    QString row(int number) const;
    QString row(int number, TextValues values) const;
};

/// Keeps Qt from instantiating a list type for each group of texts, which nobody needs.
template <class Group>
    requires std::derived_from<Group, TextGroup>
struct QQmlPrivate::QmlMetaType<Group> {
    static constexpr bool hasAcceptableCtors() { return true; }
    static QMetaType self() { return QMetaType::fromType<Group>(); }
    static QMetaType list() { return {}; }
    static QMetaSequence sequence() { return {}; }
};
