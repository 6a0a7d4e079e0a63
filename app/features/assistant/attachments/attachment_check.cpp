#include "attachment_check.h"
#include <QRegularExpression>
#include <QStringDecoder>

constexpr int mostImages = 5, mostPages = 50;
constexpr qint64 largestText = 200 << 10, largestPdf = 20 << 20, largestUncounted = 2 << 20;

std::optional<AttachmentKind> AttachmentCandidate::kind() const {
    const QString extension = name.contains('.') ? name.section('.', -1).toLower() : QString();
    if (mimeType.startsWith("image/")) return AttachmentKind::image;
    if (mimeType == "application/pdf" || extension == "pdf") return AttachmentKind::pdf;
    if (mimeType.startsWith("text/") ||
        QStringList{"txt", "md", "csv", "tsv", "json"}.contains(extension))
        return AttachmentKind::text;
    return {};
}

ChatContentBlock AcceptedAttachment::toBlock(const QString &id) const {
    if (kind == AttachmentKind::image) return ImageBlock{.id = id, .mimeType = mimeType};
    return FileBlock{.id = id,
        .name = name,
        .mimeType = mimeType,
        .sizeBytes = bytes.size(),
        .pageCount = pageCount};
}

static bool isUtf8(const QByteArray &bytes) {
    QStringDecoder decoder(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    const QString text = decoder(bytes);
    return !decoder.hasError();
}

/// Counts the page objects. Misses those in compressed object streams.
static int pagesOf(const QByteArray &pdf) {
    static const QRegularExpression page("/Type\\s*/Page(?![a-zA-Z])");
    int pages = 0;
    for (auto found = page.globalMatch(QString::fromLatin1(pdf)); found.hasNext(); found.next())
        ++pages;
    return pages;
}

static AttachmentRejection::Value rejectionOf(const AttachmentCandidate &candidate, int pages) {
    using namespace AttachmentRejection;
    switch (*candidate.kind()) {
    case AttachmentKind::image: return None;
    case AttachmentKind::text:
        return candidate.size > largestText ? TextTooLarge
            : !isUtf8(candidate.bytes)      ? TextNotUtf8
                                            : None;
    case AttachmentKind::pdf:
        if (candidate.size > largestPdf) return PdfTooLarge;
        if (pages > mostPages) return PdfTooManyPages;
        return pages == 0 && candidate.size > largestUncounted ? PdfPagesUnknown : None;
    }
    Q_UNREACHABLE();
}

CheckedAttachments checkAttachments(
    const QList<AttachmentCandidate> &candidates, const QList<AcceptedAttachment> &already) {
    CheckedAttachments checked;
    auto images = std::ranges::count(already, AttachmentKind::image, &AcceptedAttachment::kind);
    auto files = already.size() - images;
    for (const AttachmentCandidate &candidate : candidates) {
        const auto kind = candidate.kind();
        const int pages = kind == AttachmentKind::pdf && candidate.size <= largestPdf
            ? pagesOf(candidate.bytes)
            : 0;
        const auto rejection = !kind ? AttachmentRejection::UnsupportedType
            : kind == AttachmentKind::image && images >= mostImages
            ? AttachmentRejection::TooManyImages
            : kind != AttachmentKind::image && files > 0 ? AttachmentRejection::OneFileOnly
                                                         : rejectionOf(candidate, pages);
        if (rejection != AttachmentRejection::None) {
            if (checked.rejection == AttachmentRejection::None) {
                checked.rejection = rejection;
                checked.unknownFormat = candidate.unknownFormat;
            }
            continue;
        }
        ++(kind == AttachmentKind::image ? images : files);
        const QString mimeType = kind == AttachmentKind::image ? candidate.mimeType
            : kind == AttachmentKind::pdf                      ? "application/pdf"
                                                               : "text/plain";
        checked.accepted += {.kind = *kind,
            .name = candidate.name,
            .mimeType = mimeType,
            .bytes = candidate.bytes,
            .pageCount = pages ? std::optional(pages) : std::nullopt,
            .source = candidate.source};
    }
    return checked;
}
