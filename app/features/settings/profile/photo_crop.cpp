#include "photo_crop.h"

PhotoCrop::PhotoCrop(QImage photo) : ViewModel(Ready), photo_(std::move(photo)) { reset(); }

void PhotoCrop::reset() {
    const QSizeF size = photo_.size();
    publish({.size = size});
    place(QRectF({}, size).center(), std::min(size.width(), size.height()));
}

void PhotoCrop::turn(int quarters) {
    change([=](auto &s) {
        s.cut.turns = (s.cut.turns + quarters) % 4;
        for (int i = 0; i < quarters; ++i) {
            s.cut.frame = QTransform(0, 1, -1, 0, s.size.height(), 0).mapRect(s.cut.frame);
            s.size.transpose();
        }
    });
}

void PhotoCrop::moveTo(QPointF middle) { place(middle, state_.cut.frame.width()); }

void PhotoCrop::zoom(double factor) {
    place(state_.cut.frame.center(), state_.cut.frame.width() * factor);
}

void PhotoCrop::pull(Corner corner, QPointF to) {
    const QRectF frame = state_.cut.frame;
    const bool right = corner == TopRight || corner == BottomRight,
               low = corner == BottomLeft || corner == BottomRight;
    const QPointF fixed(right ? frame.left() : frame.right(), low ? frame.top() : frame.bottom());
    const double across = right ? to.x() - fixed.x() : fixed.x() - to.x(),
                 down = low ? to.y() - fixed.y() : fixed.y() - to.y();
    const double room = std::min(right ? state_.size.width() - fixed.x() : fixed.x(),
        low ? state_.size.height() - fixed.y() : fixed.y());
    const double side = std::clamp((across + down) / 2, smallest(), room);
    place(fixed + QPointF(right ? side : -side, low ? side : -side) / 2, side);
}

static QPointF placeOf(PhotoCrop::Corner corner, const QRectF &frame) {
    switch (corner) {
    case PhotoCrop::TopLeft: return frame.topLeft();
    case PhotoCrop::TopRight: return frame.topRight();
    case PhotoCrop::BottomLeft: return frame.bottomLeft();
    case PhotoCrop::BottomRight: return frame.bottomRight();
    case PhotoCrop::NoCorner: return frame.center();
    }
}

int PhotoCrop::cornerAt(QPointF place, double reach) const {
    for (const Corner corner : {TopLeft, TopRight, BottomLeft, BottomRight}) {
        const QPointF way = placeOf(corner, state_.cut.frame) - place;
        if (std::max(std::abs(way.x()), std::abs(way.y())) < reach) return corner;
    }
    return NoCorner;
}

int PhotoCrop::grab(QPointF place, double reach) {
    grabbed_ = Corner(cornerAt(place, reach));
    grip_ = placeOf(grabbed_, state_.cut.frame) - place;
    return grabbed_;
}

void PhotoCrop::drag(QPointF to) {
    if (grabbed_ == NoCorner) moveTo(to + grip_);
    else pull(grabbed_, to + grip_);
}

void PhotoCrop::place(QPointF middle, double side) {
    side = std::clamp(side, smallest(), std::min(state_.size.width(), state_.size.height()));
    const double x = std::clamp(middle.x() - side / 2, 0.0, state_.size.width() - side),
                 y = std::clamp(middle.y() - side / 2, 0.0, state_.size.height() - side);
    change([&](auto &s) { s.cut.frame = {x, y, side, side}; });
}
