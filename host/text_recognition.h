#pragma once
#include "hired.h"
#include "native/host_channels.h"
#include "picture_reader/picture_reader.h"

/// Reads the text in pictures: one after another, in the background.
class TextRecognition : public QObject {
public:
    /// The application may ask for the lines of a picture's file. Nobody waits longer than this for
    /// a picture whose turn has come.
    explicit TextRecognition(
        HostChannels &channels, std::chrono::milliseconds longest = std::chrono::seconds(30));
    /// The lines of text in the order in which they are read, with guesses if they are wanted.
    Task<QList<ReadLine>> read(QImage picture, std::stop_token stop = {}, bool guesses = false);

private:
    Task<QVariant> recognize(QByteArray file);

    const std::chrono::milliseconds longest_;
    Hired<PictureReader> reader_;
    StopAtEnd end_;
};

/// Lines as the application is told them.
QVariantList toMessage(const QList<ReadLine> &lines);
