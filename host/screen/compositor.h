#pragma once
#include <functional>

/// Whoever lays the windows of the desktop over each other, so that what is transparent in one
/// shows what lies below it. Without that it is black. It tells at once, and as long as it lives,
/// whether there is one.
class Compositor {
public:
    using Tell = std::function<void(bool isThere)>;
    virtual ~Compositor() = default;
};
