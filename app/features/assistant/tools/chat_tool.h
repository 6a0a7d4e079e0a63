#pragma once
#include "chat_action.h"
#include "chat_turn.h"
#include "tool_query.h"

class ChangeValidator;
class ChatRepository;

/// A tool that only reads.
struct QueryTool {
    ChatToolDef form;  // what the model is told
    /// Gives what the model reads, or throws a ToolError.
    Task<Json> (*look)(ChatRepository &known, ToolQuery asked);
};

/// A tool that proposes changes, for the learner to confirm.
struct ChangeTool {
    /// Of a call that proposes several changes.
    struct Each {
        std::string list;           // the argument that holds them
        QString name;               // of one of them
        std::string argument = {};  // of one change, for which each stands, or
        Json form = {};             // of their own arguments
    };
    /// How the learner is told of it.
    struct Card {
        QString text;       // one of `aiActions`
        QStringList about;  // the labels that say what it concerns
    };

    ChatToolDef form;  // what the model is told
    std::optional<Each> each;
    Card card;
    /// Takes what the change needs and labels it, or throws a ToolError.
    Task<> (*check)(ChangeValidator &change);
    /// Has references to earlier changes replaced by what those have made.
    Task<ChangeResult> (*carryOut)(Session &session, Json args);
    bool repeatable = true;  // done twice, it is the same as once

    /// The arguments of a single change.
    Json formOfOne() const;
};

/// All tools are rows of these tables, in the order in which the model is told of them.
const QList<QueryTool> &searchTools();
const QList<ChangeTool> &changeTools();
const QList<QueryTool> &listTools();

/// Throws a ToolError when no change bears that name.
const ChangeTool &changeTool(const QString &name);
