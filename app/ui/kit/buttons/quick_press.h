#pragma once
#include <QElapsedTimer>
#include <QGuiApplication>
#include <QPointF>
#include <QStyleHints>

/// What makes a press the repetition of the one before. Two places drop such presses:
/// `ButtonBase` if a click would count twice, or another button of the page has taken its place,
/// and `StalePressFilter` if a key would, or if they were meant for a page, dialog or part that
/// isn't there any more.
inline bool isRecent(const QElapsedTimer &time, int intervals = 1) {
    return time.isValid() &&
        !time.hasExpired(intervals * QGuiApplication::styleHints()->mouseDoubleClickInterval());
}
inline bool isSamePlace(QPointF one, QPointF other) {
    return (one - other).manhattanLength() < QGuiApplication::styleHints()->startDragDistance();
}
