#pragma once
#include "domain/game_ocr/capture_messages.h"
#include "host/idle_released_worker.h"
#include "host/ocr_service.h"
#include "screen_camera.h"

/// Takes pictures of parts of a certain window or screen for the application, and reads them. Other
/// windows may cover it.
class ProfileCapture : public QObject {
public:
    ProfileCapture(
        HostChannels &app, IdleReleasedWorker<ScreenCapturer> &camera, OcrService &reader);

private:
    Task<QVariant> targets();
    Task<QVariant> capture(QVariantMap arguments);
    Task<QVariant> recognize(QByteArray picture);
    template <class Work> Task<std::invoke_result_t<Work, ScreenCapturer &>> see(Work work);
    IdleReleasedWorker<ScreenCapturer> &camera_;
    OcrService &reader_;
};

/// How a region of a picture looks. A preview is small, and otherwise the picture is left out when
/// it is as it was before.
GameProfileFrame frameOf(
    const QImage &whole, const GameProfileRegion &region, const QString &keyBefore, bool preview);
/// A window as the learner finds it among others.
GameProfileTarget targetOf(const OpenWindow &window);
