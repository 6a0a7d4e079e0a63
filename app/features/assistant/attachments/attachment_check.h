#pragma once
#include "chat_message.h"
#include <QUrl>

enum class AttachmentKind { image, pdf, text };

/// Why a file can't be sent.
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

/// A file that the learner chose. One that is too large need not be read.
struct AttachmentCandidate {
    QString name, mimeType;
    QByteArray bytes;
    qint64 size = bytes.size();
    QUrl source = {};
    std::optional<AttachmentKind> kind() const;
};

/// A file that may be sent.
struct AcceptedAttachment {
    AttachmentKind kind;
    QString name, mimeType;
    QByteArray bytes;
    std::optional<int> pageCount = {};
    QUrl source = {};  // where it lies
    ChatContentBlock toBlock(const QString &id) const;
};

struct CheckedAttachments {
    QList<AcceptedAttachment> accepted;
    // of the first that is refused
    AttachmentRejection::Value rejection = AttachmentRejection::None;
};
/// A question takes five pictures and one other file, together with those that it has already.
CheckedAttachments checkAttachments(
    const QList<AttachmentCandidate> &candidates, const QList<AcceptedAttachment> &already);
