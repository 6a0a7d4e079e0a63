#pragma once
#include "appearance.h"
#include <QImage>
#include <QQuickItem>
#include <QVariantAnimation>

/// Lets the old look fade away when the theme changes: a picture of the window as it was, laid over
/// everything in it.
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
