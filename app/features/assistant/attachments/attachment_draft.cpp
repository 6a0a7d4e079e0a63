#include "attachment_draft.h"
#include "core/background.h"
#include "core/clipboard.h"
#include "core/picture.h"
#include <QBuffer>
#include <QClipboard>
#include <QFileInfo>
#include <QGuiApplication>
#include <QMimeData>
#include <QMimeDatabase>
#include <QPainter>

namespace {

constexpr int longestSide = 1600, previewSide = 80, mostPhotos = 5;
constexpr qint64 largestRead = 20 << 20;

/// Replaces transparency by white instead of black.
QByteArray jpegOf(const QImage &image) {
    QByteArray file;
    QBuffer buffer(&file);
    QImage paper(image.size(), QImage::Format_RGB32);
    paper.fill(Qt::white);
    QPainter(&paper).drawImage(0, 0, image);
    paper.save(&buffer, "JPEG", 85);
    return file;
}

/// Scales photos to the maximum resolution of the models. Their type is detected from the content,
/// not from the file name.
AttachmentCandidate photo(const QString &name, const QByteArray &file) {
    const QImage image = decodeWithin(file, longestSide);
    if (!image.isNull()) return {.name = name, .mimeType = "image/jpeg", .bytes = jpegOf(image)};
    const bool isImage = QMimeDatabase().mimeTypeForData(file).name().startsWith("image/");
    return {.unknownFormat = isImage ? unknownFormatOf(file) : QString()};
}

/// Contains the image, so that it can be saved with the draft.
QUrl storableAddress(const QByteArray &picture) {
    return QUrl::fromEncoded("data:image/jpeg;base64," + photo({}, picture).bytes.toBase64());
}

/// A stored attachment has its name in the fragment of its address.
AttachmentCandidate readCandidate(const QUrl &file) {
    if (file.scheme() == "data") return photo({}, contentsOf(file));
    const QFileInfo info(file.toLocalFile());
    const QString name = file.hasFragment() ? file.fragment(QUrl::FullyDecoded) : info.fileName();
    const QMimeDatabase types;
    const QString byName = types.mimeTypeForFile(name, QMimeDatabase::MatchExtension).name();
    const QString type = byName == "application/octet-stream"
        ? types.mimeTypeForFile(info, QMimeDatabase::MatchContent).name()
        : byName;
    if (!info.isReadable()) throw std::runtime_error("A file can't be read");
    if (type.startsWith("image/")) return photo(name, contentsOf(file));
    return {.name = name,
        .mimeType = type,
        .bytes = info.size() > largestRead ? QByteArray() : contentsOf(file),
        .size = info.size()};
}

DraftAttachment shownOf(const AcceptedAttachment &attachment) {
    DraftAttachment shown;
    shown.name = attachment.name;
    shown.mimeType = attachment.mimeType;
    if (attachment.kind == AttachmentKind::image)
        shown.preview = "data:image/jpeg;base64," +
            jpegOf(decodeSquare(attachment.bytes, previewSide)).toBase64();
    return shown;
}

struct Read {
    CheckedAttachments checked;
    QList<DraftAttachment> shown;
    bool complete = true;  // every file could be read
};

Read readFiles(const QList<QUrl> &files, const QList<AcceptedAttachment> &already) {
    Read read;
    QList<AttachmentCandidate> candidates;
    for (const QUrl &file : files) {
        try {
            candidates += readCandidate(file);
            candidates.last().source = file;
        } catch (const std::exception &) { read.complete = false; }
    }
    read.checked = checkAttachments(candidates, already);
    for (const AcceptedAttachment &attachment : std::as_const(read.checked.accepted))
        read.shown += shownOf(attachment);
    return read;
}

}  // namespace

QList<QUrl> AttachmentDraft::files() const {
    QList<QUrl> files;
    for (const AcceptedAttachment &attachment : attachments_) files += attachment.source;
    return files;
}

int AttachmentDraft::roomForPhotos() const {
    return mostPhotos -
        int(std::ranges::count(attachments_, AttachmentKind::image, &AcceptedAttachment::kind));
}

void AttachmentDraft::read(const Files &files) {
    unread_ += files;
    if (unread_.size() == 1) readAll(reading_.start()).detach();
    emit changed();
}

/// Reads one selection after another, so that the limits apply to all of them together.
Task<> AttachmentDraft::readAll(Run) {
    while (!unread_.isEmpty()) {
        const Read read = co_await inBackground([files = unread_.first(), already = attachments_] {
            return readFiles(files(), already);
        });
        attachments_ += read.checked.accepted;
        shown_ += read.shown;
        if (!read.complete) emit failed();
        else if (read.checked.rejection != AttachmentRejection::None)
            emit refused(read.checked.rejection, read.checked.unknownFormat);
        unread_.removeFirst();
        emit changed();
    }
}

void AttachmentDraft::add(const QList<QUrl> &files) {
    read([files] { return files; });
}

void AttachmentDraft::clear() {
    reading_.cancel();
    unread_.clear();
    take();
}

bool AttachmentDraft::paste() {
    const QMimeData *copied = QGuiApplication::clipboard()->mimeData();
    if (!copied) return false;
    const QList<QUrl> files = copiedFiles(*copied);
    if (!files.isEmpty()) {
        add(files);
        return true;
    }
    // spreadsheets and others also copy an image of their text
    if (copied->hasFormat("text/plain")) return false;
    const QByteArray picture = copiedPicture(*copied);
    if (picture.isEmpty()) return false;
    read([picture] { return QList{storableAddress(picture)}; });
    return true;
}

void AttachmentDraft::remove(int place) {
    attachments_.removeAt(place);
    shown_.removeAt(place);
    emit changed();
}

QList<AcceptedAttachment> AttachmentDraft::take() {
    const auto taken = std::exchange(attachments_, {});
    shown_.clear();
    emit changed();
    return taken;
}
