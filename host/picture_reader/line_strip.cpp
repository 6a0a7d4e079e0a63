#include "line_strip.h"
#include "outlined_letters.h"
#include <algorithm>
#include <functional>
#include <map>
#include <numeric>
#include <optional>

namespace {

/// One channel of an image, between whose pixels it interpolates.
class Channel {
public:
    Channel(const QImage &picture, int channel)
        : pixels_(picture.constBits() + channel),
          row_(picture.bytesPerLine()),
          step_(picture.depth() / 8),
          right_(picture.width() - 1),
          bottom_(picture.height() - 1) {}

    float lightAt(QPointF place) const {
        const double left = std::floor(place.x()), top = std::floor(place.y());
        const int x = int(left), y = int(top);
        const float right = float(place.x() - left), low = float(place.y() - top);
        const auto from = std::clamp(x, 0, right_) * step_,
                   to = std::clamp(x + 1, 0, right_) * step_;
        const auto mix = [&](int y) {
            const uchar *row = pixels_ + std::clamp(y, 0, bottom_) * row_;
            return float(row[from]) + right * float(row[to] - row[from]);
        };
        const float above = mix(y);
        return above + low * (mix(y + 1) - above);
    }

private:
    const uchar *pixels_;
    qsizetype row_, step_;
    int right_, bottom_;
};

/// Renders the box with this height. Averages all covered pixels when scaling down. Boxes in which
/// `fitToText` has found no text have no height, and are blank.
Pixels draw(const QImage &picture, const LineBox &box, int height, int channel = 0) {
    if (box.height <= 0) return {height, height, std::vector(size_t(height * height), 255.f)};
    const double scale = height / box.height;
    const int finer = std::max(1, int(std::lround(1 / scale)));
    const QPointF corner = box.at(-box.length / 2, -box.height / 2) - QPointF(0.5, 0.5);
    const QPointF right = (box.at(1, 0) - box.middle) / scale,
                  down = (box.at(0, 1) - box.middle) / scale;
    const Channel light(picture, channel);
    Pixels drawn{std::max(8, int(std::lround(box.length * scale))), height, {}};
    for (int y = 0; y < drawn.height; ++y) {
        for (int x = 0; x < drawn.width; ++x) {
            float sum = 0;
            for (int i = 0; i < finer * finer; ++i)
                sum += light.lightAt(corner + right * (x + (i % finer + 0.5) / finer) +
                    down * (y + (i / finer + 0.5) / finer));
            drawn.light.push_back(sum / float(finer * finer));
        }
    }
    return drawn;
}

/// Brightness of the background along the line, from the majority of pixels in each section.
std::vector<float> groundOf(Pixels &pixels) {
    const int pieces = std::max(1, pixels.width / (2 * pixels.height));
    std::vector<float> medians;
    for (int piece = 0; piece < pieces; ++piece) {
        std::vector<float> light;
        for (int x = pixels.width * piece / pieces; x < pixels.width * (piece + 1) / pieces; ++x)
            for (int y = 0; y < pixels.height; ++y) light.push_back(pixels.at(x, y));
        const auto middle = light.begin() + qsizetype(light.size() / 2);
        std::nth_element(light.begin(), middle, light.end());
        medians.push_back(*middle);
    }
    std::vector<float> ground;
    for (int x = 0; x < pixels.width; ++x) {
        const float place = std::clamp(
            (float(x) + 0.5f) * float(pieces) / float(pixels.width) - 0.5f, 0.f, float(pieces - 1));
        const int left = int(place), right = std::min(left + 1, pieces - 1);
        ground.push_back(std::lerp(medians[left], medians[right], place - float(left)));
    }
    return ground;
}

/// Normalizes the background, and inverts light text. Returns whether it was light.
bool evenOut(Pixels &pixels) {
    const std::vector<float> ground = groundOf(pixels);
    const double text = std::accumulate(pixels.light.begin(), pixels.light.end(), 0.0) -
        pixels.height * std::accumulate(ground.begin(), ground.end(), 0.0);
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            float &light = pixels.at(x, y);
            light = text <= 0 ? light / std::max(8.f, ground[x]) * 220 : 220 - (light - ground[x]);
            light = std::clamp(light, 0.f, 255.f);
        }
    }
    return text > 0;
}

/// Increases the contrast, so that text and background become black and white on average. Of an
/// uneven background, more becomes white if `whitest` is below 1.
void stretch(Pixels &pixels, double whitest = 1) {
    double counts[256] = {};
    for (const float light : pixels.light) ++counts[int(light)];
    double all = double(pixels.light.size()), sum = 0;
    for (int i = 0; i < 256; ++i) sum += i * counts[i];
    // Otsu's method: the threshold with the maximum variance between both classes
    double darkCount = 0, darkSum = 0, best = 0, black = 0, white = 255;
    for (int i = 0; i < 255; ++i) {
        darkCount += counts[i];
        darkSum += i * counts[i];
        if (darkCount == 0 || darkCount == all) continue;
        const double dark = darkSum / darkCount, bright = (sum - darkSum) / (all - darkCount);
        const double apart = darkCount * (all - darkCount) * (bright - dark) * (bright - dark);
        if (apart <= best) continue;
        best = apart;
        black = dark;
        white = bright;
    }
    white = std::lerp(black, white, whitest);
    for (float &light : pixels.light)
        light = std::clamp((light - float(black)) / float(white - black) * 255, 0.f, 255.f);
}

Pixels inverted(Pixels pixels) {
    for (float &light : pixels.light) light = 255 - light;
    return pixels;
}

/// Draws light letters with a dark outline as black on white, or the other way round if `isDark`.
/// Empty if `drawn`, the same box, has none.
std::optional<Pixels> drawOutlined(
    const QImage &picture, const LineBox &box, const Pixels &drawn, bool isDark = false) {
    const float black = percentile(drawn.light, 0.03), ground = percentile(drawn.light, 0.5),
                white = percentile(drawn.light, 0.995);
    if (ground - black < 40 || white - black < 80) return {};  // too little contrast
    const float dark = std::midpoint(black, ground);
    if (!mayHaveOutline(drawn, dark)) return {};
    constexpr int finer = 2;           // for thin outlines
    const int rim = drawn.height / 6;  // for the whole outline
    LineBox around = box;
    around.length += 2 * rim * box.height / drawn.height;
    around.height += 2 * rim * box.height / drawn.height;
    Pixels all = draw(picture, around, finer * (drawn.height + 2 * rim));
    if (isDark) all = inverted(std::move(all));
    auto fine = outlinedLetters(all, dark, box.outlined);
    if (!fine) return {};
    Pixels letters{drawn.width, drawn.height, std::vector(drawn.light.size(), 0.f)};
    for (int y = 0; y < finer * letters.height; ++y)
        for (int x = 0; x < finer * letters.width; ++x)
            letters.at(x / finer, y / finer) +=
                fine->at(std::min(x + finer * rim, fine->width - 1), y + finer * rim) /
                (finer * finer);
    return letters;
}

Pixels drawEvenly(const QImage &picture, const LineBox &box, int height) {
    Pixels drawn = draw(picture, box, height);
    auto letters = drawOutlined(picture, box, drawn);
    if (!letters) letters = drawOutlined(picture, box, inverted(drawn), true);
    if (letters) {
        drawn = std::move(*letters);
        stretch(drawn);
    } else {
        const bool isLight = evenOut(drawn);
        stretch(drawn, isLight ? 0.85 : 1);  // games have light text on see-through boxes
    }
    return drawn;
}

/// Number of dark pixels per row, after removing a slope.
std::vector<int> inkByRow(Pixels &pixels, double slope = 0) {
    std::vector<int> ink(size_t(pixels.height));
    for (int x = 0; x < pixels.width; ++x) {
        const int shift = int(std::lround(slope * (x - pixels.width / 2)));
        for (int y = std::max(0, -shift); y < std::min(pixels.height, pixels.height - shift); ++y)
            ink[y] += pixels.at(x, y + shift) < 128;
    }
    return ink;
}

/// Remaining slope of the text. At the right one, the rows of text have the sharpest edges.
double slopeOf(Pixels &pixels) {
    double best = 0, slope = 0;
    for (int step = -12; step <= 12; ++step) {
        const std::vector<int> ink = inkByRow(pixels, step * 0.004);
        double sudden = 0;
        for (size_t y = 1; y < ink.size(); ++y)
            sudden += (ink[y] - ink[y - 1]) * (ink[y] - ink[y - 1]);
        sudden *= 1 - 0.004 * std::abs(step);
        if (sudden <= best) continue;
        best = sudden;
        slope = step * 0.004;
    }
    return slope;
}

struct Rows {
    int top, bottom;
};

/// Adds strokes that stand apart, as in え and ?, to the rows of a text. They are nearer than
/// furigana, and lower.
Rows withStrokesApart(
    const std::vector<int> &ink, Rows text, const std::function<bool(int)> &inked) {
    const auto top = ink.begin() + text.top, bottom = ink.begin() + text.bottom;
    const auto above = std::find_if(std::reverse_iterator(top), ink.rend(), inked);
    const auto first = std::find_if_not(above, ink.rend(), inked).base();
    const auto below = std::find_if(bottom, ink.end(), inked),
               end = std::find_if_not(below, ink.end(), inked);
    const bool isSparse = std::accumulate(first, top, 0) < 0.3 * std::accumulate(top, bottom, 0);
    if (above != ink.rend() && isSparse && top - first < 0.42 * (bottom - top))
        text.top = int(first - ink.begin());
    if (below != ink.end() && end - bottom < 0.6 * (bottom - top))
        text.bottom = int(end - ink.begin());
    return text;
}

/// The rows of the main text. Furigana is separated by rows almost without dark pixels, and has
/// fewer of them itself.
Rows rowsOfText(const std::vector<int> &ink, bool severalLetters, bool isShortRow) {
    const double mean = double(std::accumulate(ink.begin(), ink.end(), 0)) / double(ink.size());
    const auto inked = [&](int rows) { return rows > (severalLetters ? 0.15 : 0.03) * mean; };
    const auto first = std::ranges::find_if(ink, inked),
               end = std::find_if(ink.rbegin(), ink.rend(), inked).base();
    if (first >= end) return {0, 0};
    Rows text{int(first - ink.begin()), int(end - ink.begin())};
    int most = 0;
    // a single character such as 二 may contain gaps
    for (auto from = first; severalLetters && from < end;) {
        const auto to = std::find_if_not(from, end, inked);
        if (const int sum = std::accumulate(from, to, 0); sum > most) {
            most = sum;
            text = {int(from - ink.begin()), int(to - ink.begin())};
        }
        from = std::find_if(to, end, inked);
    }
    return isShortRow ? withStrokesApart(ink, text, inked) : text;
}

double meanOf(const std::vector<int> &ink, Rows rows) {
    return std::accumulate(ink.begin() + rows.top, ink.begin() + rows.bottom, 0.0) /
        (rows.bottom - rows.top);
}

/// Whether the ink between these rows is as wide as high, like a single letter.
bool isSquare(Pixels &pixels, Rows rows) {
    int left = pixels.width, right = 0;
    for (int y = rows.top; y < rows.bottom; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            if (pixels.at(x, y) >= 128) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
        }
    }
    const double shape = double(right - left) / (rows.bottom - rows.top);
    return shape > 0.8 && shape < 1.07;
}

/// The width of the largest piece without a gap, compared with the height of these rows.
double widestPiece(Pixels &pixels, Rows rows) {
    int widest = 0, width = 0;
    for (int x = 0; x < pixels.width; ++x) {
        bool isInked = false;
        for (int y = rows.top; y < rows.bottom && !isInked; ++y) isInked = pixels.at(x, y) < 128;
        width = isInked ? width + 1 : 0;
        widest = std::max(widest, width);
    }
    return double(widest) / (rows.bottom - rows.top);
}

/// Whether a letter goes on above the gap, as 買 in 買う: only with both parts, it is square.
bool isDivided(Pixels &pixels, Rows text, int gapEnd) {
    const double whole = widestPiece(pixels, text);
    return whole > 0.8 && whole < 1.07 && widestPiece(pixels, {gapEnd, text.bottom}) > 1.1;
}

/// The rows of a few letters without their furigana. That is larger than strokes that stand apart,
/// as in う, unless the edge of the box divides it. In a square, they are parts of one letter: 花
Rows withoutFurigana(Pixels &pixels, const std::vector<int> &ink, Rows text) {
    const double few = 0.15 * meanOf(ink, {0, pixels.height});
    const auto inked = [few](int rows) { return rows > few; };
    const auto top = ink.begin() + text.top, bottom = ink.begin() + text.bottom;
    const auto end = std::find_if_not(top, bottom, inked), below = std::find_if(end, bottom, inked);
    if (below == bottom || isSquare(pixels, text)) return text;
    const double part = double(end - top) / double(bottom - below);
    const bool isFurigana = (text.top == 0 || part > 0.3) && part < 0.6;
    const int next = int(below - ink.begin());
    return isFurigana && !isDivided(pixels, text, next) ? Rows{next, text.bottom} : text;
}

constexpr int roughly = 48;  // working height in pixels
constexpr double rim = 1.1;  // height of a strip relative to its text

/// Dark pixels where a line would be cut off.
int edge(const std::vector<int> &ink, int row) {
    return row == 0 || row == int(ink.size()) ? 0 : std::min(ink[row - 1], ink[row]);
}

/// The rows of one line among these, with most ink inside and least at their edges.
Rows heaviestLine(const std::vector<int> &ink, Rows among) {
    const int height = std::min(int(1.05 * roughly), among.bottom - among.top);
    Rows best{among.top, among.top + height};
    double most = -INFINITY;
    for (int top = among.top; top + height <= among.bottom; ++top) {
        const Rows rows{top, top + height};
        const double weight =
            meanOf(ink, rows) - (edge(ink, rows.top) + edge(ink, rows.bottom)) / 2.0;
        if (weight <= most) continue;
        most = weight;
        best = rows;
    }
    return best;
}

QImage framed(Pixels &pixels) {
    QImage strip(
        pixels.width + 2 * stripBorder, pixels.height + 2 * stripBorder, QImage::Format_Grayscale8);
    strip.fill(255);
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x)
            strip.scanLine(y + stripBorder)[x + stripBorder] = uchar(pixels.at(x, y));
    return strip;
}

}  // namespace

float difference(const Colour &a, const Colour &b) {
    return std::max({std::abs(a[0] - b[0]), std::abs(a[1] - b[1]), std::abs(a[2] - b[2])});
}

Colour commonest(const std::vector<Colour> &colours) {
    std::map<std::array<int, 3>, std::pair<int, Colour>> groups;
    for (const Colour &colour : colours) {
        auto &[count, sum] =
            groups[{int(colour[0]) / 16, int(colour[1]) / 16, int(colour[2]) / 16}];
        ++count;
        for (int i = 0; i < 3; ++i) sum[i] += colour[i];
    }
    auto [count, sum] = std::ranges::max_element(groups, {}, [](const auto &group) {
        return group.second.first;
    })->second;
    for (float &part : sum) part /= float(count);
    return sum;
}

std::vector<Colour> coloursOf(const QImage &picture, const LineBox &line, int height) {
    const Pixels blue = draw(picture, line, height), green = draw(picture, line, height, 1),
                 red = draw(picture, line, height, 2);
    std::vector<Colour> colours;
    for (size_t i = 0; i < blue.light.size(); ++i)
        colours.push_back({blue.light[i], green.light[i], red.light[i]});
    return colours;
}

void fitToText(const QImage &picture, LineBox &line) {
    Pixels pixels = drawEvenly(picture, line, roughly);
    const bool severalLetters = pixels.width > 2.5 * pixels.height;
    if (const double slope = severalLetters ? slopeOf(pixels) : 0; slope != 0) {
        line.angle += std::atan(slope);
        pixels = drawEvenly(picture, line, roughly);
    }
    const std::vector<int> ink = inkByRow(pixels);
    Rows text = rowsOfText(ink, severalLetters, !line.column && pixels.width < 8 * pixels.height);
    if (!severalLetters && !line.column) text = withoutFurigana(pixels, ink, text);
    const double scale = line.height / roughly;
    line.middle = line.at(0, ((text.top + text.bottom) / 2.0 - roughly / 2.0) * scale);
    line.height = (text.bottom - text.top) * scale;
}

std::vector<LineBox> separateLines(const QImage &picture, const LineBox &box, double letter) {
    const double scale = letter / roughly;  // a line is as high as in other strips
    Pixels pixels = drawEvenly(picture, box, int(std::lround(box.height / scale)));
    const std::vector<int> ink = inkByRow(pixels);
    std::vector<LineBox> lines;
    std::vector<Rows> rest{{0, pixels.height}};
    while (!rest.empty()) {
        const auto [from, to] = rest.back();
        rest.pop_back();
        if (!lines.empty() && to - from < 1.3 * roughly) continue;  // only furigana
        const Rows text = heaviestLine(ink, {from, to});
        if (std::max(edge(ink, text.top), edge(ink, text.bottom)) > 0.45 * meanOf(ink, text)) {
            if (lines.empty()) return {box};  // large letters
            continue;
        }
        LineBox line = box;
        line.middle = box.at(0, ((text.top + text.bottom) - pixels.height) / 2.0 * scale);
        line.height = (text.bottom - text.top) * scale;
        lines.push_back(line);
        rest.push_back({from, text.top});
        rest.push_back({text.bottom, to});
    }
    return lines;
}

QImage drawStrip(const QImage &picture, LineBox line, int height) {
    line.height *= rim;
    Pixels pixels = drawEvenly(picture, line, height);
    return framed(pixels);
}

std::vector<QImage> drawColours(const QImage &picture, LineBox line) {
    constexpr int height = 44;
    line.height *= rim;
    const std::vector<Colour> colours = coloursOf(picture, line, height);
    Pixels strip{int(colours.size()) / height, height, std::vector<float>(colours.size())};
    std::vector<QImage> strips;
    auto others = colours;
    for (int i = 0; i < 3 && !others.empty(); ++i) {
        const Colour text = commonest(others);
        std::erase_if(others, [&](const Colour &colour) { return difference(colour, text) < 64; });
        const auto below = std::count_if(colours.end() - strip.width, colours.end(),
            [&](const Colour &colour) { return difference(colour, text) < 40; });
        if (below > 0.3 * strip.width) continue;  // the colour of the background
        std::ranges::transform(colours, strip.light.begin(),
            [&](const Colour &colour) { return std::min(255.f, 2.8f * difference(colour, text)); });
        strips.push_back(framed(strip));
    }
    return strips;
}
