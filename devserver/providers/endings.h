#pragma once
#include "devserver/providers/model.h"

namespace dev {

/// Explains a particle, an ending or a pattern, if the question is about one. None otherwise.
std::optional<ModelReply> aboutEnding(const Question &question, bool korean);

/// What the ending of a form means, such as なきゃ of 行かなきゃ. Empty if it isn't known.
std::string endingTold(const Question &question, const QString &form, bool korean);

/// A sentence without the words of Osaka that the dictionary mixes up with others, and what they
/// mean: なあかん has no 缶.
std::pair<QString, std::string> withoutDialect(
    const Question &question, QString sentence, bool korean);

}  // namespace dev
