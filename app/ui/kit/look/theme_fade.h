#pragma once
#include "appearance.h"
#include <QImage>
#include <QQuickItem>
#include <QVariantAnimation>

/// Cross-fades a theme change: covers the window with a screenshot of the old theme, which fades
/// out.
class ThemeFade : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Appearance *appearance READ appearance WRITE setAppearance FINAL)
public:
    ThemeFade();
    Appearance *appearance() const { return appearance_; }
    void setAppearance(Appearance *appearance);

protected:
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;

private:
    void begin();
    void end();
    QPointer<Appearance> appearance_;
    QVariantAnimation fading_;
    QImage before_;
};
