#pragma once
#include "domain/game_ocr/capture_messages.h"
#include "host/ocr_service.h"
#include "native/idle_released_worker.h"
#include "resized_area.h"
#include "screen_capturer.h"

/// Captures regions of a window or screen for the application, even if they are covered, and
/// recognizes their text.
class ProfileCapture : public QObject {
public:
    ProfileCapture(
        HostChannels &app, IdleReleasedWorker<ScreenCapturer> &capturer, OcrService &reader);

private:
    Task<QVariant> targets();
    Task<QVariant> capture(QVariantMap arguments);
    Task<QVariant> recognize(QByteArray picture);
    template <class Work> Task<std::invoke_result_t<Work, ScreenCapturer &>> see(Work work);
    IdleReleasedWorker<ScreenCapturer> &capturer_;
    OcrService &reader_;
    struct Region {
        ResizedArea area;
        QImage picture;
        QString key;  // of that
    };
    QMap<QString, Region> regions_;  // by ID
};

/// Describes a window for the selection.
GameProfileTarget targetOf(const OpenWindow &window);
