#pragma once
#include "domain/game_ocr/capture_messages.h"
#include "host/hired.h"
#include "host/text_recognition.h"
#include "screen_camera.h"

/// Takes pictures of parts of a certain window or screen for the application, and reads them. Other
/// windows may cover it.
class ProfileCapture : public QObject {
public:
    ProfileCapture(HostChannels &app, Hired<ScreenCamera> &camera, TextRecognition &reader);

private:
    Task<QVariant> targets();
    Task<QVariant> capture(QVariantMap arguments);
    Task<QVariant> recognize(QByteArray picture);
    template <class Work> Task<std::invoke_result_t<Work, ScreenCamera &>> see(Work work);
    Hired<ScreenCamera> &camera_;
    TextRecognition &reader_;
};

/// How a region of a picture looks. A preview is small, and otherwise the picture is left out when
/// it is as it was before.
GameProfileFrame frameOf(
    const QImage &whole, const GameProfileRegion &region, const QString &keyBefore, bool preview);
/// A window as the learner finds it among others.
GameProfileTarget targetOf(const OpenWindow &window);
