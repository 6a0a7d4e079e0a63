#pragma once
#include "core/for_each_field.h"

/// Converts a value to a message between the application and the host: a map of its fields, without
/// empty optionals.
template <class T> QVariant toMessage(const T &value);
/// Converts a message to a value, or nothing if a field is missing, unknown or of the wrong type,
/// or if `isValid` returns false.
template <class T> std::optional<T> fromMessage(const QVariant &message);

/// An event is a message with its kind.
template <class T> QVariantMap toEvent(const T &value) {
    QVariantMap event = toMessage(value).toMap();
    event["kind"] = T::kind;
    return event;
}
template <class T> std::optional<T> fromEvent(QVariantMap event) {
    return event.take("kind").toString() == T::kind ? fromMessage<T>(event) : std::nullopt;
}

/// Value types with reflection, see `VALUE`. An optional `isValid` checks their content.
template <class T>
concept Fields = requires { T::field(FieldIndex<0>()); };
template <class T>
concept Optional = requires(T value) { value.has_value(); };
template <class T> struct ItemOf;
template <class T> struct ItemOf<QList<T>> {
    using Type = T;
};
template <class T>
concept ListOfValues = requires { typename ItemOf<T>::Type; } && Fields<typename ItemOf<T>::Type>;

template <class T>
QVariant toMessage(const T &value) {
    if constexpr (Optional<T>) {
        return value ? toMessage(*value) : QVariant();
    } else if constexpr (ListOfValues<T>) {
        QVariantList list;
        for (const auto &item : value) list.append(toMessage(item));
        return list;
    } else if constexpr (Fields<T>) {
        QVariantMap map;
        forEachField<T>([&](auto place) {
            const auto field = T::field(place);
            const QVariant given = toMessage(value.*field.in);
            if (given.isValid()) map[field.name] = given;
        });
        return map;
    } else {
        return value;
    }
}

/// Moves a field from the message to the value.
template <class T>
bool takeField(QVariantMap &rest, const char *name, T &field) {
    const QVariant given = rest.take(name);
    if constexpr (Optional<T>) {
        if (!given.isValid()) return true;
        field = fromMessage<typename T::value_type>(given);
        return field.has_value();
    } else {
        const auto value = fromMessage<T>(given);
        if (value) field = *value;
        return value.has_value();
    }
}

template <class T>
std::optional<T> fromMessage(const QVariant &message) {
    if constexpr (ListOfValues<T>) {
        if (message.typeId() != QMetaType::QVariantList) return {};
        T list;
        for (const QVariant &given : message.toList()) {
            const auto item = fromMessage<typename ItemOf<T>::Type>(given);
            if (!item) return {};
            list += *item;
        }
        return list;
    } else if constexpr (Fields<T>) {
        QVariantMap rest = message.toMap();
        T value;
        bool whole = true;
        forEachField<T>([&](auto place) {
            const auto field = T::field(place);
            whole = whole && takeField(rest, field.name, value.*field.in);
        });
        if (!whole || !rest.isEmpty()) return {};
        if constexpr (requires { value.isValid(); })
            if (!value.isValid()) return {};
        return value;
    } else {
        if constexpr (std::same_as<T, double>)
            if (message.typeId() == QMetaType::Int || message.typeId() == QMetaType::LongLong)
                return message.toDouble();
        return message.typeId() == qMetaTypeId<T>() ? std::optional(message.value<T>())
                                                    : std::nullopt;
    }
}
