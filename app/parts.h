#pragma once
#include <memory>
#include <typeindex>
#include <vector>

/// Objects of which there is one of each type, made when it is first asked for. The newest end first.
class Parts {
public:
    ~Parts() { while (!parts_.empty()) parts_.pop_back(); }

    template <class Part>
    Part &get(auto make) {
        for (const auto &part : parts_)
            if (part.type == typeid(Part)) return *static_cast<Part *>(part.made.get());
        const std::shared_ptr<Part> made = make();
        parts_.push_back({typeid(Part), made});
        return *made;
    }

private:
    struct Kept {
        std::type_index type;
        std::shared_ptr<void> made;
    };
    std::vector<Kept> parts_;
};
