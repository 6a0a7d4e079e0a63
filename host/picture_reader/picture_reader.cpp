#include "picture_reader.h"
#include "check_boxes.h"
#include "emoji.h"
#include "letter_shapes.h"
#include "line_detector.h"
#include "line_recognizer.h"
#include "line_strip.h"
#include "reading_order.h"
#include "seen_kanji.h"
#include "separated_lines.h"
#include "short_lines.h"
#include "signs.h"
#include "similar_letters.h"
#include "squares.h"
#include "table_cells.h"
#include "whole_letters.h"
#include <QPainter>
#include <QRegularExpression>
#include <atomic>
#include <future>
#include <numeric>
#include <ranges>

extern "C" void omp_set_max_active_levels(int);

namespace {

constexpr int threads = 4;
constexpr double legible = 0.5;  // lowest confidence
constexpr double clearMeaning = 0.9;

/// Runs `work` for each index below `count` on all threads, until `isOver` returns true.
void parallelFor(size_t count, const std::function<bool()> &isOver,
    const std::function<void(size_t index, int thread)> &work) {
    std::atomic<size_t> next = 0;
    std::array<std::future<void>, threads> tasks;
    for (int thread = 0; thread < threads; ++thread) {
        tasks[thread] = std::async(std::launch::async, [&, thread] {
            // disables the threads of Tesseract, which would only compete with these
            omp_set_max_active_levels(0);
            for (size_t index; (index = next++) < count && !isOver();) work(index, thread);
        });
    }
    for (auto &task : tasks) task.get();
}

/// Whether what isn't transparent is light on average.
bool isLight(const QImage &transparent) {
    const QImage picture = transparent.convertToFormat(QImage::Format_ARGB32);
    qint64 light = 0, visible = 0;
    for (int y = 0; y < picture.height(); ++y) {
        const auto *row = reinterpret_cast<const QRgb *>(picture.constScanLine(y));
        for (int x = 0; x < picture.width(); ++x) {
            light += qint64(qGray(row[x])) * qAlpha(row[x]);
            visible += qAlpha(row[x]);
        }
    }
    return light > 128 * visible;
}

/// Gives transparent text a background that it stands out from.
QImage withBackground(const QImage &transparent) {
    QImage picture(transparent.size(), QImage::Format_RGB32);
    picture.fill(isLight(transparent) ? Qt::black : Qt::white);
    QPainter(&picture).drawImage(0, 0, transparent);
    return picture;
}

/// The number of edges before each column.
std::vector<int> edgesIn(const QImage &grey) {
    std::vector<int> edges(grey.width());
    for (int y = 0; y < grey.height(); ++y) {
        const uchar *row = grey.constScanLine(y);
        for (int x = 1; x < grey.width(); ++x) edges[x] += std::abs(row[x] - row[x - 1]) > 48;
    }
    return edges;
}

/// Where pixel art of this pixel size begins, and the number of edges that fit.
std::pair<int, int> startOfPixels(const std::vector<int> &edges, int size) {
    std::vector<int> inStep(size);
    for (size_t x = 0; x < edges.size(); ++x) inStep[x % size] += edges[x];
    const auto most = std::ranges::max_element(inStep);
    return {int(most - inStep.begin()), *most};
}

/// The pixel size of enlarged pixel art, such as the text of old games: all edges are at multiples
/// of it. 1 for other images.
int pixelSizeOf(const std::vector<int> &edges) {
    const int all = std::accumulate(edges.begin(), edges.end(), 0);
    // too few edges, such as those of a single frame
    if (std::ssize(edges) - std::ranges::count(edges, 0) < 12) return 1;
    for (int size = 6; size > 1; --size)
        if (startOfPixels(edges, size).second > 0.95 * all) return size;
    return 1;
}

/// Doubles pixel art and fills the corners of its slanted strokes (Scale2x).
QImage doubled(const QImage &art) {
    QImage large(art.size() * 2, QImage::Format_RGB32);
    const auto at = [&](int x, int y) {
        return art.pixel(std::clamp(x, 0, art.width() - 1), std::clamp(y, 0, art.height() - 1));
    };
    for (int y = 0; y < large.height(); ++y) {
        auto *row = reinterpret_cast<QRgb *>(large.scanLine(y));
        for (int x = 0; x < large.width(); ++x) {
            const int i = x / 2, j = y / 2, right = x % 2 * 2 - 1, down = y % 2 * 2 - 1;
            const QRgb beside = at(i + right, j), above = at(i, j + down);
            const bool isCorner =
                beside == above && beside != at(i - right, j) && above != at(i, j - down);
            row[x] = isCorner ? beside : at(i, j);
        }
    }
    return large;
}

/// Smooths pixel art and makes its text dark, since the models were trained with such text.
QImage smoothed(const QImage &picture) {
    const QImage grey = picture.convertToFormat(QImage::Format_Grayscale8);
    const std::vector<int> edges = edgesIn(grey);
    const int size = pixelSizeOf(edges);
    if (size == 1) return picture;
    const QImage columns = grey.transformed(QTransform().rotate(90)).mirrored(true, false);
    const int left = startOfPixels(edges, size).first,
              top = startOfPixels(edgesIn(columns), size).first;
    const QSize pixels((picture.width() - left) / size, (picture.height() - top) / size);
    if (pixels.isEmpty()) return picture;
    QImage smooth = picture;
    const QRect whole(QPoint(left, top), pixels * size);
    const QImage art = picture.copy(whole).scaled(pixels);
    QPainter(&smooth).drawImage(whole.topLeft(),
        doubled(art).scaled(whole.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    if (!isLight(smooth)) smooth.invertPixels();
    return smooth;
}

/// Recognizes a line again at other sizes and returns the majority, since hallucinated characters
/// differ each time.
OcrLine confirmed(
    const OcrLine &first, TextLineRecognizer &reader, const QImage &grey, const LineBox &line) {
    const OcrLine second = reader.read(drawStrip(grey, line, 40), line.column);
    if (second.text == first.text) return first;
    const OcrLine third = reader.read(drawStrip(grey, line, 36), line.column, false, true);
    if (third.text == first.text) return first;
    if (third.text == second.text) return second;
    return std::ranges::max({first, second, third}, {}, &OcrLine::leastSure);
}

/// Tesseract takes only a part of some short words for text, such as of the name 猫. `allText`
/// suits rows better.
OcrLine readShort(TextLineRecognizer &reader, const QImage &strip, bool column, bool allTextFirst) {
    const double clear = allTextFirst ? 0.9 : 0.75;
    const OcrLine first = reader.read(strip, column, false, allTextFirst);
    if (first.confidence >= clear) return first;
    const OcrLine second = reader.read(strip, column, false, !allTextFirst);
    return !allTextFirst || second.confidence > first.confidence ? second : first;
}

/// What is read of a few letters depends on their size. Reads them in others until a text has far
/// more confidence than the rest. In another script, each size has a text of its own.
OcrLine elected(
    const OcrLine &first, TextLineRecognizer &reader, const QImage &grey, const LineBox &line) {
    struct Candidate {
        OcrLine surest;
        double votes = 0;
    };
    std::vector<Candidate> candidates{{first, first.confidence}};
    for (const auto &[height, allText] :
        {std::pair(40, false), {36, true}, {36, false}, {40, true}, {28, false}, {44, true}}) {
        const OcrLine next =
            reader.read(drawStrip(grey, line, height), line.column, false, allText);
        auto same = std::ranges::find(
            candidates, next.text, [](const Candidate &each) { return each.surest.text; });
        if (same == candidates.end()) same = candidates.insert(same, {next});
        same->votes += next.confidence;
        if (next.confidence > same->surest.confidence) same->surest = next;
        std::ranges::sort(candidates, std::greater(), &Candidate::votes);
        const double enough = 1.6;
        const bool isClose = candidates.size() > 1 && candidates[1].votes > candidates[0].votes / 2;
        if (candidates[0].votes > enough && !isClose) break;
    }
    const auto &[surest, votes] = candidates[0];
    return votes > surest.confidence ? surest : first;
}

/// A single kanji is read with little confidence, such as 卵 on a receipt or the name 遥. What is
/// only scenery differs each time.
OcrLine confirmedLetter(
    const OcrLine &letter, TextLineRecognizer &reader, const QImage &grey, const LineBox &line) {
    const bool isKanji = letter.text.size() == 1 && letter.text[0].script() == QChar::Script_Han;
    if (!isKanji || letter.confidence >= legible) return letter;
    const OcrLine other = elected(letter, reader, grey, line);
    return other.text.size() == 1 ? other : letter;
}

/// Tries several ways to extract the line, until the confidence is sufficient.
OcrLine readLine(TextLineRecognizer &reader, const QImage &colours, const QImage &grey,
    const LineBox &line, bool includeUnlikely) {
    constexpr double clear = 0.88, certain = 0.94;
    QImage strip = drawStrip(grey, line, 44);
    if (includeUnlikely) return reader.read(strip, line.column, true);
    const bool isShort = line.length < 5 * line.height;
    // 口 is only told from 日 in a large strip
    const bool mayShrink =
        !line.column && line.length < 8 * line.height && squaresIn(strip).empty();
    if (isShort && mayShrink) strip = drawStrip(grey, line, 32);
    OcrLine best = isShort ? readShort(reader, strip, line.column, mayShrink)
                           : reader.read(strip, line.column);
    // further attempts would rather find characters in the scenery
    if (line.length < 1.5 * line.height) return confirmedLetter(best, reader, grey, line);
    if (mayShrink && best.confidence < certain) best = elected(best, reader, grey, line);
    if (best.isSure()) return best;
    if (best.confidence >= clear) return confirmed(best, reader, grey, line);
    const auto orElse = [&](const OcrLine &other) {
        if (other.confidence > best.confidence) best = other;
        return best.confidence >= clear;
    };
    if (orElse(reader.read(drawStrip(grey, line, 36), line.column, false, true))) return best;
    for (const QImage &strip : drawColours(colours, line))
        if (orElse(reader.read(strip, line.column))) break;
    return best;
}

/// Letters that many attempts lack are unclear, however sure the last one was.
OcrLine withDisputedLetters(OcrLine line, const QStringList &attempts) {
    for (const QChar letter : line.text) {
        const auto agreeing = std::ranges::count_if(
            attempts, [&](const QString &text) { return text.contains(letter); });
        if (3 * agreeing < 2 * attempts.size()) line.unclear += letter;
    }
    return line;
}

/// A question mark at the end may look like a 2.
OcrLine withQuestionMark(
    OcrLine read, TextLineRecognizer &reader, const QImage &grey, const LineBox &line) {
    static const QRegularExpression two("(?<=[ぁ-ん]) ?2$");
    if (!read.text.contains(two)) return read;
    const OcrLine again = reader.read(drawStrip(grey, line, 44), line.column, true);
    const bool mayAsk = std::ranges::any_of(again.others + QStringList{again.text},
        [](const QString &text) { return text.endsWith(u'?'); });
    if (mayAsk) read.text.replace(two, "?");
    return read;
}

/// In a cry such as えっ, no other letter tells how large つ would be.
OcrLine withSmallLetter(OcrLine read, const QImage &grey, const LineBox &line) {
    static const QRegularExpression cry("^([ぁ-ん])\\.?(つ|っつっ?)(?!\\p{L})");
    if (!line.column && read.text.contains(cry) && endsInSmallLetter(grey, line))
        read.text.replace(cry, "\\1っ");
    return read;
}

/// Joins the parts of a line with the signs between them.
OcrLine joined(const std::vector<OcrLine> &parts, const QString &signs) {
    if (parts.size() == 1) return parts[0];
    OcrLine line;
    double sure = 0, letters = 0;
    for (const OcrLine &part : parts) {
        if (&part != &parts.front()) line.text += signs[&part - &parts.front() - 1];
        line.text += part.text;
        letters += double(part.text.size());
        line.unclear += part.unclear;
        line.leastSure = std::min(line.leastSure, part.leastSure);
        sure += part.confidence * double(part.text.size());
    }
    line.confidence = sure / std::max(1.0, letters);
    return line;
}

/// Reads a line whose signs are told by their shape.
OcrLine readParts(
    TextLineRecognizer &reader, const QImage &colours, const QImage &grey, const LineBox &line) {
    const Signs signs = signsIn(grey, line);
    std::vector<OcrLine> parts;
    for (const LineBox &part : signs.letters) {
        reader.takeAttempts();
        OcrLine read = readLine(reader, colours, grey, part, false);
        read = withDisputedLetters(read, reader.takeAttempts());
        read.column = part.column;
        read = withSeenKanji(read, drawStrip(grey, part, 44));
        parts.push_back(withSmallLetter(withQuestionMark(read, reader, grey, part), grey, part));
    }
    OcrLine read = parts.empty() ? OcrLine{.confidence = 1} : joined(parts, signs.between);
    if (!read.text.isEmpty() || signs.letters.empty())
        read.text = signs.before + read.text + signs.after;
    return read;
}

/// A short word is taken for dark letters unless these are illegible.
OcrLine readWithSigns(
    TextLineRecognizer &reader, const QImage &colours, const QImage &grey, const LineBox &line) {
    const OcrLine dark = readParts(reader, colours, grey, line);
    if (dark.confidence >= legible) return dark;
    LineBox outlined = line;
    outlined.outlined = true;
    if (drawStrip(grey, outlined, 44) == drawStrip(grey, line, 44)) return dark;
    const OcrLine light = readParts(reader, colours, grey, outlined);
    return light.confidence > dark.confidence ? light : dark;
}

/// Reads a row again that has Latin letters, at another size if it isn't clear. The Japanese model
/// takes "nose" for 「1OSe.
bool readEnglish(
    TextLineRecognizer &reader, const QImage &grey, const LineBox &row, OcrLine &japanese) {
    static const QRegularExpression latin("[A-Za-z]");
    if (!japanese.text.contains(latin)) return false;
    OcrLine read = reader.readEnglish(drawStrip(grey, row, 44));
    if (read.confidence < clearMeaning) read = reader.readEnglish(drawStrip(grey, row, 28));
    if (read.confidence < clearMeaning) return false;
    japanese.text = read.text;
    japanese.confidence = read.confidence;
    japanese.unclear.clear();
    return true;
}

/// Reads a row as Korean, at another size if it isn't clear. The clearest text comes first.
std::vector<KoreanText> readKorean(
    TextLineRecognizer &reader, const QImage &grey, const LineBox &row) {
    std::vector<KoreanText> read{reader.readKorean(drawStrip(grey, row, 44))};
    if (read[0].confidence < clearMeaning)
        read.push_back(reader.readKorean(drawStrip(grey, row, 28)));
    std::ranges::sort(read, std::greater(), &KoreanText::confidence);
    return read;
}

/// Whether a bracket that opens in a text also closes there.
bool closesBrackets(const QString &text) {
    return text.count(u'(') == text.count(u')') && text.count(u'[') <= text.count(u']');
}

/// Reads the parts of a row, such as 学校(がっこう) 학교. `leastSure` is that of the parts.
OcrLine readBilingual(
    TextLineRecognizer &reader, const QImage &colours, const QImage &grey, BilingualRow parts) {
    OcrLine read = readWithSigns(reader, colours, grey, parts.japanese);
    fitToText(grey, parts.korean);
    KoreanText meaning = readKorean(reader, grey, parts.korean)[0];
    if (read.text.endsWith(u'(')) {
        read.text.chop(1);
        meaning.text.prepend(u'(');
    }
    if (read.text.isEmpty() || !closesBrackets(read.text)) return {.leastSure = 0};
    const auto letters = double(read.text.size()), others = double(meaning.text.size());
    read.leastSure = std::min(read.confidence, meaning.confidence);
    read.confidence =
        (letters * read.confidence + others * meaning.confidence) / (letters + others);
    read.text =
        parts.isKoreanFirst ? meaning.text + '\t' + read.text : read.text + '\t' + meaning.text;
    return read;
}

/// Reads a row that may be Korean. If only a part of it is, `japanese` gets the whole text.
KoreanText readMeaning(TextLineRecognizer &reader, const QImage &colours, const QImage &grey,
    const LineBox &row, OcrLine &japanese) {
    const std::vector<KoreanText> read = readKorean(reader, grey, row);
    const KoreanText &all = read[0];
    if (all.confidence >= clearMeaning) return all;
    OcrLine best{.leastSure = 0.4};
    for (const BilingualRow &parts : separateLanguages(row, read)) {
        const OcrLine both = readBilingual(reader, colours, grey, parts);
        if (both.leastSure > best.leastSure) best = both;
        if (best.leastSure >= clearMeaning) break;
    }
    if (best.confidence <= std::max(japanese.confidence, all.confidence)) return all;
    japanese.text = best.text;
    japanese.confidence = best.confidence;
    japanese.unclear = best.unclear;
    return {};
}

/// Whether clear text goes on behind it in the same row, as in games with gaps between the words.
/// Before the meaning of a word, there may be only space that was taken for text.
bool belongsToRow(const OcrLine &part, const std::vector<OcrLine> &lines) {
    static const QRegularExpression japanese("[ぁ-ヺ\\p{Han}]");
    const double height = part.box.height();
    return !part.column && part.box.width() > 2 * height &&
        std::ranges::any_of(lines, [&](const OcrLine &next) {
            const double gap = next.box.left() - part.box.right();
            return next.confidence >= legible && next.text.contains(japanese) && gap > 0 &&
                gap < 1.5 * height &&
                std::abs(next.box.center().y() - part.box.center().y()) < height / 4 &&
                std::abs(next.box.height() - height) < height / 4;
        });
}

/// Whether a word has its meaning beside it, so that it needn't be as legible: 霧 fog.
bool hasMeaning(const OcrLine &word, const std::vector<OcrLine> &lines) {
    static const QRegularExpression kanji("^\\p{Han}+$"), meaning("\\p{Hangul}|[A-Za-z]{3}");
    constexpr double enough = 0.4;
    return word.confidence >= enough && word.text.contains(kanji) &&
        std::ranges::any_of(lines, [&](const OcrLine &next) {
            return next.confidence >= clearMeaning && next.text.contains(meaning) &&
                next.box.left() > word.box.right() &&
                std::abs(next.box.center().y() - word.box.center().y()) < word.box.height() / 2;
        });
}

/// The first row that is clear decides, so that upright pictures take hardly any more time. Up to
/// three letters may seem clear upside down.
bool isUpsideDown(TextLineRecognizer &reader, const QImage &grey, std::vector<LineBox> lines) {
    constexpr double usualLength = 8, leastLength = 4, clear = 0.85;
    std::erase_if(
        lines, [](const LineBox &line) { return line.length < leastLength * line.height; });
    std::ranges::sort(lines, {},
        [](const LineBox &line) { return std::abs(line.length / line.height - usualLength); });
    lines.resize(std::min<size_t>(lines.size(), 3));
    for (const LineBox &line : lines) {
        const QImage strip = drawStrip(grey, line, 44);
        if (reader.read(strip, line.column).confidence >= clear) return false;
        if (reader.read(strip.mirrored(true, true), line.column).confidence >= clear) return true;
    }
    return false;
}

std::vector<LineBox> largeEnough(std::vector<LineBox> lines) {
    std::erase_if(lines, [](const LineBox &line) { return line.height < 6 || line.length <= 0; });
    return lines;
}

class Reader : public OcrEngine {
public:
    void prepare() override {
        parallelFor(
            threads + 1, [] { return false; },
            [&](size_t i, int) {
                if (i) readers_[i - 1].prepare();
                else LetterShapes::all();
            });
    }
    QList<OcrLine> read(
        const QImage &picture, const std::function<bool()> &isOver, OcrMode mode) override {
        return read(picture, isOver, mode, mode == OcrMode::WithMeanings);
    }

private:
    QList<OcrLine> read(const QImage &picture, const std::function<bool()> &isOver, OcrMode mode,
        bool mayBeUpsideDown) {
        const bool includeUnlikely = mode == OcrMode::Alternatives;
        const QImage colours =
            smoothed(picture.hasAlphaChannel() ? withBackground(picture)
                                               : picture.convertToFormat(QImage::Format_RGB32));
        const QImage grey = colours.convertToFormat(QImage::Format_Grayscale8);
        const auto fitted = [&](std::vector<LineBox> lines) {
            parallelFor(lines.size(), isOver, [&](size_t i, int) { fitToText(grey, lines[i]); });
            return lines;
        };
        std::vector<LineBox> boxes = finder_.find(colours, isOver);
        if (mode == OcrMode::WithMeanings) findMissedCells(colours, boxes, isOver);
        const std::vector<LineBox> found = withShortColumns(grey, withShortRows(grey, boxes));
        std::vector<LineBox> lines = largeEnough(fitted(found));
        lines = isVertical(lines) ? fitted(separateColumns(grey, found, lines))
                                  : separateRows(grey, lines);
        dropFurigana(lines);  // which aren't cells of a table
        lines = largeEnough(separateCells(grey, lines));
        bool turn = false;
        parallelFor(mayBeUpsideDown, isOver,
            [&](size_t, int thread) { turn = isUpsideDown(readers_[thread], grey, lines); });
        if (turn) return read(colours.mirrored(true, true), isOver, mode, false);
        std::vector<std::vector<LineBox>> parts(lines.size());
        const double usual = usualHeight(lines);
        parallelFor(lines.size(), isOver, [&](size_t i, int) {
            const LineBox row = withWholeLetters(grey, lines[i]);
            const bool mayHaveEmoji = mode == OcrMode::WithMeanings;
            for (const LineBox &part :
                mayHaveEmoji ? withoutEmoji(colours, row, usual) : std::vector{row})
                for (const LineBox &text : withoutCheckBoxes(grey, part)) parts[i].push_back(text);
        });
        lines.clear();
        for (const auto &row : parts) lines.insert(lines.end(), row.begin(), row.end());
        putInReadingOrder(lines);

        const size_t few = 3;
        for (TextLineRecognizer &reader : readers_) reader.isThorough = lines.size() <= few;
        std::vector<OcrLine> read(lines.size(), {.isUnread = true});
        std::vector<KoreanText> korean(lines.size());
        parallelFor(lines.size(), isOver, [&](size_t i, int thread) {
            read[i] = includeUnlikely ? readLine(readers_[thread], colours, grey, lines[i], true)
                                      : readWithSigns(readers_[thread], colours, grey, lines[i]);
            read[i].box = lines[i].area();
            read[i].column = lines[i].column;
            if (mode != OcrMode::WithMeanings || lines[i].column) return;
            if (!readEnglish(readers_[thread], grey, lines[i], read[i]) &&
                read[i].confidence < 0.93)
                korean[i] = readMeaning(readers_[thread], colours, grey, lines[i], read[i]);
        });
        replaceKorean(read, korean);
        // not text after all
        const std::vector<OcrLine> all = read;
        const auto unread =
            mode == OcrMode::WithMeanings ? std::ranges::count_if(all, &OcrLine::isUnread) : 0;
        std::erase_if(read, [&](const OcrLine &line) {
            return line.text.isEmpty() ||
                (!includeUnlikely && line.confidence < legible && !belongsToRow(line, all) &&
                    !hasMeaning(line, all));
        });
        for (size_t i = 1; i < read.size(); ++i)
            read[i].isRest = !read[i - 1].column && !read[i].column &&
                hasEmojiBetween(colours, read[i - 1].box, read[i].box);
        QString before;
        for (OcrLine &line : read) {
            line.text = withMeantLetters(line.text, before);
            for (QString &other : line.others) other = withMeantLetters(other, before);
            before = line.text;
        }
        read.insert(read.end(), unread, {.isUnread = true});
        return {read.begin(), read.end()};
    }

    /// Thin letters, such as those of ペン, are often missed in a list.
    void findMissedCells(const QImage &picture, std::vector<LineBox> &found,
        const std::function<bool()> &isOver) const {
        const std::vector<LineBox> missed = missedCells(found);
        std::vector<std::vector<LineBox>> cells(missed.size());
        parallelFor(missed.size(), isOver,
            [&](size_t i, int) { cells[i] = finder_.findCloser(picture, missed[i], isOver); });
        for (const LineBox &cell : cells | std::views::join) {
            const auto isWhole = [&](const LineBox &other) {
                return other.area().contains(cell.middle) && other.length >= cell.length;
            };
            if (std::ranges::any_of(found, isWhole)) continue;
            std::erase_if(
                found, [&](const LineBox &part) { return cell.area().contains(part.middle); });
            found.push_back(cell);
        }
    }

    const TextLineDetector finder_;
    TextLineRecognizer readers_[threads];
};

}  // namespace

extern "C" Q_DECL_EXPORT OcrEngine *createOcrEngine() { return new Reader; }
