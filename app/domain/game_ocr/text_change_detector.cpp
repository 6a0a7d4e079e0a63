#include "text_change_detector.h"
#include "core/japanese.h"
#include "letter_distance.h"
#include "picture_change_detector.h"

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

/// Whether up to a quarter of the line is misread.
static bool isGarbled(const QString &text, const QString &shown) {
    return isWithin(int(std::min<qsizetype>(text.size() / 4, 5)), text, shown);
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

/// Scenery can look like a few letters.
static bool isShort(const QString &letters) { return letters.size() < 4; }

bool TextChangeDetector::isUnconfirmed() const {
    return last_ != shown_ && readings_.value(last_).times == 1 &&
        (isShort(last_) || readings_.size() < 3) && (isRedrawn_ || hasOtherEnd());
}

/// Whether the last result goes on where the line before had ended: 行くよ。 after 行く。
bool TextChangeDetector::hasOtherEnd() const {
    return last_.startsWith(shown_) && !lastSentence_.startsWith(sentence_);
}

/// Whether more letters are read otherwise than the picture can have changed, as beside a blinking
/// icon.
bool TextChangeDetector::isBesideIcon() const {
    return !isRedrawn_ && !shown_.isEmpty() && !isWithin(1, last_, shown_);
}

/// Over a moving background, no text may ever be read twice.
bool TextChangeDetector::isAppearing() const {
    return readings_.value(last_).times == 1 && readings_.size() < 3;
}

static constexpr int lasting = 3;  // a text that is read as often in a row is surely there

bool TextChangeDetector::isNew(const QString &text, bool isSure, const QImage &picture) {
    if (last_ == shown_) picture_ = lastPicture_;
    lastPicture_ = picture;
    isRedrawn_ = !isNearlySame(lastPicture_, picture_);
    still_ = 0;
    const QString letters = lettersOf(text);
    if (letters != std::exchange(last_, letters)) running_ = 0;
    lastSentence_ = lettersOf(text, "。.!?");
    if (letters.isEmpty()) {
        readings_.clear();  // the next line may be nearly the same
        return !std::exchange(isGone_, true);
    }
    readings_[letters].isSure |= isSure;
    return count(1);
}

bool TextChangeDetector::isNewWhenStill() {
    const int longerThanIcons = 4;
    if (++still_ >= longerThanIcons) isRedrawn_ = true;
    if (still_ > 1 && last_ == shown_) isComplete_ = true;
    return !last_.isEmpty() && running_ < lasting && !isBesideIcon() && count(lasting - running_);
}

/// Whether the last text counts, after it was read so many more times.
bool TextChangeDetector::count(int times) {
    running_ += times;
    readings_[last_].times += times;
    if (last_ == shown_) {
        // its mark comes last, and changes the meaning; later it is the answer: うん？ うん。
        const bool isQuestion = lastSentence_.endsWith('?'), wasQuestion = sentence_.endsWith('?');
        if (!wasQuestion) sentence_ = lastSentence_;
        const bool isAnother = isGone_ || isComplete_;
        const bool isNews = std::exchange(isGone_, false) || (isQuestion && !wasQuestion);
        isSameLineAgain_ = isNews && !isAnother;
        if (isNews) isComplete_ = false;
        return isNews;
    }
    const Reading now = readings_[last_], before = readings_.value(shown_);
    if (isShort(last_) && now.times == 1) return false;
    const bool goesOn = lastSentence_.startsWith(sentence_),
               wasAppearing = !isComplete_ && before.times == counted_ && !hasOtherEnd() &&
        (goesOn || before.times == 1),
               isMisread = isOtherReading(last_, shown_),
               isOther = isBesideIcon() || withPlainKana(last_) == withPlainKana(shown_),
               isReading = isMisread || isOther || isNearlySame(last_, shown_);
    if (isReading) {
        const bool alternates = now.times > running_;
        // a short answer, which comes after the speaker's name, may soon be gone
        const int enough = last_.startsWith(shown_) ? 2 : lasting;
        if (!isBetter(now, before) && (running_ < enough || alternates || isWorse(now, before)))
            return false;
        // otherwise another kanji is another line: 薬草を手に入れた, 毒草を手に入れた
        const bool areSure = before.isSure && now.isSure;
        isSameLineAgain_ =
            !isGone_ && (wasAppearing || alternates || isOther || (isMisread && !areSure));
    } else {
        const bool isPiece = wasAppearing && beginsWith(last_, shown_),
                   isLonger = isPiece && last_.size() > shown_.size() + 2;
        if (!now.isSure && running_ == 1 && !isLonger && isGarbled(last_, shown_)) return false;
        isSameLineAgain_ = isPiece;
    }
    if (!isReading || !isSameLineAgain_) readings_ = {{last_, now}};
    shown_ = last_;
    sentence_ = lastSentence_;
    counted_ = now.times;
    isGone_ = isComplete_ = false;
    return true;
}

/// Whether the last text was read clearly more often than the one before.
bool TextChangeDetector::isBetter(const Reading &now, const Reading &before) const {
    return running_ > 1 && now.worth() >= 2 * before.worth();
}

/// A text that goes on isn't a worse reading, since its end may change the meaning.
bool TextChangeDetector::isWorse(const Reading &now, const Reading &before) const {
    const bool goesOn = last_.size() > shown_.size() && last_.back() != shown_.back();
    return before.isSure && !now.isSure && !goesOn;
}
