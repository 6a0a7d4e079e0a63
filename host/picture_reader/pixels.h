#pragma once
#include <algorithm>
#include <vector>

/// Brightness values row by row, from 0 (black) to 255 (white).
struct Pixels {
    int width, height;
    std::vector<float> light;
    float &at(int x, int y) { return light[size_t(y) * width + x]; }
};

inline float percentile(std::vector<float> light, double part) {
    const auto at = light.begin() + std::ptrdiff_t(part * double(light.size() - 1));
    std::nth_element(light.begin(), at, light.end());
    return *at;
}
