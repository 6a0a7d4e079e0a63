#include "codec.h"

namespace {

const Json &expect(const Json &json, bool fits, const char *what) {
    if (!fits)
        throw JsonTypeError(std::string(json.type_name()) + " where " + what + " was expected");
    return json;
}

}  // namespace

Entries::Entries(const Json &json)
    : entries_(expect(json, json.is_object(), "an object").get_ref<const Json::object_t &>()) {}

const Json &Entries::operator[](const char *field) {
    static const Json nothing;
    field_ = field;
    const std::string_view key = keyOf(field);
    for (size_t tried = 0; tried < entries_.size(); ++tried) {
        const auto &[name, value] = entries_.begin()[next_++ % entries_.size()];
        if (name == key) return value;
    }
    return nothing;
}

bool decodeBool(const Json &json) {
    return expect(json, json.is_boolean(), "a boolean").get<bool>();
}
double decodeReal(const Json &json) {
    return expect(json, json.is_number(), "a number").get<double>();
}
const Json::array_t &itemsOf(const Json &json) {
    return expect(json, json.is_array(), "a list").get_ref<const Json::array_t &>();
}
static const std::string &textOf(const Json &json) {
    return expect(json, json.is_string(), "text").get_ref<const std::string &>();
}
QString decodeText(const Json &json) { return QString::fromStdString(textOf(json)); }

qint64 decodeInteger(const Json &json, qint64 least, qint64 most) {
    const double about = decodeReal(json);
    const bool fits = json.is_number_unsigned() ? json.get<quint64>() <= quint64(most)
                                                : about >= -0x1p63 && about < 0x1p63;
    const qint64 value = fits ? json.get<qint64>() : 0;
    if (!fits || value < least || value > most) throw JsonFormatError("a number out of range");
    return value;
}

DateTime decodeTime(const Json &json) {
    const auto time = DateTime::fromText(textOf(json));
    if (!time) throw JsonFormatError("not a date");
    return *time;
}

int decodeName(const Json &json, std::span<const std::string_view> names) {
    return int(std::ranges::find(names, std::string_view(textOf(json))) - names.begin());
}

Json encodeReal(double value) {
    if (!std::isfinite(value)) throw NotEncodable("no number");
    return value;
}

Json encodeName(int value, std::span<const std::string_view> names) {
    if (value >= int(names.size())) throw NotEncodable("a value unknown to this version");
    return names[value];
}
