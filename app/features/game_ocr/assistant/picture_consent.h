#pragma once
#include "core/task.h"

class Session;

/// Whether the learner agrees to send a picture of the screen to their assistant.
Task<bool> agreeToSendPicture(Session &session);
/// The same for all new pictures of a region.
Task<bool> agreeToSendPictures(Session &session, QString region);
