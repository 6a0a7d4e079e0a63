#pragma once
#include "app.h"
#include "tour.h"
#include <QTemporaryDir>

/// A tour through an application of its own, which has the data of the demonstration. It lies over
/// that of the learner, where nothing changes.
class DemoTour : public QObject {
    Q_OBJECT
public:
    DemoTour(App &app, QList<TourStep> steps);
    ~DemoTour() override;

signals:
    /// The learner is done with it, or goes elsewhere.
    void ended();

private:
    void begin(const QList<TourStep> &steps);

    const QPointer<QQuickItem> below_;
    const QTemporaryDir folder_;
    App stage_;
    std::optional<Tour> tour_;
};
