#pragma once
#include <string>
#include <vector>

namespace dev {

/// The text, and how else a meaning may write it if it is a Korean verb or adjective: 조용한 as
/// 조용하다 or 조용함, 즐겁다 as 즐거움, 공부하다 as 공부.
std::vector<std::string> koreanForms(const std::string &text);

}  // namespace dev
