#pragma once
#include "core/view_model.h"
#include "speech/packs/voice_pack.h"
#include "ui.h"

class ReadAloudPlayer;

/// A voice that can be heard before it is chosen.
struct PackVoice {
    VALUE(PackVoice)
    QML_VALUE_TYPE(packVoice)
    FIELD(QString, id);
    FIELD(QString, key);  // by which tests and tours know its controls
    FIELD(QString, name);
    FIELD(QString, ownName);  // of a character, as it is written in Japan
    FIELD(QString, home);     // the page of a character
};

namespace VoicePackPhase {
Q_NAMESPACE
QML_ELEMENT
enum Value { Absent, Downloading, Paused, Ready, Failed };
Q_ENUM_NS(Value)
}  // namespace VoicePackPhase

struct VoicePackState {
    VALUE(VoicePackState)
    QML_VALUE_TYPE(voicePackState)
    FIELD(int, phase) = VoicePackPhase::Absent;
    FIELD(double, progress);
    FIELD(QString, preparing);  // the voice that will be heard in a moment
    FIELD(bool, deleting);
};

/// The voices of one pack, and what can be done with it. Its download goes on when the page closes.
class VoicePackModel : public ViewModel {
    VIEW_MODEL(VoicePackState)
    Q_PROPERTY(QList<PackVoice> voices READ voices NOTIFY changed FINAL)
public:
    /// What differs between the packs.
    struct Wording {
        std::function<QList<PackVoice>()> voices;
        QString sample, deleteTitle, key;
        std::function<Task<bool>()> mayInstall = nullptr;  // asks first
    };
    VoicePackModel(VoicePack &pack, Wording wording, ReadAloudPlayer &player, const Ui &ui);
    QList<PackVoice> voices() const { return wording_.voices(); }

    Q_INVOKABLE void install() { askAndInstall().start(); }
    Q_INVOKABLE void pause() { pack_.pause(); }
    Q_INVOKABLE void resume() { pack_.resume(); }
    Q_INVOKABLE void cancel() { askAndCancel().start(); }
    Q_INVOKABLE void remove() { askAndRemove().start(); }
    /// Lets a voice playSample itself.
    Q_INVOKABLE void preview(const QString &voice) { playSample(voice).start(); }

private:
    void read();
    Task<> askAndInstall();
    Task<> askAndCancel();
    Task<> askAndRemove();
    Task<> playSample(QString voice);

    VoicePack &pack_;
    const Wording wording_;
    ReadAloudPlayer &player_;
    const Ui &ui_;
};
