#pragma once
#include "core/for_each_field.h"
#include <QJSValue>

/// Sets the fields of a value that QML has assigned. Others are unchanged.
template <class T>
void fill(T &value, const QVariant &written) {
    if constexpr (requires { T::field(FieldIndex<0>()); }) {
        const QVariantMap entries = written.toMap();
        forEachField<T>([&](auto place) {
            const auto field = T::field(place);
            if (entries.contains(field.name)) fill(value.*field.in, entries[field.name]);
        });
    } else if constexpr (requires { value.emplace(); }) {
        if (!written.isNull()) fill(value.emplace(), written);
    } else if constexpr (requires { value.emplaceBack(); }) {
        for (const QVariant &item : written.toList()) fill(value.emplaceBack(), item);
    } else value = written.value<T>();
}

template <class Value>
Value valueOf(const QVariant &written) {
    Value value{};
    fill(value, written);
    return value;
}

/// Lets QML assign C++ values as objects: `word: ({ term: "猫" })`, also in lists.
template <class... Values>
void writeAsObject() {
    (QMetaType::registerConverter<QJSValue, Values>(
         [](const QJSValue &object) { return valueOf<Values>(object.toVariant()); }),
        ...);
    (QMetaType::registerConverter<QVariantMap, Values>(valueOf<Values>), ...);
}
