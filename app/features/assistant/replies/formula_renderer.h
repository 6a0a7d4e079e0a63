#pragma once
#include "core/background.h"
#include <QHash>
#include <QTimer>
#include <stop_token>

class QJSEngine;

/// A formula as a picture. Its measures are multiples of the font's size; `depth` lies below the
/// base line.
struct Formula {
    QByteArray svg;  // empty when nobody can read the formula
    double width = 0, height = 0, depth = 0;
};

/// Draws formulas on a thread of its own: the script that reads them is large. It goes when no
/// formula has come for a while.
class FormulaRenderer : public QObject {
    Q_OBJECT
public:
    static FormulaRenderer &all();
    ~FormulaRenderer() override;
    /// The picture, or nothing yet: then it is being drawn, and `drawn` tells when it is there.
    const Formula *find(const QString &tex, bool display);

signals:
    void drawn();

private:
    FormulaRenderer();
    Task<> draw(QString tex, bool display);
    Formula read(const QString &tex, bool display);
    QString svgOf(const QString &tex, bool display);

    QHash<std::pair<QString, bool>, std::optional<Formula>> known_;
    QTimer notifyTimer_;  // of many at once, since each reply is written anew then
    QTimer idleTimer_;
    std::unique_ptr<QJSEngine> script_;  // lives on the thread
    std::stop_source end_;
    QThreadPool thread_;
};
