#pragma once
#include "core/task.h"
#include <QDBusVirtualObject>
#include <QThreadPool>
#include <stop_token>

/// Playback that can be controlled from outside, for example by media keys.
class PlaybackControls {
public:
    virtual void play() = 0;
    virtual void pause() = 0;
    virtual void skipNext() = 0;
    virtual void skipPrevious() = 0;
    virtual void stopSession() = 0;

protected:
    ~PlaybackControls() = default;
};

/// The metadata that the desktop displays.
struct ListenMedia {
    bool playing = false;
    int position = 0, total = 0;
    QString title, meaning;
};

/// Registers the listening session as a media player (MPRIS), so that media keys control it. Pauses
/// it when the headphones are disconnected.
class ListenAudioSession : public QDBusVirtualObject {
public:
    explicit ListenAudioSession(PlaybackControls &listening);
    ~ListenAudioSession() override;
    void updateMedia(const ListenMedia &media);

private:
    QString introspect(const QString &) const override { return {}; }
    bool handleMessage(const QDBusMessage &message, const QDBusConnection &bus) override;
    QVariantMap properties(const QString &interface) const;
    void execute(const QString &command);
    Task<> pauseWithoutHeadphones();

    PlaybackControls &listening_;
    ListenMedia media_;
    bool detectsHeadphones_ = false;
    std::stop_source end_;
    QThreadPool thread_;  // waits for a lost audio output
};
