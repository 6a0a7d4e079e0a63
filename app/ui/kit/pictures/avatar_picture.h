#pragma once
#include "avatar_cache.h"
#include "round_picture.h"

/// A round avatar. Invisible until it has loaded.
class AvatarPicture : public RoundPicture {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString address READ address WRITE setAddress NOTIFY changed FINAL)
public:
    QString address() const { return address_; }
    void setAddress(const QString &address);

    /// The first grapheme cluster of a name, since an emoji may consist of several characters.
    Q_INVOKABLE static QString initialOf(const QString &name);

signals:
    /// Loaded from the network rather than from the cache.
    void arrived();

private:
    Task<> fetch(Run);

    QString address_;
    LatestOnly fetches_;
};
