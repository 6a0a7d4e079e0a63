#pragma once
#include "core/view_model.h"
#include "domain/practice/listen_replay.h"
#include "native/sound/listen_audio_session.h"
#include "speech/read_aloud_player.h"
#include <QDeadlineTimer>

struct Settings;

/// The part of a card that is read.
namespace ListenPhase {
Q_NAMESPACE
QML_ELEMENT
enum Value { Word, Meaning, Example, Done };
Q_ENUM_NS(Value)
}  // namespace ListenPhase

struct ListenSessionState {
    VALUE(ListenSessionState)
    QML_VALUE_TYPE(listenSessionState)
    QList<ListenCard> cards;
    FIELD(int, index) = 0;
    FIELD(int, phase) = ListenPhase::Word;
    FIELD(bool, playing) = false;
    FIELD(bool, completed) = false;
    FIELD(bool, speakFailed) = false;    // on this card
    FIELD(bool, outputMissing) = false;  // and therefore paused

    Q_PROPERTY(int total READ total FINAL)
    Q_PROPERTY(int position READ position FINAL)
    Q_PROPERTY(QVariant current READ currentOrNull FINAL)

    int total() const { return int(cards.size()); }
    int position() const { return std::clamp(index + 1, 1, std::max(total(), 1)); }
    const ListenCard *current() const { return index < total() ? &cards[index] : nullptr; }

private:
    QVariant currentOrNull() const {
        return current() ? QVariant::fromValue(*current()) : QVariant::fromValue(nullptr);
    }
};

/// Reads cards aloud in the background: word, meaning and example sentence.
class ListenSession : public ViewModel, public PlaybackControls {
    VIEW_MODEL(ListenSessionState)
public:
    using Source = std::function<Task<QList<ListenCard>>(QObject &owner)>;
    ListenSession(ReadAloudPlayer &voice, const Settings &settings, Source cards);
    ~ListenSession() override;

    Q_INVOKABLE void play() override;
    Q_INVOKABLE void pause() override;
    Q_INVOKABLE void skipNext() override;
    Q_INVOKABLE void skipPrevious() override;
    Q_INVOKABLE void stopSession() override;
    /// Reads this word as it was corrected.
    void update(const QString &id, const WordResponse &word);
    /// Reads no card of this word any more after the current one.
    void remove(const QString &id);
    /// Pauses, and leaves the media keys to others until the learner continues.
    void release();

signals:
    /// The playback starts or continues: the media keys are for this session now.
    void starting();

private:
    struct Line {
        ListenPhase::Value phase;
        QString text, reading, language;
        VoiceSurface surface;
    };
    Task<> load(Run) override;
    void takeControls();
    void readFrom(int card);
    void open(int card);
    Task<> read(Run);
    void endPart();
    void endAt(int card);

    ReadAloudPlayer &voice_;
    const Settings &settings_;
    const Source source_;
    std::unique_ptr<ListenAudioSession> controls_;
    QString meaningLanguage_;  // stays the same for these cards if the language changes

    // The current position, for resuming.
    QList<Line> lines_;   // remaining parts of the current card
    QDeadlineTimer gap_;  // pause before the next part, forever while one is heard
    int repeats_[3];      // repetitions of word, meaning and example
    LatestOnly readings_;
};
