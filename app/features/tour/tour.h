#pragma once
#include "core/view_model.h"
#include "tour_step.h"
#include <QQuickItem>

class App;

struct TourState {
    VALUE(TourState)
    QML_VALUE_TYPE(tourState)
    FIELD(QString, title);
    FIELD(QString, body);
    FIELD(int, index) = 0;
    FIELD(int, count) = 0;
    // rectangle of the anchor in the window, or empty
    FIELD(QRectF, spot);
    FIELD(bool, underWay) = true;  // navigating to another page
};

/// A guided tour through a running application. Highlights an item and shows an explanation beside
/// it.
class Tour : public ViewModel {
    VIEW_MODEL(TourState)
public:
    /// `stage` is the application to show. `engine` creates the card and may belong to another one.
    Tour(QQmlEngine &engine, App &stage, QList<TourStep> steps);
    ~Tour() override;

    Q_INVOKABLE void next();
    Q_INVOKABLE void prev();
    Q_INVOKABLE void stop() { emit ended(); }
    /// The path of the current step.
    QString location() const { return location_.section('?', 0, 0); }

signals:
    /// The tour was completed or cancelled.
    void ended();

private:
    void keepFocus();
    void turnTo(int index) { show(loads_.start(), index).detach(); }
    Task<> show(Run run, int index);
    Task<QRectF> placeOf(Run run, QString anchor);
    Task<bool> nextFrame();

    App &stage_;
    const QList<TourStep> steps_;
    std::unique_ptr<QQuickItem> overlay_;
    QString location_;
    int index_ = 0;
};

/// Places an item above another one with the same size.
void layOver(QQuickItem &item, QQuickItem &below);
