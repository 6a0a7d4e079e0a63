#pragma once
#include <private/qquicktext_p.h>

/// Text whose lines of a fixed height stand evenly, also where another font lends a letter, and end
/// before a Korean word with its particle rather than between the two, as in ｢단어｣를.
class EvenText : public QQuickText {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString text READ plainText WRITE setPlainText NOTIFY plainTextChanged FINAL)
public:
    const QString &plainText() const { return plainText_; }
    void setPlainText(const QString &text);

signals:
    void plainTextChanged();

protected:
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *data) override;

private:
    QString plainText_;
};
