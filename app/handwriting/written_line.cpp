#include "written_line.h"

WrittenLine::WrittenLine(const QList<InkStroke> &ink, bool downwards) {
    for (const InkStroke &stroke : ink) {
        std::vector<QPointF> points;
        for (const InkPoint &point : stroke.points) points.push_back({point.x, point.y});
        strokes_.push_back(resample(points));
        Span x, y;
        for (const QPointF &point : strokes_.back()) {
            x.add({point.x(), point.x()});
            y.add({point.y(), point.y()});
        }
        spans_.push_back(downwards ? y : x);
        across_.add(downwards ? x : y);
        letter_ = std::max({letter_, x.length() * 0.7, y.length() * 0.7});
    }
    letter_ = std::max({letter_, across_.length(), along(0, size()).length() / 7});
}

bool WrittenLine::canSplitBefore(size_t at) const {
    return at == size() || along(0, at).to - along(at, size()).from < letter_ / 4;
}

bool WrittenLine::canBeOneCharacter(size_t from, size_t to) const {
    return along(from, to).length() <= letter_ * 1.6;
}

WrittenLine::Span WrittenLine::along(size_t from, size_t to) const {
    Span all;
    for (size_t i = from; i < to; ++i) all.add(spans_[i]);
    return all;
}
