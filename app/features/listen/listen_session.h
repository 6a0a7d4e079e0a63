#pragma once
#include "config/settings.h"
#include "core/view_model.h"
#include "domain/practice/listen_replay.h"
#include "native/sound/listen_audio_session.h"
#include "speech/read_aloud_player.h"
#include <QDeadlineTimer>

/// What is read of a card.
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
    FIELD(bool, speakFailed) = false;  // at least once since the session began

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

/// Reads cards aloud, one after the other, while the learner does something else: each word, what
/// it means, and a sentence with it.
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
    /// Its first word was read, and it has not ended yet.
    bool underWay() const { return controls_ != nullptr; }

private:
    struct Line {
        ListenPhase::Value phase;
        QString text, reading, language;
        VoiceSurface surface;
    };
    Task<> load(Run) override;
    void readFrom(int card);
    void open(int card);
    Task<> read(Run);
    void beginGap();
    void endAt(int card);

    ReadAloudPlayer &voice_;
    const Settings &settings_;
    const Source source_;
    std::unique_ptr<ListenAudioSession> controls_;
    QString meaningLanguage_;  // of these cards, also when the learner changes theirs meanwhile

    // Where it is. However often it is interrupted, it goes on from here.
    QList<Line> lines_;   // what is still to be said of the card
    QDeadlineTimer gap_;  // the silence before that
    int repeats_[3];      // of word, meaning and example
    LatestOnly readings_;
};
