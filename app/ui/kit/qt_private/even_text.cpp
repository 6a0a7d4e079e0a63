#include "even_text.h"
#include <QFontMetricsF>
#include <private/qquicktext_p_p.h>

// By itself each line begins at its top, and the taller letters of another font push all others
// down.
QSGNode *EvenText::updatePaintNode(QSGNode *old, UpdatePaintNodeData *data) {
    const qreal ascent = QFontMetricsF(font()).ascent();
    const auto spread = [&](const QTextLayout &layout, int first) {
        for (int i = 0; i < layout.lineCount(); ++i) {
            QTextLine line = layout.lineAt(i);
            line.setPosition({line.x(), (first + i) * lineHeight() + ascent - line.ascent()});
        }
    };
    if (lineHeightMode() == FixedHeight) {
        const auto *text = QQuickTextPrivate::get(this);
        spread(text->layout, 0);
        if (text->elideLayout) spread(*text->elideLayout, lineCount() - 1);
    }
    return QQuickText::updatePaintNode(old, data);
}
