#pragma once
#include "chat_action.h"
#include "features/ai/chat/chat_turn.h"
#include "tool_query.h"

class ChangeValidator;
class ChatRepository;

/// A read-only tool.
struct QueryTool {
    ChatToolDef definition;  // for the model
    /// Returns the result for the model or throws a `ToolError`.
    Task<Json> (*run)(ChatRepository &chat, ToolQuery asked);
};

/// A tool that proposes changes, which need confirmation.
struct ChangeTool {
    /// For tools that propose several changes in one call.
    struct Each {
        std::string list;           // name of the list argument
        QString name;               // tool name of a single change
        std::string argument = {};  // argument of a single change, if the items aren't objects
        Json tolerated = {};        // properties of the items that their schema doesn't mention
    };
    /// How the confirmation displays the change.
    struct Card {
        QString text;       // key in `aiActions`
        QStringList about;  // the labels that identify the object
    };

    ChatToolDef definition;  // for the model
    std::optional<Each> each;
    Card card;
    /// Validates the arguments and adds labels. Throws a `ToolError`.
    Task<> (*check)(ChangeValidator &change);
    /// Applies the change. References to earlier changes are already resolved, and what it
    /// replaces hasn't changed since the proposal.
    Task<ChangeResult> (*apply)(Session &session, Json args);
    bool repeatable = true;  // idempotent

    /// Schema of a single change.
    Json schemaOfOne() const;
    /// The arguments of each single change in those of a call.
    QList<Json> changesIn(const Json &args) const;
};

/// All tools, in the order in which the model gets them.
const QList<QueryTool> &searchTools();
const QList<ChangeTool> &changeTools();
const QList<QueryTool> &listTools();

/// Throws a `ToolError` if there is no such tool.
const ChangeTool &changeTool(const QString &name);
