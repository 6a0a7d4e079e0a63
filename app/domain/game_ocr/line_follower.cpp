#include "line_follower.h"
#include "letter_distance.h"
#include "picture_change_detector.h"
#include "text_place.h"
#include <QPainter>
#include <QRegularExpression>

using namespace std::chrono_literals;

/// What tells two lines apart, as far as it is recognized reliably.
static QString keyOf(const QString &text) { return lettersOf(text, "。.!?"); }

/// Whether nothing is said, not even ？ by ？？？. Edges look like other marks.
static bool isSilent(const SeenText &text) { return lettersOf(text.text(), "?").isEmpty(); }

static bool endsSentence(QChar sign) { return QStringView(u"。．.！!？?」』♪…").contains(sign); }

static bool isSentence(const QString &line) { return !line.isEmpty() && endsSentence(line.back()); }

/// A sign that blinks behind the last sentence may look like letters: 行く？マ
static QString withoutIcon(const QString &text) {
    const QString key = keyOf(text);
    const auto end = std::find_if(key.rbegin(), key.rend(), endsSentence) - key.rbegin();
    const qsizetype mostLetters = 2;
    return end <= mostLetters && end < key.size() ? key.chopped(end) : key;
}

/// Whether these new signs may be an icon. Katakana and digits don't stand alone.
static bool mayBeIcon(const QString &signs, QChar before) {
    static const QRegularExpression word("[ァ-ヺーa-zA-Z0-9]");
    return looksLikeIcon(signs) && !QString(before).contains(word);
}

/// Whether a line can't end there: within quotation marks.
static bool mustGoOn(const QString &line) {
    static const QRegularExpression open("[「『][^」』]*$");
    return line.contains(open);
}

/// Whether a sentence can't end there: behind a comma, or a particle.
static bool isUnfinished(const QString &line) {
    static const QRegularExpression open("(?:[、，,を]|には)$");
    return line.contains(open);
}

/// Once so many lines have followed each other in one place, the game has a text box.
static constexpr int enoughLines = 3;

/// Games wait for their player at the end of a sentence.
static constexpr auto waiting = 450ms;

void LineFollower::glance(const QImage &picture, Time at) {
    if (std::exchange(glancedAt_, at) == at) return;
    const bool isSame = isNearlySame(picture, still_);
    const bool glides = !isSame && isPage_ &&
        ::isGliding({.rows = now_.rows, .picture = greyOf(still_)}, greyOf(picture));
    if (!std::exchange(moves_, glides)) movesSince_ = at;
    isGliding_ = glides && at - movesSince_ < 1s;  // a prologue may rise without a rest
    different_ = isSame ? 0 : different_ + 1;
    if (isSame) return;
    still_ = picture;
    since_ = at;
}

LineFollower::News LineFollower::see(SeenText now, Time at) {
    if (std::exchange(isForgotten_, false)) shown_ = {};
    glance(now.picture, at);
    now.picture = greyOf(now.picture);
    removeButtons(shown_, now);
    QList<SeenRow> menu = rowsApart(shown_, now);
    menu.removeIf([&](const SeenRow &row) {
        return std::ranges::any_of(covered_, [&](const Page &page) {
            return partThere(row, now.picture, page.shown.picture) >= 0.5;
        });
    });
    const bool isOpened = !menu.isEmpty();
    if (!isOpened && !covered_.isEmpty()) menu = rowsApart(covered_.last().shown, now);
    if (!menu.isEmpty()) now.rows = menu;
    else leaveOutOlder(now);
    isRepeated_ = keyOf(now.text()) == keyOf(now_.text());
    now_ = std::move(now);
    at_ = at;
    weight_ = now_.isSure ? 2 : 1;
    const bool wasNew = std::exchange(isNew_, false);
    isUnconfirmed_ = false;
    isSilence_ = isSilent(now_) && hasMarks(shown_, now_.picture);
    if (isSilent(now_)) {
        clear(at);
        return std::exchange(isHidden_, true) ? News::None : News::Hidden;
    }
    if (isResized()) return News::None;
    const bool wasAdded = changes_.added;
    changes_ = changesBetween(shown_, now_);
    isBesideMenu_ = isOpened && !changes_.lost;
    if (isOpened) changes_.lost = std::max(changes_.lost, 1);
    if (!wasAdded) addedAt_ = at;
    if (wasNew && hasFadedIn()) return readWhole();
    return decide();
}

/// Buttons in the text box, or a question below its answers, don't belong to the line.
void LineFollower::leaveOutOlder(SeenText &now) {
    older_.rows.removeIf(
        [&](const SeenRow &row) { return partThere(row, older_.picture, now.picture) < 1; });
    const auto isOlder = [&](const SeenRow &row) {
        return std::ranges::any_of(older_.rows,
            [&](const SeenRow &older) { return older.box.contains(row.box.center()); });
    };
    now.rows.removeIf(isOlder);
    const QList<SeenRow> below = rowsBelowNew(shown_.picture, now);
    if (below.isEmpty()) return;
    older_ = {.rows = older_.rows + below, .picture = now.picture};
    now.rows.removeIf(isOlder);
    shown_.rows.removeIf(isOlder);
    if (shown_.rows.isEmpty()) begin_ = {};
    line_ = textFrom(shown_, begin_);
}

/// Whether this is the current line in a window of another size.
bool LineFollower::isResized() {
    if (shown_.rows.isEmpty()) return false;
    const QSize size = now_.picture.size(), before = shown_.picture.size();
    const QString letters = lettersOf(now_.text()), shown = lettersOf(shown_.text());
    const int misread = int(std::min<qsizetype>(shown.size() / 4, 5));
    if (size == before || isHidden_ || !isWithin(misread, letters, shown)) return false;
    begin_ = QPointF(
        begin_.x() * size.width() / before.width(), begin_.y() * size.height() / before.height());
    shown_ = now_;
    changes_ = {};
    return true;
}

/// Whether this is the current line above a picture that never rests. A few other letters are
/// misread each time, and what is behind them looks as if they had gone.
bool LineFollower::isMisread() const {
    const qsizetype fewest = 7;
    const QString letters = lettersOf(now_.text()), shown = lettersOf(shown_.text());
    return different_ > 1 && !isHidden_ && shown.size() >= fewest &&
        isWithin(int(shown.size() / 6), letters, shown);
}

/// Whether this is the current line, which was still fading in when it was read. Many of its
/// letters may have been misread or missed.
bool LineFollower::hasFadedIn() const {
    const QString letters = lettersOf(now_.text()), shown = lettersOf(shown_.text());
    return !isHidden_ && begin_.isNull() && !shown.isEmpty() &&
        2 * lettersInCommon(shown, letters) >= shown.size() && wasFaint(shown_, now_.picture);
}

LineFollower::News LineFollower::readWhole() {
    const QString before = line_;
    const News news = take(News::SameLine, {});
    return line_ == before ? News::None : news;
}

LineFollower::News LineFollower::wait(Time at) {
    at_ = at;
    different_ = 0;
    isGliding_ = false;
    return leave();
}

LineFollower::News LineFollower::leave() {
    isRepeated_ = true;
    weight_ = 0;
    // the next line begins with the same letters
    const bool isBeginning = changes_.isEndLost && !changes_.added && !isAnotherLine();
    return isSilent(now_) || isBeginning ? News::None : decide();
}

void LineFollower::stand(Time at) {
    if (!changes_.added)
        stood_ = std::chrono::duration_cast<std::chrono::milliseconds>(at - grewAt_);
}

LineFollower::News LineFollower::decide() {
    isUnconfirmed_ = isNew_ = false;
    if (isGliding_) return confirm();
    if (changes_.lost && isMisread()) {
        if (!hasOtherLetters(shown_, now_)) return improve(textFrom(beginNow()));
        return isRepeated_ ? replace() : confirm();
    }
    if (shown_.rows.isEmpty() || isAnotherLine()) return replace();
    stand(at_);
    return changes_.added ? grow() : keep();
}

/// Other letters stand where the line was. While a page scrolls smoothly, it only seems so.
LineFollower::News LineFollower::replace() {
    const qsizetype few = 4;  // scenery can look like them
    const bool isDoubtful = !isRepeated_ && lettersOf(now_.text()).size() < few;
    if (isDoubtful) return confirm();
    if (!covered_.isEmpty() && !isSentence(line_)) covered_.last().isBelowMenu = true;
    for (qsizetype last = covered_.size(); last-- > 0;) {
        const LetterChanges since = changesSince(covered_[last]);
        if (since.lost || mayBeRepeated(covered_[last])) continue;
        const Page page = covered_[last];
        covered_.resize(last);
        return uncover(page, since);
    }
    cover();
    return take(News::AnotherLine, {});
}

/// Whether the line is so short that somebody may just say it again: うん。 そう？ うん。 In speech
/// bubbles, the one between stands elsewhere, as a menu does, but ends like a sentence.
bool LineFollower::mayBeRepeated(const Page &page) {
    const qsizetype few = 4;
    return page.begin.isNull() && !page.isBesideMenu && lettersOf(page.line).size() < few &&
        page.settled < enoughLines && !(page.isBelowMenu && isSentence(page.line));
}

/// Remembers a line that may only be covered by a menu.
void LineFollower::cover() {
    const qsizetype mostPages = 5;
    if (shown_.rows.isEmpty()) return;
    if (!begin_.isNull()) covered_.clear();
    covered_ += {shown_, begin_, line_, settled_, isBesideMenu_};
    settled_ = haveSamePlace({shown_, now_}) ? settled_ + 1 : 0;
    if (covered_.size() > mostPages) covered_.removeFirst();
}

bool LineFollower::isCovering() const {
    return !covered_.isEmpty() && !shown_.rows.isEmpty() &&
        !haveSamePlace({covered_.last().shown, shown_});
}

/// What the current text has replaced isn't below it, nor is what stood above that. The questions
/// of a menu may take the place of a page, but not many.
void LineFollower::forgetReplaced() {
    const auto replaced = std::ranges::find_if(covered_, [this](const Page &page) {
        return (page.begin.isNull() || settled_ >= enoughLines) &&
            haveSamePlace({page.shown, shown_});
    });
    covered_.erase(replaced, covered_.end());
}

/// What has happened to a page since it was covered. A line is only back if nothing is new.
LetterChanges LineFollower::changesSince(const Page &page) const {
    LetterChanges changes = changesBetween(page.shown, now_);
    if (page.begin.isNull()) changes.lost += changes.added;
    return changes;
}

/// A menu or the text log was closed. What it has covered isn't another line.
LineFollower::News LineFollower::uncover(const Page &page, const LetterChanges &since) {
    std::tie(shown_, begin_, line_, settled_) =
        std::tie(page.shown, page.begin, page.line, page.settled);
    changes_ = since;
    readings_ = {{keyOf(line_), 2}};
    isPage_ = !begin_.isNull();
    const bool isGrown = since.added && lettersOf(textFrom(beginNow())) != lettersOf(line_);
    isHidden_ = isGrown;  // then it counts as soon as it is complete
    isUncovered_ = !isGrown;
    return isGrown ? grow() : News::AnotherLine;
}

/// No letters are new. The last ones may be gone: a sign has blinked, or another line appears.
LineFollower::News LineFollower::keep() {
    const QString line = textFrom(beginNow());
    if (!changes_.isEndLost && at_ - clearedAt_ >= waiting) isCleared_ = false;
    if (changes_.isEndLost) {
        if (!isRepeated_ && keyOf(line) != withoutIcon(line_)) return confirm();
        if (lettersOf(line).size() < lettersOf(line_).size())
            return take(News::SameLine, beginNow());
    }
    return std::exchange(isHidden_, false) ? News::AnotherLine : improve(line);
}

/// New letters stand behind the last ones: the rest of the line, the next sentence, or an icon.
LineFollower::News LineFollower::grow() {
    const bool isNew = at_ - addedAt_ < 2200ms;  // icons blink faster
    const bool isPast = hasLeft();
    const QString before = lettersOf(line_),
                  added = isPast ? lettersOf(textFrom(changes_.begin))
                                 : lettersOf(textFrom(beginNow())).mid(before.size());
    const QChar end = now_.text().back(), endBefore = shown_.text().back();
    const bool isClosed = QStringView(u"」』").contains(end) && end != endBefore,
               hasEnded = isClosed || (endsSentence(end) && !endsSentence(endBefore));
    const bool mayGoOn = added.isEmpty() ? stood_ >= waiting && !hasEnded  // the next one: 「
                                         : !before.isEmpty() && mayBeIcon(added, before.back());
    if (mayGoOn && isNew) return News::None;
    const bool isCleared = isCleared_ || (!isTyped_ && !isPage_ && settled_ >= enoughLines);
    const bool isOther = isCleared && stood_ >= waiting;  // not while letters appear
    const bool isNext = !added.isEmpty() && (isPast || isOther || isComplete());
    const QString next = isNext ? textFrom(changes_.begin) : QString();
    const bool isRepeated = isCleared && !isPage_ && !isPast;  // by the next speaker
    if (next.isEmpty() || (!isRepeated && next == textFrom(beginNow()))) {
        isTyped_ |= !added.isEmpty();
        return take(News::SameLine, beginNow());
    }
    const bool isLetter = lettersOf(next).size() < 2 && !endsSentence(next.back());
    if (isLetter && isNew) return News::None;
    return take(News::AnotherLine, isRepeated ? QPointF() : changes_.begin);
}

bool LineFollower::isReplacedIn(const QImage &picture, Time at) {
    const QString text = keyOf(now_.text());
    if (text.isEmpty()) return false;
    const LetterChanges changes = changesBetween(now_, {.picture = greyOf(picture)});
    const bool hasIcon = withoutIcon(text) != text;
    if (changes.lost && (changes.isEndEmpty || !changes.isEndLost) && !hasIcon) clear(at);
    const bool isName = !hasIcon && !endsSentence(text.back());  // 兵士Ａ 兵士Ｂ
    return changes.lost && (!changes.isEndLost || (isName && !changes.isEndEmpty));
}

bool LineFollower::startAnotherLine() {
    if (isUnconfirmed_ || isHidden_) return false;
    if (!begin_.isNull() && wasPage_) return false;
    const bool isPage = isPage_;
    take(News::AnotherLine, {});
    isPage_ = isPage;
    return true;
}

/// Whether letters of the current line have made way for others.
bool LineFollower::isAnotherLine() const {
    if (!changes_.lost) return false;
    if (withoutIcon(now_.text()) == withoutIcon(shown_.text())) return false;  // the icon moves
    if (!changes_.isEndLost) return true;
    if (changes_.isEndEmpty && !changes_.added) return false;
    if (endsSentence(shown_.text().back())) return true;  // 「行こう」 「行こうか」
    const QString before = withoutIcon(shown_.text());
    return !keyOf(now_.text()).startsWith(before) && withoutIcon(now_.text()) != before;
}

/// Whether the new letters belong to the next sentence.
bool LineFollower::isComplete() const {
    if (isUnfinished(line_) || (mustGoOn(line_) && !beginsRow())) return false;
    const auto longPause = 1400ms;
    const QChar last = shown_.text().back();
    const bool isEnd = endsSentence(last) && last != u'…';  // それは……一人でした
    return stood_ >= longPause || (stood_ >= waiting && (beginsRow() || isEnd)) ||
        (isPage_ && isEnd);
}

/// Whether the text has risen until the beginning of the current line was gone.
bool LineFollower::hasLeft() const {
    const QPointF begin = begin_.isNull() ? shown_.rows.first().box.topLeft() : begin_;
    return !changes_.moved.isNull() &&
        !QRectF(now_.picture.rect()).contains(begin + changes_.moved);
}

/// Whether the first new letter begins a row.
bool LineFollower::beginsRow() const {
    return std::ranges::any_of(now_.rows, [this](const SeenRow &row) {
        return (row.box.topLeft() - changes_.begin).manhattanLength() < 3;
    });
}

LineFollower::News LineFollower::confirm() {
    isUnconfirmed_ = true;
    clear(at_);
    return News::None;
}

LineFollower::News LineFollower::take(News news, QPointF begin) {
    if (isHidden_) news = News::AnotherLine;
    isHidden_ = isCleared_ = false;
    if (news == News::AnotherLine)
        wasPage_ = std::exchange(isPage_, !begin.isNull() || !begin_.isNull());
    line_ = textFrom(begin);
    isUncovered_ = false;
    shown_ = now_;
    forgetReplaced();
    begin_ = begin;
    changes_ = {};
    grewAt_ = std::max(since_, addedAt_);
    isNew_ = true;
    stand(at_);
    readings_ = {{keyOf(line_), now_.isSure ? 2 : 1}};
    return news;
}

/// The same letters may be read in several ways. Another one counts if it is clearly more frequent,
/// or has the mark at the end, which is too small to be seen as a new letter.
LineFollower::News LineFollower::improve(const QString &line) {
    const QString key = keyOf(line), before = keyOf(line_);
    const int times = readings_[key] += weight_;
    const bool isLonger = key.startsWith(before) || times >= 2 * readings_.value(before);
    if (key == before || !isRepeated_ || !isLonger) return News::None;
    line_ = line;
    return News::SameLine;
}

/// The row of the letter that begins at the point, or the nearest one.
static qsizetype rowAt(const QList<SeenRow> &rows, QPointF point) {
    const auto distance = [&](const SeenRow &row) {
        const double right = row.isColumn ? row.box.left() : row.box.right(),
                     bottom = row.isColumn ? row.box.bottom() : row.box.top(),
                     x = std::clamp(point.x(), row.box.left(), right),
                     y = std::clamp(point.y(), row.box.top(), bottom);
        return std::hypot(point.x() - x, point.y() - y);
    };
    return std::ranges::min_element(rows, {}, distance) - rows.begin();
}

/// How much of the row lies before the point, from 0 to 1.
static double partBefore(const SeenRow &row, QPointF point) {
    return row.isColumn ? (point.y() - row.box.top()) / row.box.height()
                        : (point.x() - row.box.left()) / row.box.width();
}

/// What begins near this letter of a row, behind the end of a sentence.
static QString sentenceAt(const QString &row, qsizetype letter) {
    qsizetype begin = letter, nearest = 4;
    for (qsizetype i = 0; i <= row.size(); ++i) {
        const bool isEnd = i == 0 ||
            (endsSentence(row[i - 1]) &&
                (i == row.size() || !endsSentence(row[i]) ||
                    (row[i] == u'…' && row[i - 1] != u'…')));
        if (isEnd && std::abs(i - letter) < nearest) nearest = std::abs(i - letter), begin = i;
    }
    return row.mid(begin);
}

QString LineFollower::textFrom(SeenText text, QPointF begin) {
    if (begin.isNull()) return text.text();
    text.rows.remove(0, rowAt(text.rows, begin));
    SeenRow &first = text.rows.first();
    first.text =
        sentenceAt(first.text, std::lround(partBefore(first, begin) * double(first.text.size())));
    return text.text();
}

QImage LineFollower::partOf(const QImage &picture) const {
    if (begin_.isNull() || now_.rows.isEmpty()) return picture;
    const QPointF place = begin_ + changes_.moved;
    const SeenRow &row = now_.rows[rowAt(now_.rows, place)];
    const int margin = int(std::min(row.box.width(), row.box.height()) / 4);
    const QRect box = row.box.toAlignedRect();
    QRect part = picture.rect();
    if (row.isColumn) part.setRight(std::min(part.right(), box.right() + margin));
    else part.setTop(std::max(0, box.top() - margin));
    QImage line = picture.copy(part);
    if (partBefore(row, place) < 0.05) return line;
    // paints over the end of the sentence before
    const QPoint begin = place.toPoint() - part.topLeft();
    const QRect before = row.isColumn
        ? QRect(box.left() - margin, 0, line.width(), begin.y() - 1)
        : QRect(0, 0, begin.x() - 1, box.bottom() + margin - part.top());
    QPainter(&line).fillRect(before, picture.pixelColor(before.bottomRight() + part.topLeft()));
    return line;
}
