#pragma once
#include <string>

namespace dev {

/// A long random text that opens something: a session or a link in a mail. Only its hash is stored.
std::string newToken();
std::string hashOf(const std::string &token);

std::string hashOfPassword(const std::string &password);
bool isPassword(const std::string &password, const std::string &hash);

}  // namespace dev
