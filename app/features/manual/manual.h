#pragma once
#include "core/view_model.h"
#include "manual_sections.h"

class App;
class DemoTour;

struct ManualState {
    VALUE(ManualState)
    QML_VALUE_TYPE(manualState)
    FIELD(QList<ManualGroup>, groups);
};

/// The manual. Each section is a tour through the real pages.
class Manual : public ViewModel {
    VIEW_MODEL(ManualState)
public:
    explicit Manual(App &app);
    ~Manual() override;
    Q_INVOKABLE void open(const QString &id);

private:
    App &app_;
    std::unique_ptr<DemoTour> tour_;
};
