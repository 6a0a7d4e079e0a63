#include "letter_shapes.h"
#include <QPainter>
#include <QRect>
#include <iconv.h>

static constexpr std::array fonts{"Noto Sans CJK JP", "Noto Serif CJK JP"};

static QRect inkedPart(const Ink &ink) {
    int left = ink.width, right = 0, top = ink.height, bottom = 0;
    for (int y = 0; y < ink.height; ++y)
        for (int x = 0; x < ink.width; ++x) {
            if (ink.at(x, y) < 0.4f) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = std::max(bottom, y + 1);
        }
    return {left, top, right - left, bottom - top};
}

/// Stretches the letter to a square, except for flat ones such as 一.
static Ink stretched(const Ink &ink, const QRect &part, int side) {
    const float longest = 0.6f * float(std::max(part.width(), part.height()));
    const float width = std::max(float(part.width()), longest),
                height = std::max(float(part.height()), longest);
    const float left = float(part.left()) + (float(part.width()) - width) / 2,
                top = float(part.top()) + (float(part.height()) - height) / 2;
    const auto at = [&](int x, int y) { return part.contains(x, y) ? ink.at(x, y) : 0; };
    Ink square{side, side, {}};
    for (int row = 0; row < side; ++row)
        for (int column = 0; column < side; ++column) {
            const float x = left + (float(column) + 0.5f) * width / float(side) - 0.5f,
                        y = top + (float(row) + 0.5f) * height / float(side) - 0.5f;
            const int i = int(std::floor(x)), j = int(std::floor(y));
            const float right = x - float(i), below = y - float(j);
            square.dark.push_back(std::lerp(std::lerp(at(i, j), at(i + 1, j), right),
                std::lerp(at(i, j + 1), at(i + 1, j + 1), right), below));
        }
    return square;
}

using Edges = std::array<float, std::tuple_size_v<decltype(Shape::edges)>>;

/// Shares an edge at this place among the nearest cells.
static void addEdge(Edges &edges, float x, float y, int direction, float strength) {
    const int left = int(std::floor(x)), top = int(std::floor(y));
    for (int row = std::max(0, top); row <= std::min(top + 1, shapeCells - 1); ++row)
        for (int column = std::max(0, left); column <= std::min(left + 1, shapeCells - 1); ++column)
            edges[size_t((row * shapeCells + column) * shapeDirections + direction)] +=
                strength * (1 - std::abs(x - float(column))) * (1 - std::abs(y - float(row)));
}

static Edges edgesOf(const Ink &square) {
    Edges edges{};
    const float cell = float(shapeCells) / float(square.width);
    for (int y = 0; y < square.height; ++y) {
        for (int x = 0; x < square.width; ++x) {
            const auto at = [&](int right, int down) { return square.at(x + right, y + down); };
            const float falling = (at(1, 1) - at(-1, -1)) / 2, rising = (at(1, -1) - at(-1, 1)) / 2,
                        across = at(1, 0) - at(-1, 0) + falling + rising,
                        down = at(0, 1) - at(0, -1) + falling - rising;
            const float slanted = std::min(std::abs(across), std::abs(down)),
                        straight = std::max(std::abs(across), std::abs(down)) - slanted;
            const float column = (float(x) + 0.5f) * cell - 0.5f,
                        row = (float(y) + 0.5f) * cell - 0.5f;
            addEdge(edges, column, row, std::abs(across) > std::abs(down) ? 0 : 1, straight);
            addEdge(edges, column, row, across * down > 0 ? 2 : 3, slanted * float(M_SQRT2));
        }
    }
    return edges;
}

Shape shapeOf(const Ink &ink, double letter) {
    const QRect part = inkedPart(ink);
    if (part.isEmpty()) return {};
    Edges edges = edgesOf(stretched(ink, part, 4 * shapeCells));
    float sum = 0, squares = 1e-9f;
    for (float &edge : edges) sum += edge = std::sqrt(edge);
    for (float &edge : edges) {
        edge -= sum / float(edges.size());  // what all letters have in common
        squares += edge * edge;
    }
    Shape shape{.width = float(part.width() / letter), .height = float(part.height() / letter)};
    std::ranges::transform(edges, shape.edges.begin(),
        [&](float edge) { return qint16(std::lround(edge / std::sqrt(squares) * 4096)); });
    return shape;
}

/// From -1 to 1.
static double likeness(const Shape &a, const Shape &b) {
    int sum = 0;
    for (size_t i = 0; i < a.edges.size(); ++i) sum += int(a.edges[i]) * int(b.edges[i]);
    const auto unlike = [](float one, float other) {
        return std::max(0.0, std::abs(one - other) - 0.1) / 2;
    };
    return sum / (4096.0 * 4096.0) - unlike(a.width, b.width) - unlike(a.height, b.height);
}

static Ink drawn(QChar letter, const QFont &font) {
    const int side = font.pixelSize() * 3 / 2;
    QImage picture(side, side, QImage::Format_Grayscale8);
    picture.fill(Qt::black);
    QPainter painter(&picture);
    painter.setFont(font);
    painter.setPen(Qt::white);
    painter.drawText(side / 6, side * 4 / 5, letter);
    painter.end();
    Ink ink{side, side, {}};
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) ink.dark.push_back(float(picture.constScanLine(y)[x]) / 255);
    return ink;
}

/// Those of the Japanese standard: all that people can type.
static QString standardLetters() {
    QByteArray codes;
    for (int row = 0xa4; row <= 0xf4; ++row)  // of EUC: hiragana, katakana, kanji from 0xb0
        for (int cell = 0xa1; cell <= 0xfe; ++cell)
            if (row <= 0xa5 || row >= 0xb0) codes.append(char(row)).append(char(cell));
    std::u16string letters(size_t(codes.size()), u' ');
    char *from = codes.data(), *to = reinterpret_cast<char *>(letters.data());
    size_t left = size_t(codes.size()), space = 2 * letters.size();
    const iconv_t converter = iconv_open("UTF-16LE", "EUC-JP");
    while (left && iconv(converter, &from, &left, &to, &space) == size_t(-1))  // a free code
        from += 2, left -= 2;
    iconv_close(converter);
    return QString::fromStdU16String(letters).remove(u' ');
}

LetterShapes::LetterShapes() {
    letters_ = standardLetters() + "ー、。「」！？…・";
    std::sort(letters_.begin(), letters_.end());
    for (const QChar letter : letters_)
        for (const char *family : fonts) {
            QFont font(family);
            font.setPixelSize(40);
            shapes_.push_back(shapeOf(drawn(letter, font), font.pixelSize()));
        }
}

const LetterShapes &LetterShapes::all() {
    static const LetterShapes all;
    return all;
}

LetterShapes::Match LetterShapes::find(const Shape &shape) const {
    constexpr double hopeless = 0.3;  // in one font, so that the others needn't be compared
    Match best;
    for (qsizetype i = 0; i < letters_.size(); ++i) {
        for (size_t font = 0; font < fonts.size(); ++font) {
            const double alike = likeness(shape, shapes_[size_t(i) * fonts.size() + font]);
            if (alike > best.alike) best = {letters_[i], alike};
            if (alike < best.alike - hopeless) break;
        }
    }
    return best;
}

double LetterShapes::likenessTo(QChar letter, const Shape &shape) const {
    const qsizetype i = letters_.indexOf(letter);
    double most = 0;
    for (size_t font = 0; font < fonts.size() && i >= 0; ++font)
        most = std::max(most, likeness(shape, shapes_[size_t(i) * fonts.size() + font]));
    return most;
}
