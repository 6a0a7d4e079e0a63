#pragma once
#include "avatar_cache.h"
#include "round_picture.h"

/// A learner's picture, cut to a circle. Until it is there, nothing is drawn.
class AvatarPicture : public RoundPicture {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString address READ address WRITE setAddress NOTIFY changed FINAL)
public:
    QString address() const { return address_; }
    void setAddress(const QString &address);

    /// The first letter of a name, as a reader sees it: an emoji is one, however many parts it has.
    Q_INVOKABLE static QString initialOf(const QString &name);

signals:
    /// It is there, and had to be waited for.
    void arrived();

private:
    Task<> fetch(Run);

    QString address_;
    LatestOnly fetches_;
};
