#include "even_text.h"
#include <QFontMetricsF>
#include <private/qquicktext_p_p.h>

/// Qt keeps Korean words together, but ends lines between them and Japanese letters or brackets.
/// What follows those without a space is a particle.
static QString withJoinedParticles(const QString &text) {
    constexpr QChar joiner(0x2060);
    QString joined;
    bool joins = false;
    for (const QChar letter : text) {
        const bool isKorean = letter.script() == QChar::Script_Hangul;
        if (isKorean && joins) joined += joiner;
        joins = !isKorean &&
            (letter.isLetter() || letter.isLowSurrogate() ||
                letter.category() == QChar::Punctuation_Close);
        joined += letter;
    }
    return joined;
}

void EvenText::setPlainText(const QString &text) {
    if (text == plainText_) return;
    plainText_ = text;
    setText(withJoinedParticles(text));
    emit plainTextChanged();
}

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
