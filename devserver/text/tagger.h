#pragma once
#include <mecab.h>
#include <memory>
#include <string>
#include <vector>

namespace dev {

/// MeCab with these options. As a single text, it would split paths at blanks.
inline std::unique_ptr<MeCab::Tagger> createTagger(std::vector<std::string> options) {
    options.insert(options.begin(), {"mecab", "-r", "/dev/null"});
    std::vector<char *> arguments;
    for (std::string &option : options) arguments.push_back(option.data());
    return std::unique_ptr<MeCab::Tagger>(
        MeCab::createTagger(int(arguments.size()), arguments.data()));
}

}  // namespace dev
