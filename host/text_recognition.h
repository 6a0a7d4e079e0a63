#pragma once
#include "native/host_channels.h"
#include <QThreadPool>
#include <stop_token>

class PictureReader;

/// Reads the text in pictures for the application: one after another, in the background.
class TextRecognition : public QObject {
public:
    explicit TextRecognition(HostChannels &channels);
    ~TextRecognition() override;

private:
    Task<QVariant> recognize(QByteArray file);
    Task<> letGo(Run unused);
    QVariantList read(const QByteArray &file);

    Latest uses_;
    std::stop_source end_;
    std::unique_ptr<PictureReader> reader_;  // touched by the worker only
    QThreadPool worker_;
};
