#pragma once
#include <string>

namespace dev {

/// A random token for a session or a link. Only its hash is stored.
std::string newToken();
std::string hashOf(const std::string &token);

std::string hashOfPassword(const std::string &password);
bool isPassword(const std::string &password, const std::string &hash);

}  // namespace dev
