#pragma once
#include "features/ai/chat/chat_message.h"
#include <QUrl>

enum class AttachmentKind { image, pdf, text };

/// Why a file can't be attached.
namespace AttachmentRejection {
Q_NAMESPACE
QML_ELEMENT
enum Value {
    None,
    UnsupportedType,
    TooManyImages,
    OneFileOnly,
    TextTooLarge,
    TextNotUtf8,
    PdfTooLarge,
    PdfTooManyPages,
    PdfPagesUnknown
};
Q_ENUM_NS(Value)
}  // namespace AttachmentRejection

/// A selected file. `bytes` may be empty if it is too large.
struct AttachmentCandidate {
    QString name, mimeType;
    QByteArray bytes;
    qint64 size = bytes.size();
    QUrl source = {};
    QString unknownFormat = {};  // of an image that can't be read, such as "HEIC"
    std::optional<AttachmentKind> kind() const;
};

/// A valid attachment.
struct AcceptedAttachment {
    AttachmentKind kind;
    QString name, mimeType;
    QByteArray bytes;
    std::optional<int> pageCount = {};
    QUrl source = {};  // original location
    ChatContentBlock toBlock(const QString &id) const;
};

struct CheckedAttachments {
    QList<AcceptedAttachment> accepted;
    // of the first rejected file
    AttachmentRejection::Value rejection = AttachmentRejection::None;
    QString unknownFormat = {};
};
/// Allows five images and one other file per question, including those already attached.
CheckedAttachments checkAttachments(
    const QList<AttachmentCandidate> &candidates, const QList<AcceptedAttachment> &already);
