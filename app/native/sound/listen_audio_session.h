#pragma once
#include "core/task.h"
#include <QDBusVirtualObject>
#include <QThreadPool>
#include <stop_token>

/// What reads words out and can be steered from outside.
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

/// What the desktop shows of it.
struct ListenMedia {
    bool playing = false;
    int position = 0, total = 0;
    QString title, meaning;
};

/// As long as it lives, the media keys and controls of the desktop (MPRIS) steer the listening, and
/// it pauses when the headphones are gone.
class ListenAudioSession : public QDBusVirtualObject {
public:
    explicit ListenAudioSession(PlaybackControls &listening);
    ~ListenAudioSession() override;
    void updateMedia(const ListenMedia &media);

private:
    QString introspect(const QString &) const override { return {}; }
    bool handleMessage(const QDBusMessage &message, const QDBusConnection &bus) override;
    QVariantMap properties(const QString &interface) const;
    void obey(const QString &command);
    Task<> pauseWithoutHeadphones();

    PlaybackControls &listening_;
    ListenMedia media_;
    std::stop_source end_;
    QThreadPool thread_;  // watches the headphones
};
