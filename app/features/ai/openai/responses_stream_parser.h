#pragma once
#include "reply_stream_parser.h"

/// Reads the stream of a reply from OpenAI.
class ResponsesStreamParser : public ReplyStreamParser {
public:
    explicit ResponsesStreamParser(const ChatTurnRequest &question)
        : ReplyStreamParser(AiProvider::openai, question) {}

private:
    void read(const std::string &type, const Json &data) override;
    void readItem(const Json &item);
    void finish(const Json &response, bool cut);
    QList<Json> citationsIn(const Json &output) const;

    qsizetype start_ = 0;    // of the message that is being written
    QList<Json> citations_;  // told while it was written
};
