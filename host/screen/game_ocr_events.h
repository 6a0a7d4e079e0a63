#pragma once
#include "domain/game_ocr/game_messages.h"
#include "game_reading.h"

/// What the instances of the application hear of the screen and of each other: how things stand,
/// what was read, and the words that one of them found in it. Whoever comes later hears the last of
/// each.
class GameOcrEvents : public QObject {
public:
    /// `app` are the channels of the main window's instance, `overlay` those of the one above the
    /// game.
    GameOcrEvents(HostChannels &app, HostChannels &overlay, std::function<GameOcrState()> state);

    /// Gives what was told.
    QVariant tellState(std::optional<QString> source = {});
    /// Gives the answer for whoever asked for the reading.
    QVariant tellReading(const GameReading &reading, const QString &source = "screen");
    Task<QVariant> tellReading(Task<GameReading> reading, QString source = "screen");
    /// What was read until now counts no longer. Gives the number of the result that says so.
    int clear();
    Task<QByteArray> imageForSequence(QVariantMap arguments) const;

    QVariant configure(const QVariantMap &look);
    const GameOcrLook &look() const { return look_; }
    QVariant publishVocabulary(const QVariantMap &vocabulary);
    QVariant passOn(const QVariantMap &action);
    void selectTerm(const QVariantMap &arguments);
    /// Asks the application to do what the overlay or a key wants.
    void command(const char *action);

private:
    void tell(const QVariantMap &event);
    HostChannels &app_, &overlay_;
    const std::function<GameOcrState()> state_;
    GameOcrLook look_;
    GameOcrResult latest_;
    int generation_ = 0;              // in which it was told
    std::pair<int, QImage> picture_;  // that was read last, with the number of its result
    std::optional<GameVocabularySnapshot> vocabulary_;
};
