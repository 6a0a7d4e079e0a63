#pragma once
#include "core/value.h"
#include <cmath>

// What the application and its host say to each other about reading a certain window or screen.

/// What can be read: a window of another program, or a whole screen.
struct GameProfileTarget {
    VALUE(GameProfileTarget)
    QML_VALUE_TYPE(gameProfileTarget)
    FIELD(QString, id);     // as long as it is there
    FIELD(QString, kind);   // "window" or "display"
    FIELD(QString, appId);  // by this it is found again another day
    FIELD(QString, title);
    FIELD(QString, label);

    Q_PROPERTY(bool isDisplay READ isDisplay FINAL)
    bool isDisplay() const { return kind == "display"; }
    bool isValid() const { return (kind == "window" || isDisplay()) && !appId.isEmpty(); }
};

/// A part of a target, in fractions of its width and height.
struct GameProfileRegion {
    VALUE(GameProfileRegion)
    FIELD(QString, id);
    FIELD(double, x) = 0;
    FIELD(double, y) = 0;
    FIELD(double, width) = 1;
    FIELD(double, height) = 1;

    bool isValid() const {
        const double most = 1 + 1e-9;  // sums of fractions are rounded
        return !id.isEmpty() && x >= 0 && x < 1 && y >= 0 && y < 1 && width > 0 && height > 0 &&
            x + width <= most && y + height <= most;
    }
};

/// How a region looks now. The picture comes only when it has changed.
struct GameProfileFrame {
    VALUE(GameProfileFrame)
    FIELD(QString, id);
    FIELD(QString, frameKey);  // the same pixels always have the same
    OPTIONAL(QByteArray, bytes);
    OPTIONAL(QByteArray, recognitionBytes);  // a smaller one, where the whole is too large

    QByteArray picture() const { return bytes ? *bytes : recognitionBytes.value_or(QByteArray()); }
};

/// What was read in the picture of a region.
struct GameProfileRecognition {
    VALUE(GameProfileRecognition)
    FIELD(QString, status);  // "ok", "empty", "cancelled" or "error"
    FIELD(QString, text);
    FIELD(QString, code);
};
