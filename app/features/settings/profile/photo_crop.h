#pragma once
#include "core/view_model.h"
#include "photo.h"

struct PhotoCropState {
    VALUE(PhotoCropState)
    QML_VALUE_TYPE(photoCropState)
    FIELD(QSizeF, size);  // of the rotated image
    FIELD(PhotoCut, cut);
};

/// Selects a square in an image.
class PhotoCrop : public ViewModel {
    VIEW_MODEL(PhotoCropState)
public:
    enum Corner { NoCorner, TopLeft, TopRight, BottomLeft, BottomRight };
    Q_ENUM(Corner)

    explicit PhotoCrop(QImage photo);
    const QImage &photo() const { return photo_; }
    Q_INVOKABLE void moveTo(QPointF middle);
    /// Moves a corner. The opposite one stays.
    void pull(Corner corner, QPointF to);
    Q_INVOKABLE int cornerAt(QPointF place, double reach) const;
    /// Starts dragging the corner at this position, or otherwise the whole square. Returns the
    /// corner.
    Q_INVOKABLE int grab(QPointF place, double reach);
    Q_INVOKABLE void drag(QPointF to);
    /// A factor above 1 enlarges the square.
    Q_INVOKABLE void zoom(double factor);
    /// Rotates by quarter turns clockwise.
    Q_INVOKABLE void turn(int quarters);
    Q_INVOKABLE void reset();

private:
    void place(QPointF middle, double side);
    double smallest() const { return std::min(state_.size.width(), state_.size.height()) / 5; }
    const QImage photo_;
    Corner grabbed_ = NoCorner;
    QPointF grip_;  // offset from the pointer to the dragged corner or square
};
