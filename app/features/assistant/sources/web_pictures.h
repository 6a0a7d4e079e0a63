/*
 * Two QML types for the pictures of a reply. The first decides which file names to offer, from
 * links in the sources and text or from a search started with find(), and the second loads and
 * shows one file. Both get the CommonsPictures object from QML and make their requests through it.
 * A change of the inputs emits linksChanged, which is passed on as changed so that the derived
 * properties are read again.
 */
#pragma once
#include "commons_pictures.h"
#include "core/value.h"
#include "features/ai/chat/web_source.h"
#include "round_picture.h"
#include <QtQml>

/// Images for a reply with web sources: linked ones, or the results of a search.
class WebPictures : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(CommonsPictures *commons MEMBER commons_ NOTIFY linksChanged FINAL)
    Q_PROPERTY(QList<WebSource> sources MEMBER sources_ NOTIFY linksChanged FINAL)
    Q_PROPERTY(QString text MEMBER text_ NOTIFY linksChanged FINAL)  // of the reply
    Q_PROPERTY(QStringList names READ names NOTIFY changed FINAL)
    // suggested search query
    Q_PROPERTY(QString suggestion READ suggestion NOTIFY changed FINAL)
    // last search query
    Q_PROPERTY(QString query READ query NOTIFY changed FINAL)
    Q_PROPERTY(Search search READ search NOTIFY changed FINAL)
    // URL of the search engine's image search
    Q_PROPERTY(QUrl moreAt READ moreAt NOTIFY changed FINAL)
public:
    // Failed means that no answer could be used, Empty that the search worked without finding a
    // picture.
    enum Search { None, Running, Failed, Empty, Done };
    Q_ENUM(Search)
    WebPictures() { connect(this, &WebPictures::linksChanged, this, &WebPictures::changed); }
    QStringList names() const;
    QString suggestion() const;
    QString query() const { return query_; }
    Search search() const { return search_; }
    QUrl moreAt() const;
    Q_INVOKABLE void find(const QString &query) { fetch(query).detach(); }

signals:
    void linksChanged();
    void changed();

private:
    QList<QUrl> links() const;
    Task<> fetch(QString query);
    QPointer<CommonsPictures> commons_;
    QList<WebSource> sources_;
    QString text_, query_;
    Search search_ = None;
    QList<CommonsImageFile> found_;
};

/// An image of Commons with its attribution. Loaded once.
class CommonsPicture : public RoundPicture {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(CommonsPictures *commons MEMBER commons_ NOTIFY changed FINAL)
    Q_PROPERTY(QString name READ name WRITE setName NOTIFY changed FINAL)
    Q_PROPERTY(QString attribution READ attribution NOTIFY changed FINAL)
    Q_PROPERTY(QUrl page READ page NOTIFY changed FINAL)
    // aspect ratio
    Q_PROPERTY(qreal proportion READ proportion NOTIFY changed FINAL)
    Q_PROPERTY(bool failed READ failed NOTIFY changed FINAL)
public:
    QString name() const { return file_.name; }
    void setName(const QString &name) { file_.name = name; }
    QString attribution() const { return attribution_; }
    // Until the thumbnail has been fetched, the page is derived from the file name.
    QUrl page() const { return page_.isEmpty() ? file_.page() : page_; }
    qreal proportion() const { return proportion_; }
    bool failed() const { return failed_; }

private:
    // Loading starts here because QML has set the initial commons and name by then.
    void componentComplete() override;
    Task<> fetch();
    QPointer<CommonsPictures> commons_;
    CommonsImageFile file_;
    QString attribution_;
    QUrl page_;
    // A placeholder of 3:2 until the size of the image is known.
    qreal proportion_ = 1.5;
    bool failed_ = false;
};
