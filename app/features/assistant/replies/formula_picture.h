#pragma once
#include <QQuickPaintedItem>

/// Displays a formula that has already been measured.
class FormulaPicture : public QQuickPaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString tex MEMBER tex_ NOTIFY changed FINAL)
    Q_PROPERTY(bool display MEMBER display_ NOTIFY changed FINAL)
    Q_PROPERTY(QColor ink MEMBER ink_ NOTIFY changed FINAL)
public:
    explicit FormulaPicture(QQuickItem *parent = nullptr) : QQuickPaintedItem(parent) {
        setAntialiasing(true);
        connect(this, &FormulaPicture::changed, this, [this] { update(); });
    }
    void paint(QPainter *painter) override;

signals:
    void changed();

private:
    QString tex_;
    bool display_ = false;
    QColor ink_;
};
