#include "theme_fade.h"
#include <QQuickWindow>
#include <QSGImageNode>

ThemeFade::ThemeFade() {
    setFlag(ItemHasContents);
    fading_.setStartValue(1.0);
    fading_.setEndValue(0.0);
    fading_.setDuration(200);
    connect(&fading_, &QVariantAnimation::valueChanged, this,
        [this](const QVariant &value) { setOpacity(value.toDouble()); });
    connect(&fading_, &QVariantAnimation::finished, this, &ThemeFade::end);
}

void ThemeFade::setAppearance(Appearance *appearance) {
    appearance_ = appearance;
    connect(appearance, &Appearance::aboutToChangeColors, this, &ThemeFade::begin);
}

void ThemeFade::begin() {
    if (!window() || !window()->isExposed() || appearance_->reducedMotion()) return;
    before_ = window()->grabWindow();
    update();
    fading_.stop();
    fading_.start();
}

void ThemeFade::end() {
    before_ = {};
    update();
}

QSGNode *ThemeFade::updatePaintNode(QSGNode *old, UpdatePaintNodeData *) {
    delete old;
    if (before_.isNull()) return nullptr;
    QSGImageNode *node = window()->createImageNode();
    node->setTexture(window()->createTextureFromImage(before_));
    node->setOwnsTexture(true);
    node->setRect(mapRectFromScene(QRectF({}, window()->size())));
    return node;
}
