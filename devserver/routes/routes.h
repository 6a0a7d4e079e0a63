/*
 * Declares the functions that each give the routes of one area of the server, and `allRoutes`,
 * which gathers them into one table.
 */
#pragma once
#include "devserver/core/call.h"

namespace dev {

// One file for each area.
std::vector<Route> sessionRoutes();
std::vector<Route> accountRoutes();
std::vector<Route> mailRoutes();
std::vector<Route> profileRoutes();
std::vector<Route> socialRoutes();
std::vector<Route> extensionRoutes();
std::vector<Route> wordRoutes();
std::vector<Route> exampleRoutes();
std::vector<Route> wordbookRoutes();
std::vector<Route> sharingRoutes();
std::vector<Route> quizRoutes();
std::vector<Route> reviewRoutes();
std::vector<Route> statisticsRoutes();
std::vector<Route> achievementRoutes();
std::vector<Route> settingsRoutes();
std::vector<Route> dictionaryRoutes();
std::vector<Route> kanjiRoutes();
std::vector<Route> libraryRoutes();
std::vector<Route> reportRoutes();
std::vector<Route> surveyRoutes();
std::vector<Route> deviceRoutes();
std::vector<Route> archiveRoutes();
std::vector<Route> assistantRoutes();
std::vector<Route> providerRoutes();
std::vector<Route> commonsRoutes();
std::vector<Route> voiceRoutes();
std::vector<Route> controlRoutes();

// Keeps one inner list for each area. Their order is set in the definition, not by the
// declarations above, and it matters: a path with a placeholder could otherwise catch a fixed one.
std::vector<std::vector<Route>> allRoutes();

/// Adds a verified account with a number of study days.
void addAccount(Backend &backend, const std::string &email, const std::string &password, int days);

}  // namespace dev
