#pragma once
#include "core/task.h"

class Session;

/// Asks for consent to send a screenshot to the selected provider.
Task<bool> agreeToSendPicture(Session &session);
/// The same for all future images of a region.
Task<bool> agreeToSendPictures(Session &session, QString region);
