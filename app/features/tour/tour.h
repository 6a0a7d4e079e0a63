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
    // where the thing lies in the window; empty when the step is about none
    FIELD(QRectF, spot);
    FIELD(bool, underWay) = true;  // to another page
};

/// Leads through the pages of a running application. All but the thing that a step is about is
/// dimmed, and a card tells about it.
class Tour : public ViewModel {
    VIEW_MODEL(TourState)
public:
    /// The stage is in sight already. The card is made by the learner's own application, which may
    /// be another one.
    Tour(QQmlEngine &engine, App &stage, QList<TourStep> steps);
    ~Tour() override;

    Q_INVOKABLE void next();
    Q_INVOKABLE void prev();
    Q_INVOKABLE void stop() { emit ended(); }
    /// The path of the page that the present step is about.
    QString location() const { return location_.section('?', 0, 0); }

signals:
    /// The learner has seen all of it, or enough.
    void ended();

private:
    void keepFocus();
    void turnTo(int index) { show(loads_.start(), index).start(); }
    Task<> show(Run run, int index);
    Task<QRectF> placeOf(Run run, QString anchor);
    Task<bool> nextFrame();

    App &stage_;
    const QList<TourStep> steps_;
    std::unique_ptr<QQuickItem> overlay_;
    QString location_;
    int index_ = 0;
};

/// Lays an item over another one, and keeps it as large.
void layOver(QQuickItem &item, QQuickItem &below);
