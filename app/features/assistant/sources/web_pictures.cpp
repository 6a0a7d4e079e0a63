/*
 * Chooses the pictures for a reply, where search results take precedence over linked files, and
 * loads a single picture once QML has set up its item.
 */
#include "web_pictures.h"
#include "features/assistant/replies/search_link.h"

QList<QUrl> WebPictures::links() const {
    QList<QUrl> links;
    for (const WebSource &source : sources_) links += source.url;
    return links + commonsLinksIn(text_);
}

QStringList WebPictures::names() const {
    QStringList names;
    for (const CommonsImageFile &file : found_) names += file.name;
    if (!names.isEmpty()) return names;
    for (const QUrl &link : links()) {
        const auto file = CommonsImageFile::fromUri(link);
        // Takes at most three different files and skips links to anything else.
        if (file && !names.contains(file->name) && names.size() < 3) names += file->name;
    }
    return names;
}

QString WebPictures::suggestion() const {
    for (const QUrl &link : links())
        if (const auto query = commonsImageQueryFromUri(link)) return *query;
    return {};
}

QUrl WebPictures::moreAt() const { return SearchLink{query_, true}.url(); }

Task<> WebPictures::fetch(QString query) {
    query_ = query;
    search_ = Running;
    emit changed();
    const auto found = co_await commons_->search(query);
    search_ = !found ? Failed : found->isEmpty() ? Empty : Done;
    // A failed search clears earlier results, so names() falls back to the links.
    found_ = found.value_or(QList<CommonsImageFile>());
    emit changed();
}

void CommonsPicture::componentComplete() {
    RoundPicture::componentComplete();
    fetch().detach();
}

Task<> CommonsPicture::fetch() {
    const auto found = co_await commons_->thumbnail(file_);
    failed_ = !found || found->image.isNull();
    // Attribution and page are kept even if the image couldn't be decoded.
    if (found) {
        attribution_ = found->attribution;
        page_ = found->page;
    }
    // A null image has height 0, so the ratio is left alone after a failure.
    if (!failed_) proportion_ = qreal(found->image.width()) / found->image.height();
    show(failed_ ? QImage() : found->image);
}
