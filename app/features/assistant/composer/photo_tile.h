#pragma once
#include "core/background.h"
#include "round_picture.h"

/// A square thumbnail, loaded on another thread.
class PhotoTile : public RoundPicture {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QUrl source READ source WRITE setSource NOTIFY changed FINAL)
    Q_PROPERTY(bool missing READ missing NOTIFY changed FINAL)  // not found, or not an image
public:
    const QUrl &source() const { return source_; }
    void setSource(const QUrl &source);
    bool missing() const { return missing_; }

private:
    Task<> read(Run run);
    QUrl source_;
    bool missing_ = false;
    LatestOnly reads_;
};
