#pragma once
#include <private/qquicktext_p.h>

/// Text whose lines of a fixed height stand evenly, also where another font lends a letter.
class EvenText : public QQuickText {
    Q_OBJECT
    QML_ELEMENT

protected:
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *data) override;
};
