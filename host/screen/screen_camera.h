#pragma once
#include <QImage>

/// What the system shows of the screen. This is all that another system needs anew. One thread uses it.
class ScreenCamera {
public:
    virtual ~ScreenCamera() = default;
    /// Whether anything may have been drawn there since the last picture of it.
    virtual bool hasDrawn(const QRect &area) = 0;
    /// How an area looks now, without the windows of this program.
    virtual QImage capture(const QRect &area) = 0;
    /// Whether a window lies there whose picture can be had.
    virtual bool sees(QPoint place) = 0;
};
