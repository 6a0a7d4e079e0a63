#pragma once
#include "app_locale.h"
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// A value that a text takes in by name. Whole numbers are not grouped, real ones always show a decimal.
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
