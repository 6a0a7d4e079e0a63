#pragma once
#include "core/single_shot_timer.h"
#include "domain/game_ocr/line_follower.h"
#include "features/ai/chat/completion_request.h"
#include "ui/assistant/assistant_access.h"

class Session;

/// A failure of the assistant, with a code such as "authFailed".
struct GameAiOcrFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Whether a retry would fail too, for example because the API key is invalid or has no credit.
bool isPermanent(const std::exception &failure);

/// The image of the current line of a game, without the sentences above it.
Task<QByteArray> imageOfLine(QObject &owner, LineFollower lines, QImage image, QByteArray file);

/// Uses the learner's language model to recognize text in game screenshots, and to translate it
/// into Korean.
class GameAiOcrRecognizer : public QObject {
    Q_OBJECT
public:
    explicit GameAiOcrRecognizer(Session &session);
    Task<QString> recognize(QByteArray png, std::stop_token stop);
    Task<QString> translate(QString text, std::stop_token stop);
    /// Whether the provider has refused too many requests, and would refuse the next ones too.
    /// Automatic requests wait until `resumed`.
    bool isPaused() const { return pause_.isActive(); }

signals:
    void resumed();

private:
    void resume();
    Task<QString> ask(
        CompletionRequest question, const char *schema, AssistantGate gate, std::stop_token stop);
    Session &session_;
    SingleShotTimer pause_{[this] { emit resumed(); }};
};
