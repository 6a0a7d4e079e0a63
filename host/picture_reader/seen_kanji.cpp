#include "seen_kanji.h"
#include "core/japanese.h"
#include "ink_runs.h"
#include "letter_shapes.h"
#include "line_strip.h"
#include "unknown_kanji.h"

namespace {

/// A part of a strip that may be a letter.
struct Part {
    int left, right;  // in the strip
    Shape shape;
    LetterShapes::Match likeliest;

    bool isWide() const { return std::min(shape.width, shape.height) > 0.6f; }
    /// Of taking it for a letter that it is as similar to: the half of one says less than a whole.
    double worth(double alike) const { return (right - left) * (alike - 0.3); }
};

/// Separates the strip where there is the least ink. A letter may consist of several pieces.
Runs piecesOf(const QImage &strip) {
    const int letter = strip.height() - 2 * stripBorder, around = std::max(2, letter / 12),
              noise = letter * 255 / 40;
    std::vector<int> ink(size_t(strip.width()), -noise);
    for (int y = 0; y < strip.height(); ++y)
        for (int x = 0; x < strip.width(); ++x) ink[size_t(x)] += 255 - strip.constScanLine(y)[x];
    for (int &column : ink) column = std::max(0, column);
    Runs pieces;
    int from = 0;
    const auto endPiece = [&](int end, int next) {
        if (end > from) pieces.push_back({from, end});
        from = next;
    };
    for (int x = 0; x < strip.width(); ++x) {
        const auto here = ink.begin() + x, left = here - std::min(x, around),
                   right = here + std::min(strip.width() - x, around + 1);
        if (*here > letter * 255 / 4 || *here > *std::min_element(left, right)) continue;
        const int end = int(
            std::find_if(here, ink.end(), [&](int other) { return other != *here; }) - ink.begin());
        const int middle = (x + end) / 2;
        if (*here == 0) endPiece(x, end);
        else endPiece(middle, middle);
        x = end - 1;
    }
    endPiece(strip.width(), 0);
    return pieces;
}

/// Turns the letters of a column upright.
Ink inkOf(const QImage &strip, int left, int right, bool column) {
    const int width = right - left, height = strip.height();
    Ink ink{column ? height : width, column ? width : height, {}};
    for (int y = 0; y < ink.height; ++y)
        for (int x = 0; x < ink.width; ++x) {
            const uchar light = column ? strip.constScanLine(height - 1 - x)[left + y]
                                       : strip.constScanLine(y)[left + x];
            ink.dark.push_back(1 - float(light) / 255);
        }
    return ink;
}

class SeenLetters {
public:
    /// `text` is what was read there.
    SeenLetters(const QImage &strip, bool column, const QString &text);
    /// Those that look most like letters, side by side.
    std::vector<Part> row;
    /// The most that this letter is worth there. The part may be only a half of it.
    double worthOf(QChar letter, const Part &part) const {
        double most = 0;
        for (const Part &other : all_) {
            const int shared = std::min(part.right, other.right) - std::max(part.left, other.left);
            if (2 * shared > part.right - part.left)
                most = std::max(
                    most, other.worth(LetterShapes::all().likenessTo(letter, other.shape)));
        }
        return most;
    }

private:
    std::vector<Part> all_;
};

/// All parts without those that reach into a letter that was read and is there, since comparing
/// parts with all letters takes long.
std::vector<Part> possibleLetters(std::vector<Part> parts, const QString &text) {
    constexpr double clear = 0.85;
    for (Part &part : parts)
        for (const QChar letter : text)
            part.likeliest.alike =
                std::max(part.likeliest.alike, LetterShapes::all().likenessTo(letter, part.shape));
    std::vector<Part> possible;
    std::ranges::copy_if(parts, std::back_inserter(possible), [&](const Part &part) {
        return std::ranges::none_of(parts, [&](const Part &letter) {
            return letter.isWide() && letter.likeliest.alike > clear &&
                letter.likeliest.alike > part.likeliest.alike && part.left < letter.right &&
                letter.left < part.right;
        });
    });
    return possible;
}

SeenLetters::SeenLetters(const QImage &strip, bool column, const QString &text) {
    const double letter = strip.height() - 2 * stripBorder, longest = 1.2 * letter;
    const Runs pieces = piecesOf(strip);
    for (auto last = pieces.begin(); last != pieces.end(); ++last)
        for (auto first = last; last->to - first->from < longest; --first) {
            all_.push_back({first->from, last->to,
                shapeOf(inkOf(strip, first->from, last->to, column), letter), {}});
            if (first == pieces.begin()) break;
        }
    struct Best {
        double score = 0;
        const Part *last = nullptr;
    };
    std::vector<Best> best(size_t(strip.width()) + 1);  // of the letters up to each column
    std::vector<Part> parts = possibleLetters(all_, text);
    auto part = parts.begin();
    for (size_t end = 1; end < best.size(); ++end) {
        best[end] = {best[end - 1].score};
        for (; part != parts.end() && part->right == int(end); ++part) {
            part->likeliest = LetterShapes::all().find(part->shape);
            const double score =
                best[size_t(part->left)].score + part->worth(part->likeliest.alike);
            if (score > best[end].score) best[end] = {score, &*part};
        }
    }
    for (size_t end = best.size() - 1; end > 0;) {
        const Part *last = best[end].last;
        if (last) row.push_back(*last);
        end = last ? size_t(last->left) : end - 1;
    }
    std::ranges::reverse(row);
}

/// Finds each letter of the text among the seen ones. -1 for those that aren't there.
std::vector<int> placesOf(const QString &text, const std::vector<Part> &seen) {
    const size_t letters = size_t(text.size()), width = seen.size() + 1;
    std::vector<double> costs((letters + 1) * width);
    const auto cost = [&](size_t i, size_t j) -> double & { return costs[i * width + j]; };
    const auto costOfBoth = [&](size_t i, size_t j) {
        const QChar letter = text[qsizetype(i) - 1], other = seen[j - 1].likeliest.letter;
        return cost(i - 1, j - 1) +
            (letter == other                            ? 0
                    : isKanji(letter) == isKanji(other) ? 0.9
                                                        : 1.2);
    };
    for (size_t i = 0; i <= letters; ++i)
        for (size_t j = 0; j < width; ++j)
            cost(i, j) = i && j
                ? std::min({costOfBoth(i, j), cost(i - 1, j) + 1, cost(i, j - 1) + 1})
                : double(i + j);
    std::vector<int> places(letters, -1);
    for (size_t i = letters, j = seen.size(); i && j;) {
        if (cost(i, j) == costOfBoth(i, j)) places[--i] = int(--j);
        else if (cost(i, j) == cost(i - 1, j) + 1) --i;
        else --j;
    }
    return places;
}

bool isUnknown(QChar letter) {
    static const QSet<QChar> all = [] {
        const QString letters(unknownKanji);
        return QSet<QChar>(letters.begin(), letters.end());
    }();
    return all.contains(letter);
}

/// Compares what was read with what is seen.
class Correction {
public:
    Correction(const OcrLine &line, const SeenLetters &seen)
        : line_(line), seen_(seen), places_(placesOf(line.text, seen.row)) {}

    OcrLine corrected() {
        OcrLine line = line_;
        line.text.clear();
        size_t next = 0;  // in the row
        for (qsizetype i = 0; i < line_.text.size(); ++i) {
            const QChar read = line_.text[i];
            if (const Part *part = partOf(i)) {
                for (; &seen_.row[next] != part; ++next) line.text += lost(seen_.row[next]);
                ++next;
                line.text += isMisread(i) ? part->likeliest.letter : read;
                countIfSure(*part, line.text.back());
                if (isUnlike(line.text.back(), *part)) line.unclear += read;
            } else if (!isKanji(read) || !(isMisread(i - 1) || isMisread(i + 1))) {
                line.text += read;  // otherwise two letters were read of one
            }
        }
        for (; next < seen_.row.size(); ++next) line.text += lost(seen_.row[next]);
        const double letters = double(std::max<qsizetype>(1, line.text.size()));
        line.confidence = std::max(line.confidence, sure_ / letters);
        return line;
    }

private:
    const Part *partOf(qsizetype i) const {
        const int place = i < 0 || i >= std::ssize(places_) ? -1 : places_[size_t(i)];
        return place < 0 ? nullptr : &seen_.row[size_t(place)];
    }
    /// Whether its place has rather another kanji. Those that Tesseract lacks need less proof.
    bool isMisread(qsizetype i) const {
        const Part *part = partOf(i);
        if (!part || !part->isWide()) return false;
        const QChar read = line_.text[i];
        const auto &[letter, alike] = part->likeliest;
        const bool isLacking = isUnknown(letter);
        return isKanji(read) && isKanji(letter) && read != letter &&
            alike > (isLacking ? 0.68 : 0.75) &&
            part->worth(alike - (isLacking ? 0.03 : 0.12)) > seen_.worthOf(read, *part);
    }
    /// Whether it is doubtful, since nothing there looks like this kanji, nor clearly like another.
    bool isUnlike(QChar letter, const Part &part) const {
        return isKanji(letter) && seen_.worthOf(letter, part) < part.worth(0.4);
    }
    /// What Tesseract has left out there.
    QString lost(const Part &part) {
        if (!part.isWide() || part.likeliest.alike < 0.7 || !isUnknown(part.likeliest.letter))
            return {};
        countIfSure(part, part.likeliest.letter);
        return part.likeliest.letter;
    }
    void countIfSure(const Part &part, QChar letter) {
        const double clear = 0.8;
        if (part.isWide() && part.likeliest.letter == letter && part.likeliest.alike > clear)
            sure_ += part.likeliest.alike;
    }

    const OcrLine &line_;
    const SeenLetters &seen_;
    const std::vector<int> places_;
    double sure_ = 0;  // for how many letters
};

}  // namespace

OcrLine withSeenKanji(const OcrLine &line, const QImage &strip) {
    return Correction(line, SeenLetters(strip, line.column, line.text)).corrected();
}
