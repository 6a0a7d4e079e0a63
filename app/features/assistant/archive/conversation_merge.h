#pragma once
#include "features/assistant/conversations/stored_message.h"

/// Validates a conversation with its "messages" from another source. Throws a `JsonError`.
Json checkedConversation(Json conversation);

/// Merges two copies of a conversation turn by turn, without losing questions. Commutative, so that
/// all devices get the same result. Keeps data that only this device has, such as photos.
Json mergedConversation(const Json &here, const Json &there, const AttachmentLabels &labels);

/// Text that is equal for equivalent copies, regardless of the device's language. Omits what each
/// device decides for itself, such as the language of the next reply.
QByteArray canonicalForm(Json conversation);
