#pragma once
#include "completion_request.h"

class Session;

/// Why an assistant neither read nor translated, told by a code such as "authFailed".
struct GameAiOcrFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Whether the next question would fail alike, as with a key that is refused or used up.
bool isLasting(const std::exception &failure);

/// Has the learner's assistant read the picture of a game, or put its text into Korean.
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
