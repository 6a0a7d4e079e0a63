#pragma once
#include "core/view_model.h"
#include "photo.h"

struct PhotoCropState {
    VALUE(PhotoCropState)
    QML_VALUE_TYPE(photoCropState)
    FIELD(QSizeF, size);  // of the photo, as it is turned
    FIELD(PhotoCut, cut);
};

/// Places a square on a photo. It never leaves it.
class PhotoCrop : public ViewModel {
    VIEW_MODEL(PhotoCropState)
public:
    enum Corner { NoCorner, TopLeft, TopRight, BottomLeft, BottomRight };
    Q_ENUM(Corner)

    explicit PhotoCrop(QImage photo);
    const QImage &photo() const { return photo_; }
    Q_INVOKABLE void moveTo(QPointF middle);
    /// Draws a corner to a place; the opposite one stays.
    void pull(Corner corner, QPointF to);
    Q_INVOKABLE int cornerAt(QPointF place, double reach) const;
    /// Takes hold of the corner there, or else of the whole square, and tells which it was.
    Q_INVOKABLE int grab(QPointF place, double reach);
    Q_INVOKABLE void drag(QPointF to);
    /// A factor above 1 shows more of the photo.
    Q_INVOKABLE void zoom(double factor);
    /// Quarters of a full turn, clockwise.
    Q_INVOKABLE void turn(int quarters);
    Q_INVOKABLE void reset();

private:
    void place(QPointF middle, double side);
    double smallest() const { return std::min(state_.size.width(), state_.size.height()) / 5; }
    const QImage photo_;
    Corner grabbed_ = NoCorner;
    QPointF grip_;  // from the pointer to what was grabbed
};
