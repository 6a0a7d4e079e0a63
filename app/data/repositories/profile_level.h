#pragma once
#include "core/task.h"
#include "data/api/quelta_api_client.h"

/// The JLPT level in the profile of the learner who is signed in. It is asked for once.
class ProfileLevel : public QObject {
public:
    explicit ProfileLevel(QueltaApiClient &api) : api_(api) {}
    /// Nothing when the learner chose none, or when nobody answers.
    Task<std::optional<int>> read();
    /// The profile was changed.
    void forget();

private:
    QueltaApiClient &api_;
    std::optional<std::optional<int>> known_;
    Latest profiles_;
};
