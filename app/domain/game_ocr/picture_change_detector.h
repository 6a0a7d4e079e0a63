#pragma once
#include <QImage>

/// Whether two images differ by at most a character, as with a blinking or moving icon beside the
/// text.
bool isNearlySame(const QImage &a, const QImage &b);

/// Selects the images that are worth a request, which costs the learner money: those that have
/// stopped changing and contain new text. Differences by a single character must persist longer,
/// since they may come from a blinking icon.
class PictureChangeDetector {
public:
    /// Must be called every half second.
    bool isNew(const QImage &picture);
    /// The image was sent.
    void know(const QImage &picture) { known_ = picture; }

private:
    QImage before_, known_;
    int still_ = 0;  // consecutive calls without changes
};
