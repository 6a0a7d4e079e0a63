#pragma once
#include "native/idle_released_worker.h"
#include <QCache>

class TexScript;

/// A rendered formula. Sizes are in em; `depth` is below the baseline.
struct Formula {
    QByteArray svg;  // empty if the TeX is invalid
    double width = 0, height = 0, depth = 0;
};

/// Renders formulas on its own thread. The TeX script is large, so it is released when idle.
class FormulaRenderer : public QObject {
    Q_OBJECT
public:
    static FormulaRenderer &all();
    ~FormulaRenderer() override;
    /// Returns a cached formula, or null. Then it is being rendered, and `drawn` is emitted
    /// afterwards.
    const Formula *find(const QString &tex, bool display);

signals:
    void drawn();

private:
    FormulaRenderer();
    Task<> draw(QString tex, bool display);

    // more than a conversation shows; empty while they are rendered
    QCache<std::pair<QString, bool>, std::optional<Formula>> known_{5000};
    // throttles notifications, since each reply is rebuilt for them
    SingleShotTimer throttle_{std::chrono::milliseconds(30), [this] { emit drawn(); }};
    IdleReleasedWorker<TexScript> script_;
};
