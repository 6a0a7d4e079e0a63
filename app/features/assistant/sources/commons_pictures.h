#pragma once
#include "commons_image.h"
#include "core/http/http.h"
#include "core/json/json.h"
#include "core/scoped_stop_source.h"
#include "core/waiting.h"
#include <QImage>
#include <QtQml/qqmlregistration.h>

/// A thumbnail with its attribution.
struct CommonsThumbnail {
    QString attribution;
    QImage image;
    QUrl page;
};

/// Searches Wikimedia Commons and downloads thumbnails. Returns nothing after a timeout and for
/// large or invalid responses.
class CommonsPictures : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
public:
    CommonsPictures(HttpClient &web, QByteArray server) : web_(web), server_(std::move(server)) {}
    /// Returns at most three images, or nothing if the search failed.
    Task<std::optional<QList<CommonsImageFile>>> search(QString query) {
        return inTime(&CommonsPictures::find, query);
    }
    Task<std::optional<CommonsThumbnail>> thumbnail(CommonsImageFile file) {
        return inTime(&CommonsPictures::fetch, file);
    }

private:
    template <class T> using Found = Task<std::optional<T>>;
    template <class T, class Wanted> Found<T> inTime(
        Found<T> (CommonsPictures::*get)(Wanted, std::stop_token), Wanted wanted) {
        const ScopedStopSource request;
        const auto getting = (this->*get)(wanted, request.get_token());
        const bool there = co_await waitWithTimeout(*this, std::chrono::seconds(10), getting);
        if (!there) co_return std::nullopt;
        co_return co_await getting;
    }
    Found<QList<CommonsImageFile>> find(QString query, std::stop_token stop);
    Found<CommonsThumbnail> fetch(CommonsImageFile file, std::stop_token stop);
    Task<QByteArray> download(QUrl url, qsizetype most, QByteArrayList types, std::stop_token stop);
    Task<Json> ask(QList<std::pair<QString, QString>> query, qsizetype most, std::stop_token stop);
    QByteArray addressOf(const QUrl &url) const;
    HttpClient &web_;
    const QByteArray server_;
    const QByteArray agent_ = "Quelta (+https://quelta.example/)";  // required by their API policy
};
