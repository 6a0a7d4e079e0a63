#include "devserver/providers/any_case.h"
#include "devserver/providers/model.h"
#include <map>

namespace dev {

static const char *const help = R"(A message may consist of commands, one on each line:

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

/// Whether this may be meant by a name, such as "hlep".
static bool isNearly(const QString &known, const QString &name) {
    const qsizetype least = std::min(known.size(), name.size());
    qsizetype start = 0, end = 0;
    while (start < least && known[start] == name[start]) ++start;
    while (end < least - start && known.chopped(end).back() == name.chopped(end).back()) ++end;
    const qsizetype wrong = std::max(known.size(), name.size()) - start - end;
    return wrong <= std::min<qsizetype>(known.size() / 2, 2);
}

static bool isCommand(const QString &name) {
    static const QRegularExpression listed("`/([a-z]+)");
    for (const auto &known : listed.globalMatch(help))
        if (isNearly(known.captured(1), name)) return true;
    return isNearly("help", name);
}

/// The lines of a message as names and arguments. None if any line is no command, as in code, whose
/// comments may start with a slash, too. But a text whose terms are wanted comes with others.
static std::vector<std::pair<std::string, std::string>> commandsIn(const Question &question) {
    static const QRegularExpression command = anyCase("^/([a-z]+)(?: (.*))?$");
    std::vector<std::pair<std::string, std::string>> commands;
    const QString message = QString::fromStdString(question.text);
    for (const QString &line : message.split('\n', Qt::SkipEmptyParts)) {
        const auto found = command.match(line);
        const QString name = found.captured(1).toLower();
        if (found.hasMatch() && isCommand(name))
            commands.emplace_back(name.toStdString(), found.captured(2).toStdString());
        else if (!question.wantsTerms) return {};
    }
    return commands;
}

std::optional<ModelReply> replyToCommands(const Question &question) {
    ModelReply reply;
    int round = 0;
    const auto commands = commandsIn(question);
    for (const auto &[order, rest] : commands) {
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
    if (commands.empty()) return {};
    if (reply.text.empty() && reply.calls.empty())
        reply.text = question.results.empty()
            ? "This is said as ordered, in two sentences. Here is the second."
            : resultsOf(question);
    return reply;
}

}  // namespace dev
