#pragma once

#include <cmath>
#include <limits>

// What stands before the point of a computed number. Battles multiply without end: whatever is larger than an
// int becomes the largest one.
inline int wholeNumber(double value) {
    using Limits = std::numeric_limits<int>;
    if (std::isnan(value)) return 0;
    if (value >= Limits::max()) return Limits::max();
    return value <= Limits::min() ? Limits::min() : int(value);
}
