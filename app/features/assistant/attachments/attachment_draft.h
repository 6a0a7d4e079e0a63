#pragma once
#include "attachment_check.h"
#include "core/latest_only.h"
#include "core/task.h"

/// An attachment as the composer shows it.
struct DraftAttachment {
    VALUE(DraftAttachment)
    QML_VALUE_TYPE(draftAttachment)
    FIELD(QString, name);
    FIELD(QString, mimeType);
    FIELD(QString, preview);  // `data:` URL of a thumbnail, for images
};

/// The attachments of a question that hasn't been sent. Never modifies the original files.
class AttachmentDraft : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QList<DraftAttachment> all READ all NOTIFY changed FINAL)
    Q_PROPERTY(int count READ count NOTIFY changed FINAL)
    Q_PROPERTY(bool reading READ isReading NOTIFY changed FINAL)  // files are being read
    Q_PROPERTY(QList<QUrl> files READ files NOTIFY changed FINAL)
    Q_PROPERTY(int roomForPhotos READ roomForPhotos NOTIFY changed FINAL)
public:
    const QList<DraftAttachment> &all() const { return shown_; }
    int count() const { return int(attachments_.size()); }
    bool isReading() const { return !unread_.isEmpty(); }
    QList<QUrl> files() const;
    int roomForPhotos() const;

    Q_INVOKABLE void add(const QList<QUrl> &files);
    /// Attaches the clipboard if it contains an image or files.
    Q_INVOKABLE bool paste();
    Q_INVOKABLE void remove(int place);
    Q_INVOKABLE void clear();
    /// Removes and returns all attachments for sending.
    QList<AcceptedAttachment> take();

signals:
    void changed();
    /// `rejection` is the `AttachmentRejection` of the first invalid file, and `unknownFormat` that
    /// of an unsupported image.
    void refused(int rejection, const QString &unknownFormat);
    /// A file could not be read.
    void failed();

private:
    using Files = std::function<QList<QUrl>()>;  // called in the background
    void read(const Files &files);
    Task<> readAll(Run);
    QList<AcceptedAttachment> attachments_;
    QList<DraftAttachment> shown_;
    QList<Files> unread_;
    LatestOnly reading_;
};
