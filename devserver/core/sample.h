#pragma once
#include "devserver/core/database.h"

namespace dev {

/// Gives an account words that it has studied for two weeks, some of them due now.
void addSampleStudy(Database &data, const Json &account);

}
