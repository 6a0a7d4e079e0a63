#pragma once
#include "app_locale.h"
#include <QObject>
#include <QtQml/qqml.h>
#include <QtQml/qqmlregistration.h>

/// A value that a text takes in by name. Whole numbers are not grouped, real ones always show a
/// decimal.
struct TextValue {
    TextValue(QStringView name, const QString &text) : name(name), text(text) {}
    TextValue(QStringView name, int number) : name(name), text(QString::number(number)) {}
    TextValue(QStringView name, double number);
    QStringView name;
    QString text;
};
using TextValues = std::initializer_list<TextValue>;

/// What the classes of all namespaces have in common: they know their language and read the table.
struct TextGroup {
    AppLocale locale = AppLocale::ko;

protected:
    QString row(int number) const;
    QString row(int number, TextValues values) const;
};

/// Nobody lists groups of texts. Without this, Qt prepares a list type for each.
template <class Group>
    requires std::derived_from<Group, TextGroup>
struct QQmlPrivate::QmlMetaType<Group> {
    static constexpr bool hasAcceptableCtors() { return true; }
    static QMetaType self() { return QMetaType::fromType<Group>(); }
    static QMetaType list() { return {}; }
    static QMetaSequence sequence() { return {}; }
};
