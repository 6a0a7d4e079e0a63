#pragma once
#include "hired.h"
#include "native/host_channels.h"
#include "picture_reader/picture_reader.h"

/// Reads the text in pictures: one after another, in the background.
class TextRecognition : public QObject {
public:
    /// The application may ask for the lines of a picture's file.
    explicit TextRecognition(HostChannels &channels);
    ~TextRecognition() override { end_.request_stop(); }
    /// The lines of text in the order in which they are read.
    Task<QList<ReadLine>> read(QImage picture);

private:
    Task<QVariant> recognize(QByteArray file);

    std::stop_source end_;
    Hired<PictureReader> reader_;
};
