#pragma once
#include "stored_message.h"

/// A conversation with its "messages", made sure of: what comes from elsewhere may be anything.
/// Throws a JsonError for what is none.
Json checkedConversation(Json conversation);

/// Two copies of a conversation in one, turn by turn, so that no question is lost. All devices come
/// to the same, whoever begins. What only this device knows, as the photos that were sent, stays.
Json mergedConversation(const Json &here, const Json &there, const AttachmentLabels &labels);

/// The same text for copies that say the same, whatever the language of their device. What each
/// device decides for itself, as the language of the next reply, does not count.
QByteArray canonicalForm(Json conversation);
