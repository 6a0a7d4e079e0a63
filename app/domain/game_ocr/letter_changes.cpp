#include "letter_changes.h"
#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>

namespace {

/// About a letter of a row.
struct Cell {
    QRect box;
    qsizetype row;
};

/// Where a letter of a row or column stands if all are as long.
QRect letterIn(const QRect &box, bool isColumn, int letter, int letters) {
    const int length = isColumn ? box.height() : box.width(), from = length * letter / letters,
              to = length * (letter + 1) / letters;
    const QRect part =
        isColumn ? QRect(0, from, box.width(), to - from) : QRect(from, 0, to - from, box.height());
    return part.translated(box.topLeft());
}

QList<Cell> cellsOf(const SeenText &text) {
    double largest = 0;
    for (const SeenRow &row : text.rows)
        largest = std::max(largest, std::min(row.box.width(), row.box.height()));
    QList<Cell> cells;
    for (qsizetype i = 0; i < text.rows.size(); ++i) {
        const SeenRow &row = text.rows[i];
        const QRect box = row.box.toAlignedRect().intersected(text.picture.rect());
        if (box.isEmpty()) continue;
        const int length = row.isColumn ? box.height() : box.width(),
                  thickness = row.isColumn ? box.width() : box.height(),
                  size = std::max({8, thickness, int(0.7 * largest)}),  // a row of dots is flat
            letters = std::max(1, int(std::lround(double(length) / size)));
        for (int letter = 0; letter < letters; ++letter)
            cells += {letterIn(box, row.isColumn, letter, letters), i};
    }
    return cells;
}

/// The correlation of a part of an image with that of another one, from -1 to 1. Brightness and a
/// moving background change it little. Nothing if both are empty.
std::optional<double> likeness(const QImage &a, const QRect &part, const QImage &b, QPoint moved,
    int darkest = 0, int lightest = 255) {
    const QRect other = part.translated(moved);
    if (!a.rect().contains(part) || !b.rect().contains(other)) return 0;
    const int enough = 24, step = std::max(1, std::min(part.width(), part.height()) / enough);
    double sumA = 0, sumB = 0, squaresA = 0, squaresB = 0, products = 0, pixels = 0;
    for (int y = 0; y < part.height(); y += step) {
        const uchar *rowA = a.constScanLine(part.top() + y) + part.left(),
                    *rowB = b.constScanLine(other.top() + y) + other.left();
        for (int x = 0; x < part.width(); x += step, ++pixels) {
            const double pixelA = std::clamp<int>(rowA[x], darkest, lightest),
                         pixelB = std::clamp<int>(rowB[x], darkest, lightest);
            sumA += pixelA;
            sumB += pixelB;
            squaresA += pixelA * pixelA;
            squaresB += pixelB * pixelB;
            products += pixelA * pixelB;
        }
    }
    const double varianceA = squaresA / pixels - sumA * sumA / pixels / pixels,
                 varianceB = squaresB / pixels - sumB * sumB / pixels / pixels,
                 covariance = products / pixels - sumA * sumB / pixels / pixels, empty = 64;
    if (std::max(varianceA, varianceB) < empty) return {};
    return varianceA < 1 || varianceB < 1 ? 0 : covariance / std::sqrt(varianceA * varianceB);
}

/// The most frequent brightness, which is that of the text box.
int groundOf(const QImage &image, const QRect &part) {
    std::array<int, 256> pixels{};
    for (int y = part.top(); y <= part.bottom(); ++y)
        for (int x = part.left(); x <= part.right(); ++x) ++pixels[image.constScanLine(y)[x]];
    return int(std::ranges::max_element(pixels) - pixels.begin());
}

std::pair<int, int> rangeOf(const QImage &image, const QRect &part) {
    int darkest = 255, lightest = 0;
    for (int y = part.top(); y <= part.bottom(); ++y)
        for (int x = part.left(); x <= part.right(); ++x) {
            const int pixel = image.constScanLine(y)[x];
            darkest = std::min(darkest, pixel);
            lightest = std::max(lightest, pixel);
        }
    return {darkest, lightest};
}

/// Whether the same strokes stand there, which are lighter or darker than anything else. An icon
/// may turn behind them.
bool hasSameStrokes(
    const QImage &a, const QRect &part, const QImage &b, QPoint moved, double same) {
    const int range = 80, ground = groundOf(a, part);
    const auto [darkest, lightest] = rangeOf(a, part);
    const auto found = lightest - ground > ground - darkest
        ? likeness(a, part, b, moved, lightest - range, 255)
        : likeness(a, part, b, moved, 0, darkest + range);
    return found.value_or(0) >= same;
}

/// Whether other strokes stand there, although the picture behind them may have moved and be nearly
/// as light or dark as they are.
bool hasOtherStrokes(const QImage &a, const QRect &part, const QImage &b) {
    const int range = 40;
    const double other = 0.6;
    const auto [darkest, lightest] = rangeOf(a, part);
    return likeness(a, part, b, {}, lightest - range, 255).value_or(1) < other &&
        likeness(a, part, b, {}, 0, darkest + range).value_or(1) < other;
}

bool isSame(const QImage &a, const QRect &part, const QImage &b, QPoint moved) {
    const double same = 0.85;  // other letters are below 0.7, and the same ones above 0.9
    return likeness(a, part, b, moved).value_or(1) >= same ||
        hasSameStrokes(a, part, b, moved, same);
}

bool isEmpty(const QImage &image, const QRect &part) {
    return !likeness(image, part, image, {}).has_value();
}

/// How well the letters before fit to the image if the text has moved, from 0 to 1. Those that have
/// left it don't count.
double fit(const QList<Cell> &cells, const QImage &before, const QImage &now, QPoint moved) {
    double sum = 0;
    int visible = 0;
    for (const Cell &cell : cells) {
        if (!now.rect().contains(cell.box.translated(moved))) continue;
        sum += likeness(before, cell.box, now, moved).value_or(1);
        ++visible;
    }
    return visible ? sum / visible : 0;
}

/// The first rows of a page may be gone just before the others move.
QList<Cell> withoutEmptied(QList<Cell> cells, const QImage &now) {
    while (!cells.isEmpty() && cells.first().row != cells.last().row) {
        const qsizetype row = cells.first().row;
        const bool isEmptied = std::ranges::all_of(
            cells, [&](const Cell &cell) { return cell.row != row || isEmpty(now, cell.box); });
        if (!isEmptied) break;
        cells.removeIf([row](const Cell &cell) { return cell.row == row; });
    }
    return cells;
}

/// The letters that are still there after the text has moved. The rows above have scrolled away.
QList<Cell> remaining(QList<Cell> cells, const QImage &before, const QImage &now, QPoint moved) {
    if (moved.isNull()) return withoutEmptied(cells, now);
    const double enough = 0.7;
    QList<Cell> stay, row;
    while (!cells.isEmpty()) {
        row.prepend(cells.takeLast());
        if (!cells.isEmpty() && cells.last().row == row.first().row) continue;
        if (fit(row, before, now, moved) < enough) break;
        stay = std::exchange(row, {}) + stay;
    }
    return stay;
}

/// Text may scroll, and centred rows move while they grow. Tries all places where the last row may
/// begin now.
QPoint movementOf(const QList<Cell> &cells, const SeenText &before, const SeenText &now) {
    const double enough = 0.9;
    const int tolerance = 5;  // of the boxes, in pixels
    const qsizetype few = std::min<qsizetype>(4, cells.size());
    const auto beginOf = [few](QList<Cell> letters, qsizetype row) {
        letters.removeIf([row](const Cell &cell) { return cell.row != row; });
        return letters.first(std::min(few, letters.size()));
    };
    double best = fit(cells, before.picture, now.picture, {});
    const QList<Cell> cellsNow = cellsOf(now);
    if (best >= enough || cellsNow.isEmpty()) return {};
    const QList<Cell> last = beginOf(cells, cells.last().row);
    QList<Cell> first = beginOf(cellsNow, cellsNow.first().row);
    if (first.size() > 1) first.removeLast();  // which may reach into a new letter
    const QRectF box = before.rows[cells.last().row].box;
    QList<QPoint> places;
    for (const SeenRow &row : now.rows) {
        const QPoint whole = (row.box.topLeft() - box.topLeft()).toPoint(),
                     inPieces = row.isColumn ? QPoint(whole.x(), 0) : QPoint(0, whole.y());
        for (const QPoint place : {whole, inPieces})
            if (!places.contains(place)) places += place;
    }
    QPoint moved;
    for (const QPoint place : places) {
        QPoint nearest;
        double most = 0.7;
        for (int y = -tolerance; y <= tolerance; ++y)
            for (int x = -tolerance; x <= tolerance; ++x) {
                const QPoint at = place + QPoint(x, y);
                const double found = fit(last, before.picture, now.picture, at);
                if (found > most) most = found, nearest = at;
            }
        // what stands above was there too. Centred rows that are complete don't move any more
        const bool isKnown = fit(first, now.picture, before.picture, -nearest) >= enough ||
            (nearest.y() == 0 && fit(first, now.picture, before.picture, {}) >= enough);
        if (nearest.isNull() || !isKnown) continue;
        const QList<Cell> stay = remaining(cells, before.picture, now.picture, nearest);
        const double found = fit(stay, before.picture, now.picture, nearest);
        if (found > std::max(best, enough)) best = found, moved = nearest;
    }
    return moved;
}

}  // namespace

QImage greyOf(const QImage &picture) {
    const QImage colours = picture.convertToFormat(QImage::Format_RGB32);
    QImage grey(picture.size(), QImage::Format_Grayscale8);
    for (int y = 0; y < grey.height(); ++y) {
        const auto *row = reinterpret_cast<const QRgb *>(colours.constScanLine(y));
        std::transform(row, row + grey.width(), grey.scanLine(y),
            [](QRgb pixel) { return uchar(qGray(pixel)); });
    }
    return grey;
}

bool hasOtherLetters(const SeenText &before, const SeenText &now) {
    if (before.rows.size() != now.rows.size()) return false;
    for (qsizetype i = 0; i < now.rows.size(); ++i) {
        const SeenRow &row = before.rows[i];
        const QString &text = now.rows[i].text;
        const QRect box = row.box.toAlignedRect().intersected(before.picture.rect());
        if (text.size() != row.text.size() || box.isEmpty()) continue;
        const int letters = int(text.size());
        for (int letter = 0; letter < letters; ++letter)
            if (text[letter] != row.text[letter] &&
                hasOtherStrokes(
                    before.picture, letterIn(box, row.isColumn, letter, letters), now.picture))
                return true;
    }
    return false;
}

bool wasFaint(const SeenText &before, const QImage &now) {
    if (before.picture.size() != now.size()) return false;
    const int similar = 16;
    int full = 0, fullBefore = 0;  // pixels in the colour of the letters
    for (const SeenRow &row : before.rows) {
        const QRect box = row.box.toAlignedRect().intersected(now.rect());
        if (box.isEmpty()) continue;
        const int ground = groundOf(now, box);
        const auto [darkest, lightest] = rangeOf(now, box);
        const bool isLight = lightest - ground > ground - darkest;
        const auto lettersIn = [&](const QImage &image) {
            int pixels = 0;
            for (int y = box.top(); y <= box.bottom(); ++y)
                for (int x = box.left(); x <= box.right(); ++x) {
                    const int pixel = image.constScanLine(y)[x];
                    pixels += isLight ? pixel > lightest - similar : pixel < darkest + similar;
                }
            return pixels;
        };
        full += lettersIn(now);
        fullBefore += lettersIn(before.picture);
    }
    return fullBefore * 4 < full;
}

bool hasMarks(const SeenText &before, const QImage &now) {
    const QList<Cell> cells = cellsOf(before);
    if (cells.isEmpty() || before.picture.size() != now.size()) return false;
    const QRect begin = cells.first().box;
    const int ground = groundOf(before.picture, begin), similar = 16;
    int marks = 0;
    for (int y = begin.top(); y <= begin.bottom(); ++y)
        for (int x = begin.left(); x <= begin.right(); ++x)
            if (std::abs(now.constScanLine(y)[x] - ground) > similar) ++marks;
    return !isEmpty(now, begin) && marks * 3 < begin.width() * begin.height();
}

double partThere(const SeenRow &row, const QImage &in, const QImage &now) {
    const QList<Cell> cells = cellsOf({.rows = {row}, .picture = in});
    const auto same = std::ranges::count_if(
        cells, [&](const Cell &cell) { return isSame(in, cell.box, now, {}); });
    return cells.isEmpty() ? 1 : double(same) / double(cells.size());
}

QList<SeenRow> rowsBelowNew(const QImage &before, const SeenText &now) {
    const int cursor = 1;  // of a menu
    int appeared = 0;
    QList<SeenRow> below;
    for (const SeenRow &row : now.rows) {
        if (appeared > cursor && partThere(row, now.picture, before) == 1) below += row;
        for (const Cell &cell : cellsOf({.rows = {row}, .picture = now.picture}))
            if (before.rect().contains(cell.box) && isEmpty(before, cell.box) &&
                !isEmpty(now.picture, cell.box))
                ++appeared;
    }
    return below;
}

bool isGliding(const SeenText &before, const QImage &now) {
    if (before.rows.size() < 2) return false;
    const double enough = 0.7;
    const qsizetype few = 40;  // since there are many distances
    QList<Cell> cells;
    const QList<Cell> all = cellsOf(before);
    for (qsizetype i = 0; i < all.size(); i += 1 + all.size() / few) cells += all[i];
    const SeenRow &first = before.rows[0], &second = before.rows[1];
    const int row = int((first.box.topLeft() - second.box.topLeft()).manhattanLength());
    const QPoint step = first.isColumn ? QPoint(1, 0) : QPoint(0, -1);
    const double still = std::max(enough, fit(cells, before.picture, now, {}));
    if (still > 0.9) return false;
    return std::ranges::any_of(std::views::iota(1, std::max(1, row - 1)),
        [&](int distance) { return fit(cells, before.picture, now, distance * step) > still; });
}

LetterChanges changesBetween(const SeenText &before, const SeenText &now) {
    LetterChanges changes;
    QList<Cell> cells = cellsOf(before);
    if (cells.isEmpty()) return {.lost = 1};
    const QPoint moved = changes.moved = movementOf(cells, before, now);
    cells = remaining(cells, before.picture, now.picture, moved);
    qsizetype first = cells.size();  // the first letter that is lost
    for (qsizetype i = cells.size(); i-- > 0;)
        if (!isSame(before.picture, cells[i].box, now.picture, moved)) ++changes.lost, first = i;
    const int stray = int(cells.size()) / 20;  // scenery that was taken for a letter
    if (changes.lost <= stray) changes.lost = 0;
    const qsizetype many = 4, end = cells.size() > many ? 2 : 1;
    changes.isEndLost = changes.lost && first > 0 && cells.size() - first <= end;
    if (changes.isEndLost) {
        const QRect last = cells[first].box;
        changes.isEndEmpty = isEmpty(now.picture, last.translated(moved));
    }
    const QList<Cell> cellsNow = cellsOf(now);
    for (qsizetype i = cellsNow.size(); i-- > 0;) {
        const auto known = likeness(now.picture, cellsNow[i].box, before.picture, -moved);
        if (!known) continue;
        if (isSame(now.picture, cellsNow[i].box, before.picture, -moved)) break;
        ++changes.added;
        changes.begin = cellsNow[i].box.topLeft();
    }
    return changes;
}
