#include "devserver/providers/model.h"
#include <map>

namespace dev {

static const char *const help = R"(Each line that starts with a slash is a command:

- `/call search_words {"query": "猫"}` calls a tool; several lines call several at once
- `/then` waits for the results and goes on
- `/say Some **text**.` answers
- `/slow` writes slowly, `/silent` says nothing for a minute
- `/cut` loses the connection in the middle, `/broken` fails there
- `/long` reaches the largest length, `/declined` refuses to answer
- `/busy`, `/overloaded`, `/credit` refuse the request
- `/play openai-web-search` sends a recorded reply
)";

static const std::map<std::string, ModelReply::Ending> endings{{"cut", ModelReply::BrokenOff},
    {"broken", ModelReply::Overloaded}, {"long", ModelReply::TooLong},
    {"declined", ModelReply::Declined}};

static std::string resultsOf(const Question &question) {
    std::string told;
    for (const auto &result : question.results)
        told += "- " + result["name"].get<std::string>() + ": `" +
            result["result"].get<std::string>() + "`\n";
    return told;
}

std::optional<ModelReply> replyToCommands(const Question &question) {
    ModelReply reply;
    int round = 0;
    bool ordered = false;
    for (const auto &line : QString::fromStdString(question.text).split('\n')) {
        if (!line.startsWith('/')) continue;
        ordered = true;
        const auto space = line.indexOf(' ');
        const auto order = line.mid(1, space < 0 ? -1 : space - 1).toStdString(),
                   rest = (space < 0 ? QString() : line.sliced(space + 1)).toStdString();
        if (order == "then") ++round;
        if (round != question.rounds) continue;
        if (order == "call") {
            const auto brace = std::min(rest.find(' '), rest.size());
            reply.calls.push_back({rest.substr(0, brace),
                brace < rest.size() ? Json::parse(rest.substr(brace)) : Json::object()});
        } else if (order == "say") reply.text += rest + "\n";
        else if (order == "slow") reply.pause = std::chrono::milliseconds(300);
        else if (order == "silent") reply.pause = std::chrono::minutes(1);
        else if (order == "play") reply.recorded = rest;
        else if (order == "busy" || order == "overloaded" || order == "credit")
            reply.refusal = order;
        else if (endings.contains(order)) reply.ending = endings.at(order);
        else if (order != "then") reply.text += help;
    }
    if (!ordered) return {};
    if (reply.text.empty() && reply.calls.empty())
        reply.text = question.results.empty()
            ? "This is said as ordered, in two sentences. Here is the second."
            : resultsOf(question);
    return reply;
}

}  // namespace dev
