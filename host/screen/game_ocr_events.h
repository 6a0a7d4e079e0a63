#pragma once
#include "domain/game_ocr/game_messages.h"
#include "ocr_result.h"

/// Distributes events between the instances of the application: the state, recognized text, and the
/// words found in it. New subscribers get the latest event of each type.
class GameOcrEvents : public QObject {
public:
    /// `app` belongs to the main window, `overlay` to the overlay.
    GameOcrEvents(HostChannels &app, HostChannels &overlay, std::function<GameOcrState()> state);

    /// Returns the event.
    QVariant publishState(std::optional<QString> source = {});
    /// Returns the response to the request.
    QVariant publishResult(const OcrResult &ocr, const QString &source = "screen");
    Task<QVariant> publishResult(Task<OcrResult> ocr, QString source = "screen");
    /// Invalidates all results. Returns the sequence number of the event for that.
    int clear();
    Task<QByteArray> imageForSequence(QVariantMap arguments) const;

    QVariant configure(const QVariantMap &look);
    const GameOcrLook &look() const { return look_; }
    QVariant publishVocabulary(const QVariantMap &vocabulary);
    QVariant forwardAction(const QVariantMap &action);
    void selectTerm(const QVariantMap &arguments);
    /// Forwards a command of the overlay or a shortcut to the application.
    void command(const char *action);

private:
    void publish(const QVariantMap &event);
    HostChannels &app_, &overlay_;
    const std::function<GameOcrState()> state_;
    GameOcrLook look_;
    GameOcrResult latest_;
    int generation_ = 0;              // of the latest result
    std::pair<int, QImage> picture_;  // latest image with the sequence number of its result
    std::optional<GameVocabularySnapshot> vocabulary_;
};
