#pragma once
#include "core/background.h"
#include <QHash>
#include <QTimer>
#include <stop_token>

class QJSEngine;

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
    Formula read(const QString &tex, bool display);
    QString svgOf(const QString &tex, bool display);

    QHash<std::pair<QString, bool>, std::optional<Formula>> known_;
    QTimer notifyTimer_;  // throttles notifications, since each reply is rebuilt for them
    QTimer idleTimer_;
    std::unique_ptr<QJSEngine> script_;  // only used on the thread
    std::stop_source end_;
    QThreadPool thread_;
};
