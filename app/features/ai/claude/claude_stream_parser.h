#pragma once
#include "features/ai/chat/reply_stream_parser.h"
#include <map>

/// Parses a reply of Anthropic. Reconstructs the content blocks of the response, which the next
/// request must include.
class ClaudeStreamParser : public ReplyStreamParser {
public:
    explicit ClaudeStreamParser(const ChatTurnRequest &question)
        : ReplyStreamParser(AiProvider::claude, question) {}

private:
    struct Block {
        Json json;
        std::string input = {};  // partial JSON of a tool call
        qsizetype end = 0;       // position in the text at the end of the block
    };
    void read(const std::string &type, const Json &data) override;
    void readUsage(const Json &usage);
    void readPiece(Block &block, const Json &delta);
    void forgetAllButText();
    void finish();
    QList<Json> citations() const;

    std::map<int, Block> blocks_;
    std::optional<qint64> uncached_;  // input tokens that were not cached
    std::string stopReason_;
};
