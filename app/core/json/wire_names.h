#pragma once
#include <QString>
#include <array>
#include <string_view>

/// The JSON strings of an enum, in the order of its members. An enum that the server sends has a
/// last member without a string, `unknown`, for values of later versions. It is never sent.
#define WIRE_NAMES(Enum, ...) \
    constexpr auto wireNames(Enum) { return std::to_array<std::string_view>({__VA_ARGS__}); }

template <class E>
concept WireEnum = requires { wireNames(E()); };

template <WireEnum E>
QString wireName(E value) {
    return size_t(value) < wireNames(value).size()
        ? QString::fromUtf8(wireNames(value)[size_t(value)])
        : QString();
}
