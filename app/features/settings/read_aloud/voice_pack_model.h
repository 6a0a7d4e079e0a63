#pragma once
#include "core/scoped_stop_source.h"
#include "core/view_model.h"
#include "speech/packs/voice_pack.h"
#include "ui.h"

class ReadAloudPlayer;

/// A voice of a pack, which can be previewed.
struct PackVoice {
    VALUE(PackVoice)
    QML_VALUE_TYPE(packVoice)
    FIELD(QString, id);
    FIELD(QString, key);  // identifies its controls in tests and tours
    FIELD(QString, name);
    FIELD(QString, ownName);  // Japanese name of a character
    FIELD(QString, home);     // website of a character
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
    FIELD(QString, preparing);  // the voice whose sample is being synthesized
    FIELD(bool, deleting);
};

/// A voice pack with its voices and actions. The download continues if the page is closed.
class VoicePackModel : public ViewModel {
    VIEW_MODEL(VoicePackState)
    Q_PROPERTY(QList<PackVoice> voices READ voices NOTIFY changed FINAL)
public:
    /// Texts and voices that depend on the pack.
    struct Wording {
        std::function<QList<PackVoice>()> voices;
        QString sample, deleteTitle, key;
        std::function<Task<bool>()> mayInstall = nullptr;  // asks for confirmation
    };
    VoicePackModel(VoicePack &pack, Wording wording, ReadAloudPlayer &player, const Ui &ui);
    QList<PackVoice> voices() const { return wording_.voices(); }

    Q_INVOKABLE void install() { askAndInstall().detach(); }
    Q_INVOKABLE void pause() { pack_.pause(); }
    Q_INVOKABLE void resume() { pack_.resume(); }
    Q_INVOKABLE void cancel() { askAndCancel().detach(); }
    Q_INVOKABLE void remove() { askAndRemove().detach(); }
    /// Plays a sample of a voice.
    Q_INVOKABLE void preview(const QString &voice) { playSample(voice).detach(); }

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
    ScopedStopSource closing_;  // ends the sample
};
