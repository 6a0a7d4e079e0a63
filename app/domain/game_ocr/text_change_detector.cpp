#include "text_change_detector.h"
#include "core/japanese.h"

static QString lettersOf(const QString &text) {
    return text.normalized(QString::NormalizationForm_KC).removeIf([](QChar letter) {
        return !letter.isLetterOrNumber();
    });
}

/// Whether the edit distance is at most `letters`.
static bool isWithin(int letters, QStringView a, QStringView b) {
    while (!a.isEmpty() && !b.isEmpty() && a.front() == b.front()) a = a.sliced(1), b = b.sliced(1);
    if (a.isEmpty() || b.isEmpty()) return std::max(a.size(), b.size()) <= letters;
    return letters > 0 &&
        (isWithin(letters - 1, a.sliced(1), b.sliced(1)) || isWithin(letters - 1, a.sliced(1), b) ||
            isWithin(letters - 1, a, b.sliced(1)));
}

/// Whether the line only differs in a few kanji, which are easily misread. Numbers, directions and
/// people aren't mistaken for each other: those are different lines.
static bool isOtherReading(const QString &text, const QString &shown) {
    static const QString telling =
        "一二三四五六七八九十百千万上下左右前後東西南北男女父母兄姉弟妹朝昼夜";
    if (text.size() < 8 || text.size() != shown.size()) return false;
    int different = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar now = text[i], before = shown[i];
        if (now == before) continue;
        if (!isKanji(now) || !isKanji(before)) return false;
        if (telling.contains(now) && telling.contains(before)) return false;
        ++different;
    }
    return different <= text.size() / 5;
}

static bool isNearlySame(const QString &text, const QString &shown) {
    const bool onlyLonger = text.startsWith(shown) && text.size() <= shown.size() + 2;
    return !shown.isEmpty() &&
        (onlyLonger || (std::min(text.size(), shown.size()) >= 8 && isWithin(2, text, shown)));
}

/// Whether the line begins with this piece, of which up to a half may be misread.
static bool beginsWith(QStringView line, const QString &piece) {
    const int misread = std::min(int(piece.size() / 2), 4);
    return std::ranges::any_of(std::initializer_list<int>{0, -1, 1},
        [&](int more) { return isWithin(misread, line.left(piece.size() + more), piece); });
}

bool TextChangeDetector::isSameLine(const QString &text, const QString &shown) {
    const QString letters = lettersOf(text), before = lettersOf(shown);
    return isNearlySame(letters, before) || isOtherReading(letters, before);
}

/// Ignores a short text until it is recognized again, without an empty result in between.
bool TextChangeDetector::ignoreFirst(const QString &letters) {
    const qsizetype surely = 4;
    if (letters.size() >= surely || letters == shown_ || seenShort_.contains(letters)) return false;
    seenShort_ += letters;
    unconfirmed_ = letters;
    return true;
}

bool TextChangeDetector::isNew(const QString &text, bool isSure) {
    const QString letters = lettersOf(text);
    unconfirmed_.clear();
    if (letters.isEmpty()) {
        seenShort_.clear();
        isAppearing_ = isShownSure_ = false;  // the next line may be nearly the same
        if (!empty_) gone_.start();
        return !std::exchange(empty_, true);
    }
    if (ignoreFirst(letters)) return false;
    const bool wasAppearing = std::exchange(isAppearing_, false),
               wasEmpty = std::exchange(empty_, false);
    if (letters == doubtful_) {  // recognized twice in a row
        isDoubtfulSure_ |= isSure;
        return takeDoubtful();
    }
    if (!doubtful_.isEmpty()) known_ += std::exchange(doubtful_, {});
    if (letters == shown_ && wasEmpty) {
        // after a while, a menu has opened again, or somebody speaks again
        isSameLineAgain_ = !gone_.hasExpired(3000);
        return true;
    }
    if (letters == shown_ || known_.contains(letters)) return false;
    const bool isMisread = isOtherReading(letters, shown_);
    if (isMisread || isNearlySame(letters, shown_)) {
        doubtful_ = letters;
        isDoubtfulSure_ = isSure;
        // otherwise another kanji is another line: 薬草を手に入れた, 毒草を手に入れた
        const bool mayBeMisread = !wasEmpty && !(isSure && isShownSure_);
        isSameLineAgain_ = wasAppearing || (isMisread && mayBeMisread);
        isAppearing_ = letters.size() > shown_.size();
        return false;
    }
    known_.clear();
    isSameLineAgain_ = wasAppearing && beginsWith(letters, shown_);
    shown_ = letters;
    isShownSure_ = isSure;
    return isAppearing_ = true;
}

bool TextChangeDetector::isNewWhenStill() {
    const bool isNews =
        unconfirmed_.isEmpty() ? takeDoubtful() : isNew(std::exchange(unconfirmed_, {}), false);
    isAppearing_ = false;
    return isNews;
}

/// A text that goes on isn't another reading of the line: its end may change the meaning.
bool TextChangeDetector::takeDoubtful() {
    const QString letters = std::exchange(doubtful_, {});
    if (letters.isEmpty()) return false;
    const bool goesOn = letters.size() > shown_.size() && letters.back() != shown_.back();
    const bool isWorse = isShownSure_ && !isDoubtfulSure_ && !goesOn;
    // the line before may come again
    const bool isNextLine = !isSameLineAgain_ && isOtherReading(letters, shown_);
    known_ += isWorse ? letters : std::exchange(shown_, letters);
    if (isWorse) return false;
    if (isNextLine) known_.clear();
    isShownSure_ = isDoubtfulSure_;
    return true;
}
