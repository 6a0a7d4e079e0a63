#pragma once
#include "chat_action.h"
#include "chat_turn.h"
#include "look_up.h"

class ChangeCheck;
class ChatRepository;

/// A tool that only reads.
struct ReadingTool {
    ChatToolDef form;  // what the model is told
    /// Gives what the model reads, or throws a ToolRefusal.
    Task<Json> (*look)(ChatRepository &known, LookUp asked);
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
    /// Takes what the change needs and labels it, or throws a ToolRefusal.
    Task<> (*check)(ChangeCheck &change);
    /// Has references to earlier changes replaced by what those have made.
    Task<Made> (*carryOut)(Session &session, Json args);

    /// The arguments of a single change.
    Json formOfOne() const;
};

/// All tools are rows of these tables, in the order in which the model is told of them.
const QList<ReadingTool> &searchTools();
const QList<ChangeTool> &changeTools();
const QList<ReadingTool> &listTools();

/// Throws a ToolRefusal when no change bears that name.
const ChangeTool &changeTool(const QString &name);
