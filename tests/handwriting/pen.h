#pragma once
#include "handwriting/drawn_characters.h"
#include "handwriting/handwriting_recognizer.h"
#include <QCoreApplication>
#include <QHash>
#include <QTransform>
#include <random>

/// Simulates handwriting: varies position, length, rotation and curvature of strokes, and the size
/// of characters.
class Pen {
public:
    explicit Pen(
        const QString &hand = QCoreApplication::applicationDirPath() + "/handwriting/characters") {
        take(hand);
    }
    /// Uses the strokes in this file.
    void take(const QString &hand) {
        for (const DrawnCharacter &character : drawnCharacters(hand))
            letters_[character.letter] = character.strokes;
    }
    bool hasty = true;       // connects some strokes and swaps others
    bool downwards = false;  // instead of from left to right
    double unrest = 1;       // factor for all variations

    QList<InkStroke> write(const QString &text) {
        QList<InkStroke> ink;
        const double height = between(90, 200), gap = between(0.02, 0.3) * height,
                     slant = about(0.05);
        double x = between(10, 60), y = 0;
        for (const QChar letter : text) {
            const QTransform place = QTransform::fromScale(height / 255, height / 255) *
                QTransform(1, 0, slant, 1, 0, 0);
            const auto strokes = shaken(letters_.value(letter), place);
            double left = 1e9, right = -1e9;
            for (const InkStroke &stroke : strokes)
                for (const InkPoint &point : stroke.points)
                    left = std::min(left, point.x), right = std::max(right, point.x);
            for (InkStroke stroke : strokes) {
                for (InkPoint &point : stroke.points)
                    downwards ? point.y += y : point.x += x - left;
                ink += stroke;
            }
            y += height + gap / 2;
            x += right - left + std::max(0.02 * height, gap + about(0.06 * height));
        }
        return ink;
    }

private:
    double between(double least, double most) {
        return std::uniform_real_distribution(least, most)(random_);
    }
    double about(double spread) { return std::normal_distribution(0.0, spread * unrest)(random_); }

    /// A small random translation, rotation and scaling.
    QTransform around(QPointF middle, double way, double turn, double size = 1) {
        return QTransform()
            .translate(middle.x() + about(way), middle.y() + about(way))
            .rotateRadians(about(turn))
            .scale(size * (1 + about(0.07)), size * (1 + about(0.07)))
            .translate(-middle.x(), -middle.y());
    }
    QList<InkStroke> shaken(const std::vector<StrokeLine> &strokes, const QTransform &place) {
        const double size = between(0.85, 1.1);
        const QTransform whole = around({127, 127}, 0, 0.035, size) * place;
        QList<InkStroke> ink;
        for (const StrokeLine &line : strokes) {
            const QPointF middle = (line.front() + line.back()) / 2,
                          way = line.back() - line.front(),
                          bend(about(0.03) * way.y(), about(0.03) * way.x());
            const QTransform own = around(middle, 4.6, 0.05) * whole;
            ink += InkStroke();
            for (size_t i = 0; i < line.size(); ++i) {
                const double part = double(i) / 7;
                const QPointF point = own.map(line[i] + bend * 4 * part * (1 - part));
                ink.last().points += {point.x(), point.y()};
            }
        }
        if (hasty) hurry(ink);
        return ink;
    }
    void hurry(QList<InkStroke> &ink) {
        if (ink.size() > 2 && between(0, 1) < 0.06) ink.swapItemsAt(0, 1);
        for (qsizetype i = 0; i + 1 < ink.size(); ++i)
            if (between(0, 1) < 0.05) ink[i].points += ink.takeAt(i + 1).points;
    }

    QHash<QChar, std::vector<StrokeLine>> letters_;
    std::mt19937 random_{1};
};
