#include "resized_area.h"
#include <limits>
#include <numeric>
#include <span>

static const int enough = 6;   // looks at a window that was resized
static const int blurred = 2;  // pixels at the edges of bars

QRect contentOf(const QImage &window) {
    const int black = 8;
    const QImage picture = window.convertToFormat(QImage::Format_Grayscale8);
    const int width = picture.width(), height = picture.height();
    std::vector<int> columns(width), rows(height);  // the number of visible pixels
    for (int y = 0; y < height; ++y) {
        const uchar *row = picture.constScanLine(y);
        for (int x = 0; x < width; ++x)
            if (row[x] > black) ++columns[x], ++rows[y];
    }
    const auto edgesOf = [](const std::vector<int> &lines, int length) {
        const auto isVisible = [=](int pixels) { return 2 * pixels > length; };
        return std::pair(std::ranges::find_if(lines, isVisible) - lines.begin(),
            std::find_if(lines.rbegin(), lines.rend(), isVisible) - lines.rbegin());
    };
    const auto [left, right] = edgesOf(columns, height);
    const auto [top, bottom] = edgesOf(rows, width);
    if (left == width || top == height) return {};
    const auto barOf = [](auto before, auto after) {
        return std::abs(before - after) <= blurred ? int(std::max(before, after)) : 0;
    };
    const int beside = barOf(left, right), above = barOf(top, bottom);
    return beside && above ? window.rect() : window.rect().adjusted(beside, above, -beside, -above);
}

void ResizedArea::choose(const QRect &chosen, QSize original, const QRect &content) {
    if (chosen == chosen_ && original == original_) return;
    *this = {};
    chosen_ = chosen;
    original_ = size_ = original;
    content_ = content;
    if (content.isEmpty()) looks_ = enough;
}

QRect ResizedArea::placeIn(QSize window) const {
    const QRect whole({}, window), place = placeOf(chosen_, window, layout()) & whole;
    return place.isEmpty() ? placeOf(chosen_, window, {Layout::Stretched}) & whole : place;
}

QRect ResizedArea::placeOf(const QRect &part, QSize window, const Layout &layout) const {
    const bool hasContent = layout.scale == Layout::Fitted && !content_.isEmpty();
    const QRect before = hasContent ? content_ : QRect({}, original_);
    double across = double(window.width()) / before.width(),
           down = double(window.height()) / before.height();
    if (layout.scale == Layout::Fitted) across = down = std::min(across, down);
    if (layout.scale == Layout::Kept) across = down = 1;
    if (layout.scale == Layout::Widened) down = 1;
    const double left = layout.x * (window.width() - across * before.width()),
                 top = layout.y * (window.height() - down * before.height());
    return {qRound(left + (part.x() - before.x()) * across),
        qRound(top + (part.y() - before.y()) * down), qRound(part.width() * across),
        qRound(part.height() * down)};
}

static constexpr int plain = 128;

/// Only what varies along the rows, as letters do. The lines and colors of a text box don't tell
/// where its text is.
static QImage lettersIn(const QImage &picture, QSize size) {
    QImage letters = picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                         .convertToFormat(QImage::Format_Grayscale8);
    for (int y = 0; y < letters.height(); ++y) {
        const std::span row(letters.scanLine(y), size_t(letters.width()));
        const int mean = std::accumulate(row.begin(), row.end(), 0) / letters.width();
        for (uchar &pixel : row) pixel = uchar(plain + (pixel - mean) / 2);
    }
    return letters;
}

static constexpr double unlike = std::numeric_limits<double>::infinity();

/// The mean difference of the pixels.
static double differenceOf(const QImage &a, const QImage &b) {
    if (b.isNull()) return unlike;
    double sum = 0;
    for (int y = 0; y < a.height(); ++y) {
        const uchar *one = a.constScanLine(y), *other = b.constScanLine(y);
        for (int x = 0; x < a.width(); ++x) sum += std::abs(one[x] - other[x]);
    }
    return sum / a.width() / a.height();
}

/// The same for how many letters are in each row, wherever they are in it.
static double differenceOfRows(const QImage &a, const QImage &b) {
    if (b.isNull()) return unlike;
    const auto amountIn = [](const QImage &letters, int y) {
        const uchar *row = letters.constScanLine(y);
        return std::accumulate(row, row + letters.width(), 0,
            [](int sum, uchar pixel) { return sum + std::abs(pixel - plain); });
    };
    double sum = 0;
    for (int y = 0; y < a.height(); ++y) sum += std::abs(amountIn(a, y) - amountIn(b, y));
    return sum / a.width() / a.height();
}

void ResizedArea::follow(const QImage &window) {
    if (looks_ == 0) before_ = found_;
    if (std::exchange(size_, window.size()) != window.size()) looks_ = enough;
    const QRect seen = contentOf(window);
    if (!seen.isEmpty()) --looks_;
    if (size_ == original_) content_ |= seen;
    const auto fitted = [&](const QRect &part) {
        return placeOf(part, size_, {Layout::Fitted})
            .adjusted(-blurred, -blurred, blurred, blurred);
    };
    const QRect original({}, original_);
    // in a window of the same shape, the bars are the same too
    if (!seen.isEmpty() && !fitted(original).contains(window.rect())) {
        hasBars_ = fitted(content_.isEmpty() ? original : content_).contains(seen);
        if (hasBars_) found_.reset(), before_.reset();
    }
    // at its first size, the area is in the same place in each layout
    if (size_ == original_) found_ = before_;
    else if (!picture_.isNull()) findLetters(window);
}

/// Keeps the layout in doubt, as when the game shows another line meanwhile. But what the looks
/// before have found may be the old picture, which still stood somewhere in the window.
void ResizedArea::findLetters(const QImage &window) {
    const std::optional<Layout> latest = std::exchange(found_, before_);
    const QImage before = lettersIn(picture_, (picture_.size() / 2).expandedTo({1, 1}));
    QImage none = before.copy();
    none.fill(plain);
    const auto lettersAt = [&](const Layout &layout) {
        const QRect place = placeOf(chosen_, size_, layout);
        const bool isWidened = layout.scale == Layout::Widened;
        if (place.isEmpty() || !window.rect().contains(place) ||
            (isWidened && place.height() != picture_.height()))
            return QImage();
        return lettersIn(window.copy(place), isWidened ? place.size() / 2 : before.size());
    };
    const auto rowsAt = [&](const Layout &layout) {
        return differenceOfRows(before, lettersAt(layout));
    };
    const auto differenceAt = [&](const Layout &layout) {
        return layout.scale == Layout::Widened ? rowsAt(layout)
                                               : differenceOf(before, lettersAt(layout));
    };
    const double most = std::min(differenceAt(layout()) / 2, differenceOf(before, none) / 3);
    double least = most;
    const auto compare = [&](const Layout &layout) {
        const double difference = differenceAt(layout);
        if (difference < least) found_ = layout, least = difference;
    };
    compare({Layout::Stretched});
    compare({Layout::Fitted});
    for (const double x : {0., 0.5, 1.})
        for (const double y : {0., 0.5, 1.}) compare({Layout::Kept, x, y});
    if (least < most) return;
    const double rows = rowsAt(layout());
    least = std::min(least, rows / 2);  // another line may have about as many letters in each row
    for (const double y : {0., 0.5, 1.}) compare({Layout::Widened, 0, y});
    // the rows of another line are where those before were
    if (found_ == before_ && latest && rowsAt(*latest) <= rows) found_ = latest;
}

/// A part of an area, of which the rest lies outside of the window, can't be compared.
void ResizedArea::remember(const QImage &picture) {
    if (looks_ > 0 && size_ != original_) return;
    picture_ = picture.size() == placeOf(chosen_, size_, layout()).size() ? picture : QImage();
}
