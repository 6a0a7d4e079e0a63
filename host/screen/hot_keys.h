#pragma once

/// Two keys that work whatever program has the keyboard: one reads the screen once, the other
/// starts and stops the reading. They are taken from every other program as long as this lives.
class HotKeys {
public:
    enum Key { Once = 1, Toggle = 2 };
    virtual ~HotKeys() = default;
};
