/*
 * Shows the picture of an address at once if it is cached, and otherwise clears the old one and
 * downloads.
 */
#include "avatar_picture.h"
#include "core/app_engine.h"
#include <QTextBoundaryFinder>

void AvatarPicture::setAddress(const QString &address) {
    if (address == address_) return;
    address_ = address;
    const Run run = fetches_.start();
    const auto *pictures = AppEngine::of(this).provided<AvatarCache>();
    show(pictures->cached(address));
    if (!there() && !address.isEmpty()) fetch(run).detach();
}

Task<> AvatarPicture::fetch(Run) {
    auto *pictures = AppEngine::of(this).provided<AvatarCache>();
    show(co_await pictures->fetch(address_));
    if (there()) emit arrived();
}

QString AvatarPicture::initialOf(const QString &name) {
    // An empty name has no next boundary, and `left(-1)` returns it as it is. Upper case may be
    // longer: "ß" becomes "SS".
    return name.left(QTextBoundaryFinder(QTextBoundaryFinder::Grapheme, name).toNextBoundary())
        .toUpper();
}
