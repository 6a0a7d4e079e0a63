#pragma once
#include "core/date_time.h"
#include "json.h"
#include "wire_names.h"
#include <QJsonDocument>
#include <span>

/// The entries of a JSON object. Lookups are fastest in the order of the keys.
class Entries {
public:
    explicit Entries(const Json &json);
    const Json &operator[](const char *field);
    /// Adds the current field to the error message.
    void locate(JsonError &error) const { error.reason += std::string(" in ") + field_; }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

private:
    const Json::object_t &entries_;
    size_t next_ = 0;
    const char *field_ = "";
};

/// The JSON key of a field: without the trailing underscore of names that C++ reserves.
constexpr std::string_view keyOf(std::string_view field) {
    return field.substr(0, field.size() - field.ends_with('_'));
}

bool decodeBool(const Json &json);
qint64 decodeInteger(const Json &json, qint64 least, qint64 most);
double decodeReal(const Json &json);
QString decodeText(const Json &json);
DateTime decodeTime(const Json &json);
int decodeName(const Json &json, std::span<const std::string_view> names);
const Json::array_t &itemsOf(const Json &json);
Json encodeReal(double value);
Json encodeName(int value, std::span<const std::string_view> names);

/// Converts JSON to a value. Throws a `JsonError` if anything doesn't match.
template <class T> T decode(const Json &json);
/// Converts a value to JSON. Empty optionals become `null`.
template <class T> Json encode(const T &value);
/// Whether a text is the JSON of a `T`.
template <class T>
bool isJsonOf(const QString &text) {
    try {
        decode<T>(parseJson(text));
        return true;
    } catch (const JsonError &) { return false; }
}

template <class Value, class T>
T decodeField(Entries &entries, Field<Value, T> field) {
    return decode<T>(entries[field.name]);
}

template <class T, int... places>
T decodeFields(const Json &json, std::integer_sequence<int, places...>) {
    Entries entries(json);
    try {
        T value;
        ((value.*T::field(FieldIndex<places>()).in =
                 decodeField(entries, T::field(FieldIndex<places>()))),
            ...);
        return value;
    } catch (JsonError &error) {
        entries.locate(error);
        throw;
    }
}

template <class T>
T decode(const Json &json) {
    if constexpr (std::same_as<T, bool>) return decodeBool(json);
    else if constexpr (std::integral<T>)
        return T(decodeInteger(json, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    else if constexpr (std::same_as<T, double>) return decodeReal(json);
    else if constexpr (std::same_as<T, QString>) return decodeText(json);
    else if constexpr (std::same_as<T, DateTime>) return decodeTime(json);
    else if constexpr (WireEnum<T>) {
        static_assert(requires { T::unknown; }, "A later server may know more members.");
        return T(decodeName(json, wireNames(T())));
    } else if constexpr (requires(T value) { value.has_value(); })
        return json.is_null() ? T() : T(decode<typename T::value_type>(json));
    else if constexpr (requires { typename T::mapped_type; }) {
        T map;
        for (const auto &[key, value] : Entries(json))
            map.insert(QString::fromStdString(key), decode<typename T::mapped_type>(value));
        return map;
    } else if constexpr (requires { typename T::value_type; }) {
        T list;
        list.reserve(json.size());
        for (const Json &item : itemsOf(json)) list.append(decode<typename T::value_type>(item));
        return list;
    } else return decodeFields<T>(json, std::make_integer_sequence<int, fieldCount<T>()>());
}

template <class T, int... places>
Json encodeFields(const T &value, std::integer_sequence<int, places...>) {
    Json object = Json::object();
    ((object[std::string(keyOf(T::field(FieldIndex<places>()).name))] =
             encode(value.*T::field(FieldIndex<places>()).in)),
        ...);
    return object;
}

template <class T>
Json encode(const T &value) {
    if constexpr (std::integral<T>) return value;
    else if constexpr (std::same_as<T, double>) return encodeReal(value);
    else if constexpr (std::same_as<T, QString>) return value.toStdString();
    else if constexpr (std::same_as<T, DateTime>) return value.text();
    else if constexpr (std::same_as<T, QJsonObject>)
        return parseJson(QJsonDocument(value).toJson());
    else if constexpr (WireEnum<T>) return encodeName(int(value), wireNames(T()));
    else if constexpr (requires { value.has_value(); }) return value ? encode(*value) : Json();
    else if constexpr (requires { typename T::mapped_type; }) {
        Json object = Json::object();
        for (const auto &[key, entry] : value.asKeyValueRange())
            object[key.toStdString()] = encode(entry);
        return object;
    } else if constexpr (requires { typename T::value_type; }) {
        Json list = Json::array();
        for (const auto &item : value) list.push_back(encode(item));
        return list;
    } else return encodeFields(value, std::make_integer_sequence<int, fieldCount<T>()>());
}
