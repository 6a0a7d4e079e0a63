#pragma once
#include "seen_text.h"
#include <cmath>

// Messages between application and host for capturing a window or screen.

/// A window of another program, or a whole screen.
struct GameProfileTarget {
    VALUE(GameProfileTarget)
    QML_VALUE_TYPE(gameProfileTarget)
    FIELD(QString, id);     // valid while the window exists
    FIELD(QString, kind);   // "window" or "display"
    FIELD(QString, appId);  // identifies the program in later sessions
    FIELD(QString, title);
    FIELD(QString, label);

    Q_PROPERTY(bool isDisplay READ isDisplay FINAL)
    bool isDisplay() const { return kind == "display"; }
    bool isValid() const { return (kind == "window" || isDisplay()) && !appId.isEmpty(); }
};

/// A region of a target, relative to its width and height.
struct GameProfileRegion {
    VALUE(GameProfileRegion)
    FIELD(QString, id);
    FIELD(double, x) = 0;
    FIELD(double, y) = 0;
    FIELD(double, width) = 1;
    FIELD(double, height) = 1;
    // size of the target when the region was drawn; unknown for those of earlier versions
    OPTIONAL(int, drawnWidth);
    OPTIONAL(int, drawnHeight);
    // without the bars around the game, if they were seen
    OPTIONAL(int, contentWidth);
    OPTIONAL(int, contentHeight);

    bool isValid() const {
        const double most = 1 + 1e-9;  // tolerance for rounding
        return !id.isEmpty() && x >= 0 && x < 1 && y >= 0 && y < 1 && width > 0 && height > 0 &&
            x + width <= most && y + height <= most;
    }
};

/// The current content of a region. The image is missing if nothing has changed.
struct GameProfileFrame {
    VALUE(GameProfileFrame)
    FIELD(QString, id);
    FIELD(QString, frameKey);  // hash of the pixels
    OPTIONAL(QByteArray, bytes);
    OPTIONAL(QByteArray, recognitionBytes);  // scaled down if the image is too large
    OPTIONAL(GameProfileRegion, place);      // in the current target, only for a preview

    QByteArray picture() const { return bytes ? *bytes : recognitionBytes.value_or(QByteArray()); }
};

/// The text recognized in a region.
struct GameProfileRecognition {
    VALUE(GameProfileRecognition)
    FIELD(QString, status);  // "ok", "empty", "cancelled" or "error"
    FIELD(QString, text);
    FIELD(QString, code);
    FIELD(QList<SeenRow>, rows);
    FIELD(bool, isSure) = true;
};
