#pragma once
#include "features/ai/chat/reply_stream_parser.h"

/// Parses a reply of OpenAI.
class ResponsesStreamParser : public ReplyStreamParser {
public:
    explicit ResponsesStreamParser(const ChatTurnRequest &question)
        : ReplyStreamParser(AiProvider::openai, question) {}

private:
    void read(const std::string &type, const Json &data) override;
    void readItem(const Json &item);
    void finish(const Json &response, bool cut);
    QList<Json> citationsIn(const Json &output) const;

    qsizetype start_ = 0;    // position of the current message in the text
    QList<Json> citations_;  // received while the text was streaming
};
