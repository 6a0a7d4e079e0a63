#include "game_translation.h"
#include "core/japanese.h"
#include "core/waiting.h"
#include "domain/game_ocr/letter_distance.h"
#include "domain/text/letters.h"
#include "features/ai/setup/ai_setup.h"
#include "session.h"

using namespace std::chrono_literals;

static constexpr qsizetype longest = 5000;

/// Texts with the same letters have the same translation, except questions.
static QString identityOf(const QString &text) { return lettersOf(text, "?"); }

/// Whether a row is the one before, read further or better.
static bool isSameRow(const QString &text, const QString &before) {
    const QString now = identityOf(text), then = identityOf(before);
    const int misread = int(std::min<qsizetype>(then.size() / 4, 5));
    return isWithin(misread, QStringView(now).left(then.size()), then);
}

/// Whether this is still the same line. Below it may stand something else, such as choices.
static bool isSameLine(const QString &text, const QString &before) {
    const QStringList now = text.split('\n'), then = before.split('\n');
    return isSameRow(text, before) || std::ranges::all_of(then, [&](const QString &row) {
        return std::ranges::any_of(now, [&](const QString &next) { return isSameRow(next, row); });
    });
}

/// Whether the text has no end, like the name of a speaker whose line follows.
static bool mayGoOn(const QString &text) {
    return text.size() <= 12 && text.back().isLetterOrNumber();
}

/// The beginning of an earlier line, which fits into one row.
static QString headingOf(const QString &text) {
    const int most = 16;
    const QString line = text.simplified();
    return limitIfExceeded(line, most) ? firstCharacters(line, most) + u'…' : line;
}

GameTranslation::GameTranslation(Session &session)
    : setup_(session.service<AiSetup>()), assistant_(session) {
    connect(&setup_, &AiSetup::changed, this, &GameTranslation::check);
    connect(&assistant_, &GameAiOcrRecognizer::resumed, this, [this] {
        if (status_ == "error") ask();
    });
}

/// Stops if the selected model or API key has changed, since the learner enabled it for the
/// previous one.
void GameTranslation::check() {
    if (on_ && translator_ != setup_.usableModel()) setOn(false);
}

void GameTranslation::setOn(bool on) {
    const QString translator = setup_.usableModel();
    if (on == on_ || (on && translator.isEmpty())) return;
    on_ = on;
    translator_ = translator;
    isRejected_ = false;
    known_.clear();
    cancel();
    ask();
}

void GameTranslation::cancel() {
    requests_.cancel();
    asked_.clear();
    stop_ = std::make_unique<ScopedStopSource>();
}

void GameTranslation::follow(const QString &text) {
    const int enoughToRead = 1000;
    const QString before = std::exchange(text_, text);
    if (identityOf(text) == identityOf(before)) return;
    if (text.isEmpty()) cancel();  // another game may follow
    else if (isTextAppearing_ && status_ == "loading" && !isSameLine(text, before) &&
        stands_.hasExpired(enoughToRead))
        send(before);
    stands_.start();
    ask();
}

void GameTranslation::setTextAppearing(bool appearing) {
    const bool isWhole = std::exchange(isTextAppearing_, appearing) && !appearing;
    if (appearing) questions_.cancel();
    if (isWhole && status_ == "loading") ask();
}

void GameTranslation::ask(bool wanted) {
    questions_.cancel();
    if (!on_ || text_.size() > longest || std::ranges::none_of(text_, isJapanese)) return show("");
    const auto known =
        std::ranges::find(known_, identityOf(text_), &std::pair<QString, QString>::first);
    if (known != known_.end()) return show("ready", known->second);
    if ((assistant_.isPaused() || isRejected_) && !wanted) return show("error");
    show("loading");
    if (!isTextAppearing_) translateSoon(questions_.start()).detach();
}

/// Debounced: a better or longer text may follow.
Task<> GameTranslation::translateSoon(Run) {
    co_await pause(*this, mayGoOn(text_) ? 1500ms : 100ms);
    if (status_ == "loading") send(text_);
}

void GameTranslation::send(const QString &text) {
    const qsizetype mostAtOnce = 3;
    if (!asked_.contains(identityOf(text)) && asked_.size() < mostAtOnce)
        translate(requests_.running(), text, stop_->get_token()).detach();
}

/// Players may read faster than the model answers. Then its answer is shown below the line to which
/// it belongs, until that of the current line is there.
Task<> GameTranslation::translate(Run, QString text, std::stop_token stop) {
    const qsizetype most = 32;
    const QString identity = identityOf(text);
    const int number = ++sent_;
    asked_ += identity;
    QString korean;
    try {
        korean = co_await assistant_.translate(text, stop);
        known_.prepend({identity, korean});
        known_ = known_.mid(0, most);
        isRejected_ = false;
    } catch (const std::exception &failure) { isRejected_ |= isPermanent(failure); }
    asked_.remove(identity);
    const bool isCurrent = identity == identityOf(text_), isNewest = number > shown_;
    if (!korean.isEmpty() && isNewest) shown_ = number;
    if (isCurrent) co_return show(korean.isEmpty() ? "error" : "ready", korean);
    if (status_ != "loading") co_return;
    if (!korean.isEmpty() && isNewest) late_ = (headingOf(text) + '\n' + korean).left(longest);
    ask();
}

void GameTranslation::show(const char *status, const QString &korean) {
    status_ = status;
    korean_ = korean;
    if (status_ != "loading") late_.clear();
    emit changed();
}
