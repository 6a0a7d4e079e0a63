#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// The dictionary entries that a word may be, those with its spelling first.
std::vector<Json> entriesFor(
    const Question &question, const std::string &term, const std::string &reading);

/// The first definitions, as many as fit into a word.
QStringList definitionsOf(const Json &sense, bool korean);

/// Whether a sense is that of the word as this part of speech, such as "suffix".
bool isUsedAs(const Json &sense, const Json &part);

}  // namespace dev
