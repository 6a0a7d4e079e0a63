#include "line_recognizer.h"
#include "core/japanese.h"
#include "line_strip.h"
#include "squares.h"
#include <QProcess>
#include <QRegularExpression>
#include <ranges>
#include <tesseract/resultiterator.h>

TextLineRecognizer::Engine::Engine(const char *language) {
    // for all engines
    [[maybe_unused]] static const bool silent =
        SetVariable("debug_file", qPrintable(QProcess::nullDevice()));
    if (Init(nullptr, language, tesseract::OEM_LSTM_ONLY))
        throw JapaneseUnavailable("Tesseract lacks the language " + std::string(language));
    SetVariable("tessedit_do_invert", "0");
}

QString TextLineRecognizer::Engine::read(const QImage &strip, tesseract::PageSegMode mode) {
    SetPageSegMode(mode);
    SetImage(strip.constBits(), strip.width(), strip.height(), 1, int(strip.bytesPerLine()));
    SetSourceResolution(300);
    return std::unique_ptr<char[]>(GetUTF8Text()).get();
}

TextLineRecognizer::Engine &TextLineRecognizer::engineFor(bool column) {
    std::unique_ptr<Engine> &engine = column ? columns_ : rows_;
    if (!engine) engine = std::make_unique<Engine>(column ? "jpn_vert" : "jpn");
    return *engine;
}

constexpr QChar wideBlank = u'　';

/// Removes the spaces that Tesseract inserts between Japanese characters, and between single
/// digits. A wide one is real.
static QString joined(const QString &text) {
    static const QRegularExpression blanks(
        "(?<=[\\x{3000}-\\x{9FFF}!?])\\s+(?=[\\x{3000}-\\x{9FFF}!?])|(?<=\\b[0-9]) (?=[0-9]\\b)");
    QStringList words = text.split(wideBlank);
    for (QString &word : words) word = plainLetters(word).simplified().remove(blanks);
    return words.join(' ').simplified();
}

static QString letterAt(const tesseract::ResultIterator &place) {
    return std::unique_ptr<char[]>(place.GetUTF8Text(tesseract::RIL_SYMBOL)).get();
}

static double middleAt(const tesseract::ResultIterator &place) {
    int left = 0, top = 0, right = 0, bottom = 0;
    place.BoundingBox(tesseract::RIL_SYMBOL, &left, &top, &right, &bottom);
    return (left + right) / 2.0;
}

/// Alternative texts, each with one character replaced by its second choice, beginning with the
/// least confident character; then by its third choice.
static QStringList othersOf(tesseract::TessBaseAPI &engine) {
    struct Other {
        int rank;
        float sure;  // confidence of the first choice
        qsizetype place;
        QString letter;
    };
    const float certain = 98;
    const qsizetype most = 4;
    QStringList line, texts;
    std::vector<Other> others;
    const std::unique_ptr<tesseract::ResultIterator> at(engine.GetIterator());
    // there may be an iterator, but no text
    for (bool more = at && !at->Empty(tesseract::RIL_SYMBOL); more;
        more = at->Next(tesseract::RIL_SYMBOL)) {
        const QString blank = at->IsAtBeginningOf(tesseract::RIL_WORD) ? " " : "";
        const float sure = at->Confidence(tesseract::RIL_SYMBOL);
        tesseract::ChoiceIterator choice(*at);
        for (int rank = 0; sure < certain && rank < most; ++rank) {
            others.push_back({rank, sure, line.size(), blank + choice.GetUTF8Text()});
            if (!choice.Next()) break;
        }
        line += blank + letterAt(*at);
    }
    std::ranges::sort(others, {},
        [](const Other &other) { return std::tuple(other.rank, other.sure, other.place); });
    for (const Other &other : others) {
        QStringList letters = line;
        letters[other.place] = other.letter;
        if (letters != line && texts.size() < most) texts += joined(letters.join(""));
    }
    return texts;
}

/// Sets the confidence of the least legible character, and which ones may be misread.
static void rateLetters(OcrLine &line, tesseract::TessBaseAPI &engine) {
    const double clear = 0.96;
    const std::unique_ptr<tesseract::ResultIterator> at(engine.GetIterator());
    if (!at) line.leastSure = 0;
    for (bool more = at != nullptr; more; more = at->Next(tesseract::RIL_SYMBOL)) {
        const double sure = at->Confidence(tesseract::RIL_SYMBOL) / 100.0;
        line.leastSure = std::min(line.leastSure, sure);
        if (sure < clear) line.unclear += letterAt(*at);
    }
}

struct PlacedLetter {
    qsizetype place;  // in the text
    double middle;    // in the strip
};

/// The letters that Tesseract has read.
static std::vector<PlacedLetter> lettersOf(const QString &text, tesseract::TessBaseAPI &engine) {
    std::vector<PlacedLetter> letters;
    const std::unique_ptr<tesseract::ResultIterator> at(engine.GetIterator());
    qsizetype place = 0;
    for (bool more = at && !at->Empty(tesseract::RIL_SYMBOL); more;
        more = at->Next(tesseract::RIL_SYMBOL)) {
        const QString letter = letterAt(*at);
        place = text.indexOf(letter, place);
        if (place < 0) break;
        letters.push_back({place, middleAt(*at)});
        place += letter.size();
    }
    return letters;
}

/// Tesseract takes 口 for 日 or 品 in some fonts. The letter of a row that is nearest to a square
/// is one.
static void correctSquares(
    QString &text, const std::vector<PlacedLetter> &letters, const QImage &strip) {
    static const QRegularExpression misread("[日品尺]");
    static const QString square = "口ロ日品尺";
    if (!text.contains(misread)) return;
    const std::vector<QRect> squares = squaresIn(strip);
    if (text.count(u'口') >= std::ssize(squares)) return;
    std::vector<PlacedLetter> candidates;
    std::ranges::copy_if(letters, std::back_inserter(candidates),
        [&](const PlacedLetter &letter) { return square.contains(text[letter.place]); });
    for (const QRect &frame : squares) {
        const auto nearest =
            std::ranges::min_element(candidates, {}, [&](const PlacedLetter &letter) {
                return std::abs(letter.middle - frame.center().x());
            });
        if (nearest == candidates.end()) break;
        if (text[nearest->place] != u'ロ') text[nearest->place] = u'口';
        candidates.erase(nearest);
    }
}

/// Tesseract takes 二 for 三 in short words, such as 二日.
static void correctNumbers(
    QString &text, const std::vector<PlacedLetter> &letters, const QImage &strip) {
    static const QString numbers = "一二三";
    if (!text.contains(u'二') && !text.contains(u'三')) return;
    for (const auto &[place, middle] : letters) {
        const int strokes = numbers.contains(text[place]) ? flatStrokesAt(strip, int(middle)) : 0;
        if (strokes && strokes <= numbers.size()) text[place] = numbers[strokes - 1];
    }
}

/// In Japanese letters. `narrow` is the width of others.
static double widthOf(QStringView text, double narrow) {
    double width = 0;
    for (const QChar letter : text)
        if (!letter.isSpace()) width += letter.unicode() < 0x80 ? narrow : 1;
    return width;
}

/// Marks where words stand side by side, as in はる　なつ: where there is as much text before, and
/// rather where Tesseract has inserted one of its many spaces.
static QString withWideBlanks(QString text, const QImage &strip) {
    const double letter = strip.height() - 2 * stripBorder;
    const std::vector<Blank> blanks = blanksIn(strip, 0.8 * letter);
    int length = strip.width() - 2 * stripBorder;
    for (const Blank &blank : blanks) length -= blank.width;
    // digits may be as wide as kanji
    const double japanese = widthOf(text, 0), others = widthOf(text, 1) - japanese,
                 narrow =
                     std::clamp((length / letter - japanese) / std::max(1.0, others), 0.5, 1.0),
                 letters = japanese + narrow * others;
    int end = length;  // of the text before the blank
    qsizetype marked = text.size();
    for (auto blank = blanks.rbegin(); blank != blanks.rend(); ++blank) {
        const int next = blank == blanks.rbegin() ? strip.width() - stripBorder
                                                  : blank[-1].end - blank[-1].width;
        end -= next - blank->end;
        const auto distance = [&](qsizetype place) {
            return std::abs(
                       widthOf(QStringView(text).first(place), narrow) - letters * end / length) +
                (text[place - 1].isSpace() ? 0 : 0.6);
        };
        qsizetype nearest = 0;
        for (qsizetype place = 1; place < marked; ++place)
            if (!text[place].isSpace() && (!nearest || distance(place) < distance(nearest)))
                nearest = place;
        if (!nearest) break;
        marked = nearest;
        const QString before = text.first(nearest).trimmed();
        if (!before.isEmpty() && isJapanese(before.back()) && isJapanese(text[nearest]))
            text.insert(nearest, wideBlank);
    }
    return text;
}

static int inkIn(const QImage &strip, int left, int right) {
    int ink = 0;
    for (int x = std::max(0, left); x < std::min(right, strip.width()); ++x)
        for (int y = 0; y < strip.height(); ++y) ink += isDark(strip, x, y);
    return ink;
}

/// Whether there is hardly any ink where a letter was read: Tesseract may take the space behind 、
/// for one, or read one twice. The places are too rough to tell which.
static bool mayHaveExtraLetter(tesseract::TessBaseAPI &engine, const QImage &strip) {
    static const QRegularExpression thick("[ぁ-ヺ\\p{Han}](?<!一)");
    const double letterSize = strip.height() - 2 * stripBorder;
    const double least = 0.045 * letterSize * letterSize;
    const std::unique_ptr<tesseract::ResultIterator> at(engine.GetIterator());
    for (bool more = at && !at->Empty(tesseract::RIL_SYMBOL); more;
        more = at->Next(tesseract::RIL_SYMBOL)) {
        int left = 0, top = 0, right = 0, bottom = 0;
        at->BoundingBox(tesseract::RIL_SYMBOL, &left, &top, &right, &bottom);
        if (inkIn(strip, left, right) < least && letterAt(*at).contains(thick)) return true;
    }
    return false;
}

/// Those that Tesseract may have read beside the right letter, as 上 in 上厳しい: it is slightly
/// less sure of them.
static QString doubtfulLetters(tesseract::TessBaseAPI &engine) {
    constexpr float certain = 98;
    QString letters;
    const std::unique_ptr<tesseract::ResultIterator> at(engine.GetIterator());
    for (bool more = at && !at->Empty(tesseract::RIL_SYMBOL); more;
        more = at->Next(tesseract::RIL_SYMBOL))
        if (at->Confidence(tesseract::RIL_SYMBOL) < certain) letters += letterAt(*at);
    return letters;
}

/// Drops the letter that another reading lacks, if that is the only difference and the letter is
/// one of these.
static QString withoutExtraLetter(
    const QString &text, const QString &other, const QString &letters) {
    const QString rest = QString(other).remove(u' ');
    qsizetype extra = -1, same = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i] == u' ') continue;
        if (same < rest.size() && text[i] == rest[same]) ++same;
        else if (extra < 0 && text[i].isLetter() && letters.contains(text[i])) extra = i;
        else return text;
    }
    const bool isSame = extra >= 0 && same == rest.size() && same > 1;
    return isSame ? QString(text).remove(extra, 1) : text;
}

OcrLine TextLineRecognizer::read(
    const QImage &strip, bool column, bool includeUnlikely, bool allText) {
    Engine &engine = engineFor(column);
    engine.SetVariable("lstm_choice_mode", includeUnlikely ? "2" : "0");
    const auto mode = allText ? tesseract::PSM_RAW_LINE : tesseract::PSM_SINGLE_LINE;
    QString text = engine.read(strip, mode);
    // a column lies on its side, where the halves of 日 look like squares
    if (!column) {
        const std::vector<PlacedLetter> letters = lettersOf(text, engine);
        correctSquares(text, letters, strip);
        correctNumbers(text, letters, strip);
    }
    text = withWideBlanks(text, strip);
    OcrLine line{.text = joined(text),
        .confidence = engine.MeanTextConf() / 100.0,
        .others = includeUnlikely ? othersOf(engine) : QStringList()};
    rateLetters(line, engine);
    const QString all = line.text, doubtful = isThorough ? doubtfulLetters(engine) : QString();
    const auto readAgain = [&](const QImage &strip, const QString &letters) {
        const QString other = joined(engine.read(strip, mode));
        const double lessSure = line.confidence - engine.MeanTextConf() / 100.0;
        // or the other reading has lost a letter
        if (lessSure < 0.03) line.text = withoutExtraLetter(all, other, letters);
    };
    if (mayHaveExtraLetter(engine, strip))
        readAgain(withNarrowBlanks(strip, (strip.height() - 2 * stripBorder) / 4), all);
    // the same letter is rarely read at both widths
    for (const double width : {0.8, 1.1})
        if (!doubtful.isEmpty() && line.text == all)
            readAgain(strip.scaled(int(width * strip.width()), strip.height(),
                          Qt::IgnoreAspectRatio, Qt::SmoothTransformation),
                doubtful);
    attempts_ += line.text;
    return line;
}

TextLineRecognizer::Engine *TextLineRecognizer::OptionalEngine::get() {
    try {
        if (!engine && !isMissing) engine = std::make_unique<Engine>(language);
    } catch (const JapaneseUnavailable &) { isMissing = true; }
    return engine.get();
}

OcrLine TextLineRecognizer::readEnglish(const QImage &strip) {
    Engine *engine = english_.get();
    if (!engine) return {};
    const QString text = engine->read(strip, tesseract::PSM_SINGLE_LINE);
    const std::unique_ptr<int[]> words(engine->AllWordConfidences());  // ends with -1
    int least = words[0];
    for (int i = 0; words[i] >= 0; ++i) least = std::min(least, words[i]);
    return {.text = plainLetters(text).simplified(), .confidence = least / 100.0};
}

/// How likely a letter is Korean, from -1 to 1. Read as Korean, Japanese letters are hardly legible
/// or become signs.
static double koreanness(const QString &letter, double sure) {
    constexpr double even = 0.95, clear = 0.99;
    const QChar first = letter[0];
    // the bullet of a list is read as the old vowel ㆍ
    if (QStringView(u"()[],.:;/~-=>ㆍ").contains(first)) return 0;
    if (first.script() == QChar::Script_Hangul)
        return std::clamp((sure - even) / (clear - even), -1.0, 1.0);
    return first.isDigit() ? -0.5 : -1;
}

KoreanText TextLineRecognizer::readKorean(const QImage &strip) {
    static const QRegularExpression hangul("[가-힣]");
    Engine *engine = korean_.get();
    if (!engine) return {};
    const QString text = engine->read(strip, tesseract::PSM_SINGLE_LINE);
    if (!text.contains(hangul)) return {};
    KoreanText read{plainLetters(text).simplified(), engine->MeanTextConf() / 100.0};
    const double width = strip.width() - 2 * stripBorder;
    const std::unique_ptr<tesseract::ResultIterator> at(engine->GetIterator());
    int before = stripBorder;
    QString last;
    do {
        const QString letter = letterAt(*at);
        const int middle = int(middleAt(*at));
        const Blank blank = widestBlank(strip, before, middle);
        before = std::max(before, middle);
        read.letters.push_back({(blank.middle() - stripBorder) / width, blank.width / width,
            koreanness(letter, at->Confidence(tesseract::RIL_SYMBOL) / 100.0), letter == "(",
            last == ")" || last == "]"});
        last = letter;
    } while (at->Next(tesseract::RIL_SYMBOL));
    return read;
}
