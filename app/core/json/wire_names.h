#pragma once
#include <QString>
#include <array>
#include <string_view>

/// The texts under which the members of an enumeration travel, in the order of the members.
/// Where the server tells a member, one more follows: `unknown` stands for every text that this
/// version does not know, and is never sent.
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
