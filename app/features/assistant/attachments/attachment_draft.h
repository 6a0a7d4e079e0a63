#pragma once
#include "attachment_check.h"
#include "core/task.h"

/// What the composer shows of a file that waits to be sent.
struct DraftAttachment {
    VALUE(DraftAttachment)
    QML_VALUE_TYPE(draftAttachment)
    FIELD(QString, name);
    FIELD(QString, mimeType);
    FIELD(QString, preview);  // the address of a small picture, if it is one
};

/// The photos and the file that wait in a composer. The learner's own files are only read.
class AttachmentDraft : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QList<DraftAttachment> all READ all NOTIFY changed FINAL)
    Q_PROPERTY(int count READ count NOTIFY changed FINAL)
    Q_PROPERTY(bool reading READ isReading NOTIFY changed FINAL)  // more are on their way
    Q_PROPERTY(QList<QUrl> files READ files NOTIFY changed FINAL)
    Q_PROPERTY(int roomForPhotos READ roomForPhotos NOTIFY changed FINAL)
public:
    const QList<DraftAttachment> &all() const { return shown_; }
    int count() const { return int(attachments_.size()); }
    bool isReading() const { return reading_ > 0; }
    QList<QUrl> files() const;
    int roomForPhotos() const;

    Q_INVOKABLE void add(const QList<QUrl> &files) { read(files).start(); }
    /// Adds what was copied, if that is a picture or files.
    Q_INVOKABLE bool paste();
    Q_INVOKABLE void remove(int place);
    /// Hands everything over to whoever sends it.
    QList<AcceptedAttachment> take();

signals:
    void changed();
    /// An `AttachmentRejection` of the first file that can't be sent.
    void refused(int rejection);
    /// A file could not be read.
    void failed();

private:
    Task<> read(QList<QUrl> files);
    Task<> readPicture(QByteArray picture);
    QList<AcceptedAttachment> attachments_;
    QList<DraftAttachment> shown_;
    int reading_ = 0;
};
