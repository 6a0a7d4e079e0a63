#include "devserver/providers/providers.h"
#include <QByteArray>
#include <QtEndian>
#include <array>
#include <cmath>

namespace dev {

namespace {

/// The check that closes each part of a PNG file.
uint32_t checksum(const QByteArray &bytes) {
    uint32_t sum = ~0u;
    for (const char byte : bytes) {
        sum ^= uint8_t(byte);
        for (int bit = 0; bit < 8; ++bit) sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320u : 0);
    }
    return ~sum;
}

QByteArray number(uint32_t value) {
    value = qToBigEndian(value);
    return {reinterpret_cast<const char *>(&value), 4};
}

QByteArray part(const QByteArray &type, const QByteArray &content) { return number(uint32_t(content.size())) + type + content + number(checksum(type + content)); }

using Colour = std::array<int, 3>;

/// A gate in the sea at sunset. Each name has a sky of its own.
Colour colourAt(int x, int y, int width, int height, unsigned sky) {
    const int sea = height * 7 / 10, fromSun = int(std::hypot(x - width * 2 / 3, y - height / 2));
    const auto within = [&](int left, int right, int top, int bottom) { return x >= width * left / 100 && x < width * right / 100 && y >= height * top / 100 && y < height * bottom / 100; };
    if (within(20, 60, 28, 33) || within(25, 55, 42, 46) || within(28, 32, 28, 74) || within(48, 52, 28, 74)) return {178, 46, 38};
    if (y >= sea) return {40 + (y - sea) / 3, 70 + x % 23, 110};
    if (fromSun < height / 7) return {255, 238, 190};
    return {245 - int(sky % 60), 150 + y * 70 / sea, 110 + int(sky / 7 % 90)};
}

std::string pictureOf(const std::string &name) {
    constexpr int width = 512, height = 320;
    const auto sky = unsigned(std::hash<std::string>()(name));
    QByteArray lines;
    for (int y = 0; y < height; ++y) {
        lines += char(0);
        for (int x = 0; x < width; ++x)
            for (const int light : colourAt(x, y, width, height, sky)) lines += char(light);
    }
    const auto head = number(width) + number(height) + QByteArray("\x08\x02\x00\x00\x00", 5);
    return ("\x89PNG\r\n\x1a\n" + part("IHDR", head) + part("IDAT", qCompress(lines).sliced(4)) + part("IEND", {})).toStdString();
}

Json found(const std::string &query) {
    Json titles = Json::array();
    for (const auto &title : {"File:" + query + ".jpg", "File:" + query + " (map).pdf", "File:" + query + " at night.png", "Talk:" + query}) titles.push_back({{"ns", 6}, {"title", title}});
    return {{"batchcomplete", true}, {"query", {{"search", titles}}}};
}

Json informationOn(std::string file) {
    const std::string site = "https://commons.wikimedia.org/wiki/File:", uploads = "https://upload.wikimedia.org/wikipedia/commons/thumb/a/ab/";
    const auto encoded = QByteArray::fromStdString(file.substr(5)).replace(' ', '_').toPercentEncoding().toStdString();
    const Json information{{"thumburl", uploads + encoded + "/512px-" + encoded}, {"thumbwidth", 512}, {"thumbheight", 320}, {"descriptionurl", site + encoded},
                           {"extmetadata", {{"Artist", {{"value", "<a href=\"//commons.wikimedia.org\">Hana &amp; Jun</a>"}}}, {"LicenseShortName", {{"value", "CC BY-SA 4.0"}}}}}};
    return {{"batchcomplete", true}, {"query", {{"pages", {{{"title", file}, {"imageinfo", {information}}}}}}}};
}

}  // namespace

Answer searchCommons(Call &call) {
    const auto query = call.text("srsearch");
    return query.empty() ? informationOn(call.text("titles")) : found(query);
}

/// One that is called "huge" never seems to end.
Answer commonsPicture(Call &call) {
    const auto name = call.text("name");
    Answer answer(200, pictureOf(name), "image/png");
    if (QString::fromStdString(name).contains("huge", Qt::CaseInsensitive)) answer.stream.assign(200, {std::string(1 << 20, 'x')});
    return answer;
}

}
