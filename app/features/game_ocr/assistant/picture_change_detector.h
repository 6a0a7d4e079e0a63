#pragma once
#include <QImage>

/// Whether two pictures of a place differ by no more than a letter, as when a sign blinks or moves
/// beside a line.
bool hardlyDiffer(const QImage &a, const QImage &b);

/// Tells which pictures of a place are worth a question, as each costs the learner money: one that
/// rests, and shows another text than the one before. What differs by a single letter has to rest
/// longer than a sign does.
class PictureChangeDetector {
public:
    /// Tell it of the place every half second.
    bool isNew(const QImage &picture);
    /// Something moves behind the text without end.
    bool neverRests() const { return changes_ > 8; }
    /// It was asked about.
    void know(const QImage &picture) { known_ = picture; }

private:
    QImage before_, known_;
    int rests_ = 0, changes_ = 0;  // how often in a row
};
