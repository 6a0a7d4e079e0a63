#pragma once
#include <functional>

/// Reports whether the desktop has a compositor, at once and after changes. Without one,
/// transparent parts of a window are black.
class Compositor {
public:
    using Callback = std::function<void(bool isActive)>;
    virtual ~Compositor() = default;
};
