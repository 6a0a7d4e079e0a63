#pragma once
#include "features/ai/chat/completion_request.h"

class Session;

/// A failure of the assistant, with a code such as "authFailed".
struct GameAiOcrFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Whether a retry would fail too, for example because the API key is invalid or has no credit.
bool isPermanent(const std::exception &failure);

/// Uses the learner's language model to recognize text in game screenshots, and to translate it
/// into Korean.
class GameAiOcrRecognizer : public QObject {
public:
    explicit GameAiOcrRecognizer(Session &session) : session_(session) {}
    Task<QString> recognize(QByteArray png, std::stop_token stop);
    Task<QString> translate(QString text, std::stop_token stop);

private:
    Task<QString> ask(
        CompletionRequest question, const char *form, bool agreed, std::stop_token stop);
    Session &session_;
};
