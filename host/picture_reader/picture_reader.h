#pragma once
#include <QImage>
#include <stop_token>

struct ReadLine {
    QString text;
    double confidence = 0;  // from 0 to 1
    QRectF box = {};        // where it stands in the picture
    bool column = false;    // read downwards
};

/// Reads Japanese text in pictures. It lives in a library of its own: what it works with takes half a second to load, and hundreds of megabytes.
class PictureReader {
public:
    virtual ~PictureReader() = default;
    /// Gives the lines in the order in which they are read. When it is told to stop, the rest is missing.
    virtual QList<ReadLine> read(const QImage &picture, std::stop_token stop = {}) = 0;
};
