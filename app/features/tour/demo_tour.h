#pragma once
#include "app.h"
#include "tour.h"
#include <QTemporaryDir>

/// A tour in a separate `App` with demo data, displayed above the learner's, which stays unchanged.
class DemoTour : public QObject {
    Q_OBJECT
public:
    DemoTour(App &app, QList<TourStep> steps);
    ~DemoTour() override;

signals:
    /// The tour was completed or cancelled.
    void ended();

private:
    void begin(const QList<TourStep> &steps);

    const QPointer<QQuickItem> below_;
    const QTemporaryDir folder_;
    App stage_;
    std::optional<Tour> tour_;
};
