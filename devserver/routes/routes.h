#pragma once
#include "devserver/core/call.h"

namespace dev {

// One file for each subject.
std::vector<Route> sessionRoutes();
std::vector<Route> accountRoutes();
std::vector<Route> mailRoutes();
std::vector<Route> profileRoutes();
std::vector<Route> studyRoutes();

inline std::vector<std::vector<Route>> allRoutes() {
    return {sessionRoutes(), accountRoutes(), mailRoutes(), profileRoutes(), studyRoutes()};
}

/// Adds an account that can sign in at once.
void addAccount(Backend &backend, const std::string &email, const std::string &password);

}
