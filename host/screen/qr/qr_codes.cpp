/*
 * Converts the picture to tightly packed grey pixels, lets zbar search them for QR codes only, and
 * adds the contents to the caller's list.
 */
#include <QImage>
#include <zbar.h>

/// Returns the different contents of all QR codes in an image.
extern "C" Q_DECL_EXPORT void readQrCodes(const QImage &picture, QStringList &payloads) {
    const QImage grey = picture.convertToFormat(QImage::Format_Grayscale8);
    QByteArray pixels;  // without row padding
    for (int y = 0; y < grey.height(); ++y)
        pixels.append(reinterpret_cast<const char *>(grey.constScanLine(y)), grey.width());
    // zbar doesn't copy the pixels, so they must outlive this image.
    zbar::Image image(unsigned(grey.width()), unsigned(grey.height()), "Y800", pixels.constData(),
        size_t(pixels.size()));
    zbar::ImageScanner scanner;
    // Turns off all kinds of codes first; the reverse order would disable QR codes too.
    scanner.set_config(zbar::ZBAR_NONE, zbar::ZBAR_CFG_ENABLE, 0);
    scanner.set_config(zbar::ZBAR_QRCODE, zbar::ZBAR_CFG_ENABLE, 1);
    scanner.scan(image);
    for (auto symbol = image.symbol_begin(); symbol != image.symbol_end(); ++symbol)
        payloads += QString::fromStdString(symbol->get_data());
    payloads.removeDuplicates();
}
