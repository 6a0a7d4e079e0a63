#pragma once

/// Global shortcuts for a single recognition, and for starting and stopping it. Other programs
/// don't receive these keys while it exists.
class HotKeys {
public:
    enum Key { Once = 1, Toggle = 2 };
    virtual ~HotKeys() = default;
};
