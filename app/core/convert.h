#pragma once
#include "for_each_field.h"

inline void assignField(auto &field, const auto &value) { field = value; }
inline void assignField(std::optional<QString> &field, const QString &text) {
    field = nonEmpty(text);
}
inline void assignField(QString &field, const std::optional<QString> &text) {
    field = text.value_or(QString());
}

/// Copies the fields that both types have, by name. A missing text becomes an empty one, and vice
/// versa.
template <class To, class From>
To convert(const From &from) {
    To to;
    forEachField<To>([&](auto place) {
        forEachField<From>([&](auto other) {
            constexpr auto field = To::field(decltype(place)());
            constexpr auto source = From::field(decltype(other)());
            if constexpr (std::string_view(field.name) == source.name)
                assignField(to.*field.in, from.*source.in);
        });
    });
    return to;
}
