#include "written_line.h"

WrittenLine::WrittenLine(const QList<InkStroke> &ink) {
    Span height;
    for (const InkStroke &stroke : ink) {
        std::vector<QPointF> points;
        for (const InkPoint &point : stroke.points) points.push_back({point.x, point.y});
        strokes_.push_back(resample(points));
        Span x, y;
        for (const QPointF &point : strokes_.back()) {
            x.add({point.x(), point.x()});
            y.add({point.y(), point.y()});
        }
        widths_.push_back(x);
        height.add(y);
        height_ = std::max({height_, x.length() * 0.7, y.length() * 0.7});
    }
    height_ = std::max({height_, height.length(), across(0, size()).length() / 7});
}

bool WrittenLine::canSplitBefore(size_t at) const {
    return at == size() || across(0, at).to - across(at, size()).from < height_ / 4;
}

bool WrittenLine::canBeOneCharacter(size_t from, size_t to) const {
    return across(from, to).length() <= height_ * 1.6;
}

WrittenLine::Span WrittenLine::across(size_t from, size_t to) const {
    Span all;
    for (size_t i = from; i < to; ++i) all.add(widths_[i]);
    return all;
}
