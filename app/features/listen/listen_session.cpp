#include "listen_session.h"
#include "config/settings.h"
#include "core/waiting.h"
#include "native/sound/sound_library.h"

ListenSession::ListenSession(ReadAloudPlayer &voice, const Settings &settings, Source cards)
    : voice_(voice), settings_(settings), source_(std::move(cards)) {
    connect(&voice_, &ReadAloudPlayer::needed, this, &ListenSession::pause);
    connect(this, &ViewModel::changed, this, [this] {
        if (const ListenCard *card = state_.current(); card && controls_)
            controls_->updateMedia({.playing = state_.playing,
                .position = state_.position(),
                .total = state_.total(),
                .title = card->word.term,
                .meaning = card->word.meaning});
    });
}

ListenSession::~ListenSession() {
    if (state_.playing) voice_.stop();
}

/// Starts automatically, unless it was stopped meanwhile. Then the cards stay the same.
Task<> ListenSession::load(Run) {
    if (state_.total()) co_return;
    meaningLanguage_ = settings_.meaningSpeechLang();
    const auto cards = co_await source_(*this);
    publish({.cards = cards, .completed = state_.completed});
    readFrom(0);
}

void ListenSession::takeControls() {
    emit starting();
    if (!controls_) controls_ = std::make_unique<ListenAudioSession>(*this);
}

void ListenSession::play() {
    if (state_.playing || state_.completed) return;
    takeControls();
    change([](ListenSessionState &next) {
        next.playing = true;
        next.outputMissing = false;
    });
    read(readings_.start()).detach();
}

/// Continues with the next part: the interrupted one is only repeated if it wasn't heard yet.
void ListenSession::pause() {
    if (!state_.playing) return;
    readings_.cancel();
    voice_.stop();
    if (gap_.isForever()) endPart();
    change([](ListenSessionState &next) { next.playing = false; });
}

void ListenSession::release() {
    pause();
    controls_.reset();
}

void ListenSession::update(const QString &id, const WordResponse &word) {
    change([&](ListenSessionState &next) {
        for (ListenCard &card : next.cards)
            if (card.word.id == id) card.word = word;
    });
}

void ListenSession::remove(const QString &id) {
    change([&](ListenSessionState &next) {
        for (int card = next.total() - 1; card >= 0; --card) {
            if (card == next.index || next.cards[card].word.id != id) continue;
            next.cards.removeAt(card);
            if (card < next.index) --next.index;
        }
    });
}

void ListenSession::skipNext() { readFrom(state_.index + 1); }

void ListenSession::skipPrevious() { readFrom(std::max(0, state_.index - 1)); }

void ListenSession::stopSession() {
    if (state_.playing) voice_.stop();
    endAt(state_.index);
}

void ListenSession::readFrom(int card) {
    if (state_.completed || state_.cards.isEmpty()) return;
    const ListenSettings &wanted = settings_.listen;
    std::ranges::copy(std::initializer_list{wanted.wordRepeats.value(),
                          wanted.meaningRepeats.value(), wanted.exampleRepeats.value()},
        repeats_);
    voice_.stop();
    takeControls();
    open(card);
    read(readings_.start()).detach();
}

void ListenSession::open(int card) {
    if (card >= state_.total()) return endAt(card);
    gap_ = {};
    lines_.clear();
    const auto add = [this](ListenPhase::Value phase, const QString &text, const QString &reading,
                         const QString &language, VoiceSurface surface) {
        for (int i = 0; i < repeats_[phase] && !text.isEmpty(); ++i)
            lines_ += {phase, text, reading, language, surface};
    };
    const auto &[word, example] = state_.cards[card];
    add(ListenPhase::Word, word.term.trimmed(), word.reading, "ja-JP", VoiceSurface::Word);
    add(ListenPhase::Meaning, word.meaning.trimmed(), {}, meaningLanguage_, VoiceSurface::Word);
    if (example)
        add(ListenPhase::Example, example->sentence.trimmed(), example->reading.value_or(QString()),
            "ja-JP", VoiceSurface::Example);
    change([=](ListenSessionState &next) {
        next.index = card;
        next.phase = ListenPhase::Word;
        next.playing = true;
        next.speakFailed = next.outputMissing = false;
    });
}

Task<> ListenSession::read(Run) {
    while (state_.playing) {
        if (!gap_.hasExpired())
            co_await ::pause(*this, std::chrono::milliseconds(gap_.remainingTime()));
        if (lines_.isEmpty()) {
            open(state_.index + 1);
            continue;
        }
        const Line line = lines_.first();
        change([&](ListenSessionState &next) { next.phase = line.phase; });
        try {
            const Task<> speech = co_await voice_.speak(line.text, line.language, line.surface,
                line.reading, {}, settings_.listen.speechRate.value());
            gap_ = QDeadlineTimer::Forever;
            co_await speech;
        } catch (const NoSoundOutput &) {
            gap_ = {};  // repeats this part when the learner continues
            pause();
            change([](ListenSessionState &next) { next.outputMissing = true; });
            co_return;
        } catch (const std::exception &) {
            change([](ListenSessionState &next) { next.speakFailed = true; });
        }
        endPart();
    }
}

void ListenSession::endPart() {
    lines_.removeFirst();
    gap_.setRemainingTime(std::max(0, qRound(settings_.listen.gapSeconds.value() * 1000)));
}

void ListenSession::endAt(int card) {
    readings_.cancel();
    change([=](ListenSessionState &next) {
        next.index = card;
        next.phase = ListenPhase::Done;
        next.playing = false;
        next.completed = true;
    });
    controls_.reset();
}
