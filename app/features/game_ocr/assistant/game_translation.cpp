#include "game_translation.h"
#include "core/japanese.h"
#include "features/ai/setup/ai_setup.h"
#include "features/game_ocr/words/game_terms.h"
#include "session.h"

static constexpr qsizetype longest = 5000;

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
    if (gameOcrTextIdentity(text) == gameOcrTextIdentity(text_)) return;
    text_ = text;
    if (text.isEmpty()) cancel();  // another game may follow
    ask();
}

void GameTranslation::setTextAppearing(bool appearing) {
    const bool isWhole = std::exchange(isTextAppearing_, appearing) && !appearing;
    if (isWhole && status_ == "loading") ask();
}

void GameTranslation::ask(bool wanted) {
    const qsizetype mostAtOnce = 3;
    questions_.cancel();
    if (!on_ || text_.size() > longest || std::ranges::none_of(text_, isJapanese)) return show("");
    const QString identity = gameOcrTextIdentity(text_);
    const auto known = std::ranges::find(known_, identity, &std::pair<QString, QString>::first);
    if (known != known_.end()) return show("ready", known->second);
    if ((assistant_.isPaused() || isRejected_) && !wanted) return show("error");
    show("loading");
    if (!isTextAppearing_ && !asked_.contains(identity) && asked_.size() < mostAtOnce)
        translateSoon(questions_.start(), text_).detach();
}

Task<> GameTranslation::translateSoon(Run, QString text) {
    co_await pause(*this, std::chrono::milliseconds(100));  // a better text may follow at once
    translate(requests_.running(), text, stop_->get_token()).detach();
}

/// Players may read faster than the model answers. Then its answer is shown above the line to which
/// it belongs, until that of the current line is there.
Task<> GameTranslation::translate(Run, QString text, std::stop_token stop) {
    const qsizetype most = 32;
    const QString identity = gameOcrTextIdentity(text);
    asked_ += identity;
    QString korean;
    try {
        korean = co_await assistant_.translate(text, stop);
        known_.prepend({identity, korean});
        known_ = known_.mid(0, most);
        isRejected_ = false;
    } catch (const std::exception &failure) { isRejected_ |= isPermanent(failure); }
    asked_.remove(identity);
    if (identity == gameOcrTextIdentity(text_))
        co_return show(korean.isEmpty() ? "error" : "ready", korean);
    if (status_ != "loading") co_return;
    if (!korean.isEmpty()) late_ = (korean + '\n' + text).left(longest);
    ask();
}

void GameTranslation::show(const char *status, const QString &korean) {
    status_ = status;
    korean_ = korean;
    if (status_ != "loading") late_.clear();
    emit changed();
}
