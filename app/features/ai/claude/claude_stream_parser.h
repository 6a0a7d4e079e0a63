#pragma once
#include "reply_stream_parser.h"
#include <map>

/// Reads the stream of a reply from Anthropic. It rebuilds the blocks of the response, which go
/// back with the next request.
class ClaudeStreamParser : public ReplyStreamParser {
public:
    explicit ClaudeStreamParser(const ChatTurnRequest &question)
        : ReplyStreamParser(AiProvider::claude, question) {}

private:
    struct Block {
        Json json;
        std::string input = {};  // of a call, as far as it has come
        qsizetype end = 0;       // where the reply's text stood behind it
    };
    void read(const std::string &type, const Json &data) override;
    void readUsage(const Json &usage);
    void readPiece(Block &block, const Json &delta);
    void forgetAllButText();
    void finish();
    QList<Json> citations() const;

    std::map<int, Block> blocks_;
    std::optional<qint64> uncached_;  // input tokens that no cache knew
    std::string stopReason_;
};
